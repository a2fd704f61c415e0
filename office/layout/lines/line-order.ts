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
    const levelAt = (at: number) => (lineLevels[at] === levels[from + at] ? -1 : levels[from + at]!)
    for (let start = 0; start < lineText.length; ) {
      const level = levelAt(start)
      let end = start + 1
      while (end < lineText.length && levelAt(end) === level) end++
      if (level !== -1) {
        const isLeftToRight = (level === ownLevel) === (ownLevel === 0)
        const mark = isLeftToRight ? leftToRightMark : rightToLeftMark
        for (const inline of separate(inlines, start, end)) marks.set(inline, mark)
      }
      start = end
    }
  }
  return marks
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
