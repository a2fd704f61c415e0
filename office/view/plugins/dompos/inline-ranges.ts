import { PmElement } from '../../core/pm-element/pm-element.ts'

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
  const element = new PmElement(textblock)
  const lastIndex = (element.getData('line_count') ?? 0) - 1
  const ranges: InlineRange[] = []
  element.forEachElement(
    (lineDom, index) => {
      const line = new PmElement(lineDom)
      const start = line.getOffset()
      const size = line.getSize()
      const end = start + size
      if (start > to || (start === to && endBias < 0)) return true
      const isLeftOut = end === from && startBias > 0 && index !== lastIndex
      if (end < from || isLeftOut) return undefined
      ranges.push({
        lineDom,
        startOffset: Math.max(from - start, 0),
        endOffset: Math.min(to - start, size),
      })
      return undefined
    },
    undefined,
    true,
  )
  if (inlineRangeMode === 'firstline') return ranges.slice(0, 1)
  return inlineRangeMode === 'lastline' ? ranges.slice(-1) : ranges
}
