import { findOffsetSegment, type OffsetSegment } from '../rendering/offset-segment.ts'
import type { MarkdownHighlight } from './markdown-highlight.ts'
import { HighlightOffsetMapper } from './offset-mapper.ts'

/** The first and the last element of a highlight, by the value of their offset attribute. */
export interface HighlightSpan {
  readonly start: string
  readonly end: string
}

export function locateHighlights(
  text: string,
  segments: readonly OffsetSegment[],
  highlights: readonly MarkdownHighlight[],
): HighlightSpan[] {
  const ranges = new HighlightOffsetMapper(text).mapHighlightOffset(highlights)
  return ranges.flatMap(({ start, end }) => {
    const first = findOffsetSegment(segments, start, true)
    const last = findOffsetSegment(segments, end, false)
    return first && last ? [{ start: first.attr, end: last.attr }] : []
  })
}
