import { getEmbeddingLevels, runsLeftToRight } from '../text/characters/embedding-levels.ts'
import type { TextDirection } from '../text/characters/text-direction.ts'
import type { InlineResult, LineResult } from '../text/lines/line-results.ts'
import { cutInline } from './cut-inline.ts'

/** Marks without width that have the text between two of them run to that side. */
const leftToRightMark = '\u200e'
const rightToLeftMark = '\u200f'

/**
 * Where numbers and punctuation stand depends on the letters around them, which may be on other lines, but
 * the browser orders each line by itself. Has what it would put elsewhere stand in pieces of its own, and
 * gives the mark that belongs on both sides of each.
 */
export function findOrderMarks(
  lines: readonly LineResult[],
  direction: TextDirection,
): ReadonlyMap<InlineResult, string> {
  const marks = new Map<InlineResult, string>()
  if (lines.length < 2) return marks
  const text = lines.flatMap(({ inlines }) => inlines.map(inline => inline.text)).join('')
  if (runsLeftToRight(text, direction)) return marks

  const ownLevel = direction === 'rtl' ? 1 : 0
  const { levels } = getEmbeddingLevels(text, direction)
  if (levels.every(level => level === ownLevel)) return marks

  for (const { from, to, inlines } of lines) {
    const lineText = text.slice(from, to).trimEnd()
    const { levels: lineLevels } = getEmbeddingLevels(lineText, direction)
    for (const { start, end, level } of findMisplaced(lineLevels, levels.subarray(from))) {
      const isLeftToRight = (level === ownLevel) === (ownLevel === 0)
      const mark = isLeftToRight ? leftToRightMark : rightToLeftMark
      for (const inline of separate(inlines, start, end)) marks.set(inline, mark)
    }
  }
  return marks
}

/** The runs of a line that have another level in the paragraph than in the line by itself. */
function findMisplaced(lineLevels: Uint8Array, levels: Uint8Array) {
  const runs: { readonly start: number; readonly end: number; readonly level: number }[] = []
  const isMisplaced = (at: number) => lineLevels[at] !== levels[at]
  let start = 0
  for (let end = 1; end <= lineLevels.length; end++) {
    const goesOn = end < lineLevels.length && isMisplaced(end) && levels[end] === levels[start]
    if (isMisplaced(start)) {
      if (goesOn) continue
      runs.push({ start, end, level: levels[start]! })
    }
    start = end
  }
  return runs
}

/** Cuts the inlines at both offsets of their text, and gives those between them. */
function separate(inlines: InlineResult[], start: number, end: number): InlineResult[] {
  return inlines.slice(cutAt(inlines, start), cutAt(inlines, end))
}

/** The index of the inline that begins at the offset then. */
function cutAt(inlines: InlineResult[], offset: number): number {
  let from = 0
  for (const [index, inline] of inlines.entries()) {
    if (from === offset) return index
    const to = from + inline.text.length
    if (offset < to) {
      inlines.splice(index, 1, ...cutInline(inline, offset - from))
      return index + 1
    }
    from = to
  }
  return inlines.length
}
