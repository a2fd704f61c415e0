import type { LayoutPx, ViewPx } from '../geometry.ts'
import type { ScrolledAxis } from './scroll-state.ts'

interface ViewSpan {
  readonly start: ViewPx
  readonly size: ViewPx
}

/** Where the view shows an edge of the unscrolled grid. What begins in the frozen part doesn't move. */
function toView(edge: LayoutPx, { frozen, offset }: ScrolledAxis): ViewPx {
  return edge - (edge < frozen ? 0 : offset)
}

/** Unlike a part that shows, a span keeps its size, even where it begins in the frozen part and its end has scrolled. */
export function moveSpanToView(edge: LayoutPx, length: number, axis: ScrolledAxis): ViewSpan {
  return { start: toView(edge, axis), size: length }
}

/** The part of a span that the view shows. */
export function clipSpanToView(edge: LayoutPx, length: number, axis: ScrolledAxis): ViewSpan {
  const { frozen, view } = axis
  const edgeInView = toView(edge, axis)
  const end = Math.min(edgeInView + length, view)
  const start = Math.min(edge < frozen ? edgeInView : Math.max(edgeInView, frozen), view)
  return { start, size: Math.max(end - start, 0) }
}

/** The nearest place in the view where something at the edge could show. */
export function moveIntoView(edge: LayoutPx, axis: ScrolledAxis): ViewPx {
  const first = edge < axis.frozen ? 0 : axis.frozen
  return Math.min(Math.max(toView(edge, axis), first), axis.view)
}

export function isInView(
  start: LayoutPx,
  end: LayoutPx,
  { frozen, offset, view }: ScrolledAxis,
): boolean {
  return end <= frozen || (frozen + offset <= start && end <= view + offset)
}

/**
 * How far to scroll for a span to be in view: as little as needed or, with `isCentred`, so that it is in the middle. Of
 * one that is longer than the room for it, the start is shown.
 */
export function findScrollTarget(
  start: LayoutPx,
  end: LayoutPx,
  { frozen, offset, view }: ScrolledAxis,
  isCentred: boolean,
): LayoutPx {
  const room = view - frozen
  const length = end - start
  if (isCentred && length < room) return start + length / 2 - room / 2 - frozen
  if (start < frozen + offset || length >= room) return start - frozen
  return end > view + offset ? end - view : offset
}
