import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { type Span, spanAfterInsert, spanAfterRemove } from '../../range/span.ts'

type Ranges = readonly SheetRange[]

/** New lines join a range that has the line whose look they take. The same list where nothing changes. */
export function getRangesAfterInsert(
  ranges: Ranges,
  axis: Axis,
  index: number,
  count: number,
  reference?: number,
): Ranges {
  return followSpans(ranges, axis, ({ from, to }) =>
    spanAfterInsert(from, to, index, count, reference),
  )
}

/** Without the ranges that lie wholly in the removed lines. */
export function getRangesAfterRemove(
  ranges: Ranges,
  axis: Axis,
  index: number,
  count: number,
): Ranges {
  return followSpans(ranges, axis, ({ from, to }) => spanAfterRemove(from, to, index, count))
}

function followSpans(ranges: Ranges, axis: Axis, follow: (span: Span) => Span | null): Ranges {
  let isChanged = false
  const followed = ranges.flatMap(range => {
    const from = range.getTopLeftCorner()[axis]
    const to = range.getBottomRightCorner()[axis]
    const span = follow({ from, to })
    if (span?.from === from && span.to === to) return range
    isChanged = true
    if (!span) return []
    const moved = range.clone().normalize()
    moved.from[axis] = span.from
    moved.to[axis] = span.to
    return moved
  })
  return isChanged ? followed : ranges
}
