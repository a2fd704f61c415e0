import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { placeOf, spaceBetween, type TextPart } from './line-places.ts'
import { areInLine } from './scrambled-pages.ts'

/** A dot, number or letter that an item of a list begins with. A dash may be an empty cell. */
const markOfList = /^(?:[•◦▪●○■]|(?:\d{1,3}|[a-z]|[ivx]{2,5})[.)])$/i
/** of a mark's height, between it and its item */
const widestGap = 2

/** Some programs draw the marks of a list after all of its items. Puts each mark back before its item. */
export function placeLateMarks(parts: readonly TextPart[]): readonly TextPart[] {
  const pieces = parts.filter((part): part is TextItem => 'str' in part && part.str.trim() !== '')
  const isInOtherLine = (piece: TextItem, other?: TextItem) => !other || !areInLine(piece, other)
  const marks = new Map<TextPart, TextItem>()
  for (const [at, piece] of pieces.entries()) {
    if (!markOfList.test(piece.str.trim())) continue
    if (![pieces[at - 1], pieces[at + 1]].every(other => isInOtherLine(piece, other))) continue
    const item = pieces.find(other => areInLine(piece, other) && isRightBehind(piece, other))
    if (item) marks.set(item, piece)
  }
  return marks.size === 0 ? parts : withMarksAt(marks, parts)
}

/** `marks` are by their items. */
function withMarksAt(
  marks: ReadonlyMap<TextPart, TextItem>,
  parts: readonly TextPart[],
): readonly TextPart[] {
  const moved = new Set<TextPart>(marks.values())
  // The line that a mark leaves goes with it, and so does the empty piece that ends it.
  let isInLeftLine = false
  return parts.flatMap((part): TextPart | TextPart[] => {
    if (!('str' in part)) return part
    isInLeftLine = moved.has(part) || (isInLeftLine && part.str.trim() === '')
    if (isInLeftLine) return []
    const mark = marks.get(part)
    const space = mark && spaceBetween(mark, part)
    return [...(mark ? [{ ...mark, hasEOL: false }] : []), ...(space ? [space] : []), part]
  })
}

function isRightBehind(piece: TextItem, other: TextItem): boolean {
  const gap = placeOf(other, piece) - placeOf(piece, piece) - piece.width
  return gap > 0 && gap <= widestGap * piece.height
}
