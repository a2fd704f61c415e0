import { minBy, orderBy } from 'es-toolkit'
import type { TextItem } from 'pdfjs-dist/types/src/display/api.d.ts'
import { leastGap, leastLength, mostJoined, placeOf, restOf, widestSpace } from './line-places.ts'

/** A piece with letters, behind the marks that are drawn before it. */
interface Unit {
  readonly pieces: readonly TextItem[]
  readonly start: number
  readonly end: number
  readonly height: number
  /** in the order in which they are drawn */
  readonly index: number
}

/** Units from the left to the right: those that are drawn one after the other, or those of a cell. */
type Run = readonly Unit[]

/** A line, or a cell of one. */
export interface PlacedText {
  /** from the left to the right, with the spaces between words */
  readonly pieces: readonly TextItem[]
  /** Undefined where the order in which it was drawn doesn't tell. */
  readonly isFromRight: boolean | undefined
}

/** of a line's height, by which signs may lie over each other */
const mostOverlap = 0.25
const letterOrDigit = /[\p{L}\p{N}]/u
const partOfMark = /[\p{L}\p{N}\p{S}\p{Pd}•]/u

/**
 * Where a font lacks some signs, office programs leave their places free, and draw them in another font after the rest
 * of the line. Others draw the mark of a list after its item. Gives such a line with all in place, and null for any other.
 * `hasRight` says whether the line has Hebrew or Arabic.
 */
export function placeLaterLetters(
  pieces: readonly TextItem[],
  hasRight: boolean,
): readonly PlacedText[] | null {
  const drawn = readUnits(pieces)
  const runs = cutRuns(drawn)
  // Numbers within a text from the right are drawn by themselves, too, wherever they stand.
  const isLater = hasRight
    ? runs.length > 1 && !runs.every(hasWords)
    : isMarkLater(runs) ||
      runs.some((run, index) => runs.slice(index + 1).some(other => areMingled(run, other)))
  if (!isLater) return null
  const line = orderBy(drawn, ['start'], ['asc'])
  const isFree = line.every(
    (unit, at) => at === 0 || gapBetween(line[at - 1]!, unit) > -mostOverlap,
  )
  if (!isFree) return null
  const cells = hasRight ? cutCells(line) : [line]
  return orderBy(cells, [cell => minBy(cell, unit => unit.index)!.index], ['asc']).map(cell => ({
    pieces: withSpaces(cell),
    isFromRight: isDrawnFromRight(cell),
  }))
}

function readUnits(pieces: readonly TextItem[]): readonly Unit[] {
  const [line] = pieces
  const units: Unit[] = []
  let marks: TextItem[] = []
  for (const piece of pieces) {
    if (piece.str.trim() === '') continue
    marks.push(piece)
    if (piece.width < leastLength) continue
    const start = placeOf(piece, line!)
    const end = start + piece.width
    units.push({ pieces: marks, start, end, height: piece.height, index: units.length })
    marks = []
  }
  const last = units.pop()
  return last ? [...units, { ...last, pieces: [...last.pieces, ...marks] }] : units
}

function cutRuns(units: readonly Unit[]): readonly Run[] {
  return cut(units, (before, unit) => unit.start < before.start - leastLength)
}

function cutCells(units: readonly Unit[]): readonly Run[] {
  return cut(units, (before, unit) => gapBetween(before, unit) > widestSpace)
}

function cut(units: readonly Unit[], isEnd: (before: Unit, unit: Unit) => boolean): Run[] {
  const parts: Unit[][] = []
  for (const [at, unit] of units.entries()) {
    if (at === 0 || isEnd(units[at - 1]!, unit)) parts.push([])
    parts.at(-1)!.push(unit)
  }
  return parts
}

/** As a share of the line's height */
const gapBetween = (before: Unit, unit: Unit): number =>
  (unit.start - before.end) / Math.min(before.height, unit.height)

const hasWords = (run: Run): boolean =>
  run.some(({ pieces }) => pieces.some(({ str }) => letterOrDigit.test(str)))

const isBeside = (one: Run, other: Run): boolean =>
  gapBetween(one.at(-1)!, other[0]!) >= -mostJoined

/**
 * Whether the item of a list is drawn first, and then the mark right before it: "One", "1.". Documents from the right look
 * alike where a bullet comes first, or a full stop last. These are drawn as they are read, and no mark is later there.
 */
function isMarkLater([item, mark, next]: readonly Run[]): boolean {
  if (!item || !mark || next || !hasWords(item) || !isBeside(mark, item)) return false
  if (!mark.some(({ pieces }) => pieces.some(({ str }) => partOfMark.test(str)))) return false
  return gapBetween(mark.at(-1)!, item[0]!) <= widestSpace
}

const areMingled = (one: Run, other: Run): boolean => !isBeside(one, other) && !isBeside(other, one)

/** Told by the order of drawing: office programs draw the parts of a text as they are read. */
function isDrawnFromRight(cell: Run): boolean | undefined {
  const runs = cutRuns(orderBy(cell, ['index'], ['asc'])).filter(hasWords)
  const [first, last] = [runs[0], runs.at(-1)]
  if (!first || !last || first === last || areMingled(first, last)) return undefined
  return isBeside(last, first)
}

function withSpaces(units: Run): readonly TextItem[] {
  return units.flatMap((unit, at) => {
    const before = units[at - 1]
    const isWord = before && gapBetween(before, unit) > leastGap
    return isWord ? [spaceBehind(before, unit), ...unit.pieces] : unit.pieces
  })
}

function spaceBehind({ pieces, start, end }: Unit, next: Unit): TextItem {
  // The marks around the letters have no width.
  const letters = pieces.findLast(({ width }) => width >= leastLength)!
  return { ...restOf(letters, ' ', end - start), width: next.start - end }
}
