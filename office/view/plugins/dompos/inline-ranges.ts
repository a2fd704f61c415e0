import { readOffset, readSize } from '../../core/pm-element/element-kinds.ts'
import { PmElement } from '../../core/pm-element/pm-element.ts'
import { PmElementTextIterator } from '../../core/pm-element/pm-element-iterator.ts'

/** A part of one line; the offsets count from the line's start. */
export interface InlineRange {
  readonly lineDom: Element
  readonly startOffset: number
  readonly endOffset: number
}

export interface InlineRangeOptions {
  /** Where a line ends and the next begins, a bias below 0 puts that end of the range on the first one. */
  readonly startBias?: number
  readonly endBias?: number
  /** only that line's part */
  readonly inlineRangeMode?: 'firstline' | 'lastline'
}

/** The parts of a textblock's lines that a range of its content covers. */
export function findInlineRanges(
  textblock: Element,
  from: number,
  to: number,
  { startBias = 1, endBias = 1, inlineRangeMode }: InlineRangeOptions,
): readonly InlineRange[] {
  const lineCount = new PmElement(textblock).getData('line_count') ?? 0
  const ranges: InlineRange[] = []
  const lines = new PmElementTextIterator(textblock)
  let number = 0
  for (let lineDom = lines.next(); lineDom; lineDom = lines.next()) {
    number++
    const start = readOffset(lineDom) ?? 0
    const size = readSize(lineDom) ?? 0
    if (start > to || (start === to && endBias < 0)) break
    const end = start + size
    const startsOnNextLine = end === from && startBias > 0 && number !== lineCount
    if (end < from || startsOnNextLine) continue
    ranges.push({
      lineDom,
      startOffset: Math.max(from - start, 0),
      endOffset: Math.min(to - start, size),
    })
  }
  if (inlineRangeMode === 'firstline') return ranges.slice(0, 1)
  return inlineRangeMode === 'lastline' ? ranges.slice(-1) : ranges
}
