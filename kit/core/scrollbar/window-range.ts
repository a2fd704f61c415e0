import { clampValue } from '../clamp-value.ts'

/*
 * Which items of a long list are drawn: those in view and some on either side. They only change when
 * the view comes near their end, so that most scrolling draws nothing.
 */

/** px in the content */
export interface PixelRange {
  readonly start: number
  readonly end: number
}

/** The first and the last item, both included. */
export interface ItemRange {
  readonly start: number
  readonly end: number
}

/**
 * The items at the two ends of the view, where all are of one height. Past the end of the list it gives
 * `total`, which is no item any more: `withBuffer` brings that back to the last one.
 */
export function itemsInView(
  { start, end }: PixelRange,
  itemHeight: number | undefined,
  total: number,
): ItemRange {
  const itemAt = (position: number) =>
    clampValue(Math.trunc(position / (itemHeight || Number.POSITIVE_INFINITY)), 0, total)
  return { start: itemAt(start), end: itemAt(end) }
}

export function withBuffer({ start, end }: ItemRange, buffer: number, total: number): ItemRange {
  const last = Math.max(total - 1, 0)
  return {
    start: clampValue(start - buffer, 0, last),
    end: clampValue(end + buffer, 0, last),
  }
}

/** Whether the view, scrolled by so many px, has left the part that may be seen without drawing. */
export function isNearEnd(view: PixelRange, scrolledBy: number, safe: PixelRange): boolean {
  if (scrolledBy === 0) return false
  return scrolledBy > 0 ? view.end >= safe.end : view.start <= safe.start
}
