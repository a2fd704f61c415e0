import type { CanvasTextStyle } from '../measuring/canvas-text-style.ts'
import type { InlineItem } from './inline-items.ts'
import type { DisplayTextResult } from './joining.ts'
import {
  type LineBoxMetrics,
  mergeLineBoxMetrics,
  normalizeLineBoxMetrics,
} from './line-box-metrics.ts'
import type { TabStop } from './tab-handler.ts'

/** The room of one line: its width in px, or more about it. */
export type LineSpaceOption = number | LineSpaceRecord

export interface LineSpaceRecord {
  readonly width: number
  /** px kept free at the start and at the end */
  readonly margin?: readonly [start: number, end: number]
  /** what already stands at the line's start, such as a list marker */
  readonly filled?: Partial<LineBoxMetrics>
  /** px kept free between the line and the one above */
  readonly above?: number
}

export interface LineSpace {
  /** px for what stands in the line: the width without the margins */
  readonly total: number
  /** px */
  readonly width: number
  readonly margin: readonly [start: number, end: number]
  readonly filled: LineBoxMetrics | undefined
  readonly above: number
}

export function normalizeLineSpace(option: LineSpaceOption): LineSpace {
  const record: LineSpaceRecord = typeof option === 'number' ? { width: option } : option
  const { width, margin = [0, 0], filled, above = 0 } = record
  return {
    total: width - margin[0] - margin[1],
    width,
    margin,
    filled: filled && normalizeLineBoxMetrics(filled),
    above,
  }
}

/** One piece in its line. */
export interface InlineResult {
  readonly item: InlineItem
  /** what it covers of the paragraph's joined text */
  readonly text: string
  readonly displayTextResult: DisplayTextResult
  readonly displayStyle: CanvasTextStyle
  /** of a tab that ends at a stop */
  readonly displayTabStop: TabStop | undefined
  readonly metrics: LineBoxMetrics
}

/**
 * Why a line ended: the next piece didn't fit, a hard break, the end of the text. Lines that have to end at one of `LineEnds` have
 * "overflow" if they are about full, so that they are justified like others, and otherwise "break".
 */
export type LineEndReason = 'overflow' | 'break' | 'end'

export interface LineResult {
  /** offsets of the paragraph's joined text */
  from: number
  to: number
  reason: LineEndReason
  readonly space: LineSpace
  metrics: LineBoxMetrics
  readonly inlines: InlineResult[]
  /** px that each of its spaces is narrower than in its font */
  narrowedBy?: number
}

const softHyphen = '\u00ad'

/** Whether the line ends in the midst of a word, which goes on in the next one. */
export const endsInSoftHyphen = (text: string | undefined, reason: LineEndReason): boolean =>
  reason === 'overflow' && text?.at(-1) === softHyphen

/** Two pieces of one text that stand side by side, as one. */
export function concatInlineResults(first: InlineResult, second: InlineResult): InlineResult {
  const before = first.displayTextResult
  const after = second.displayTextResult
  const text = first.text + second.text
  return {
    item: first.item,
    text,
    displayTextResult: {
      text: before.prefixedJoiner + text + after.suffixedJoiner,
      hasPrecedingJoiner: before.hasPrecedingJoiner,
      hasSubsequentJoiner: after.hasSubsequentJoiner,
      prefixedJoiner: before.prefixedJoiner,
      suffixedJoiner: after.suffixedJoiner,
    },
    displayStyle: first.displayStyle,
    displayTabStop: first.displayTabStop,
    metrics: mergeLineBoxMetrics(first.metrics, second.metrics),
  }
}
