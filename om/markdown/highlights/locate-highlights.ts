import {
  findOffsetSegment,
  findSegmentAround,
  type OffsetSegment,
} from '../rendering/offset-segment.ts'
import type { MarkdownHighlight } from './markdown-highlight.ts'
import { HighlightOffsetMapper } from './offset-mapper.ts'

/** For which end of a highlight `findOffsetSegment` looks */
const forStart = true
const forEnd = false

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
    const first = findOffsetSegment(segments, start, forStart)
    const last = findOffsetSegment(segments, end, forEnd)
    if (!first || !last) return []
    // Plain words have no element: the search may have gone past them, to one outside of the highlight.
    const isInside = first.start < end && last.end >= start
    const around = isInside ? undefined : findSegmentAround(segments, start, end)
    return [{ start: (around ?? first).attr, end: (around ?? last).attr }]
  })
}
