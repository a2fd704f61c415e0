import type { ActiveRangeTracker } from '../marked-ranges/active-range-tracker.ts'
import { readSize } from '../pm-element/element-kinds.ts'
import { nextSegment } from '../pm-element/segments.ts'
import { wrapWidget } from './range-widgets.ts'

/**
 * Gives the element of a text, which begins at `start`, the classes and widgets of the marked ranges. Where these change, it
 * is cut by `split`, which gives what is behind the offset.
 */
export function markText(
  element: Element,
  start: number,
  ranges: ActiveRangeTracker,
  split: (piece: Element, offset: number) => Element | undefined,
): void {
  let pos = start
  for (let piece: Element | undefined = element; piece; piece = nextSegment(piece)) {
    ranges.advanceTo(pos)
    const change = ranges.nextChangeBefore(pos + (readSize(piece) ?? 0))
    if (change !== -1) {
      const rest = split(piece, change - pos)
      if (rest) piece.after(rest)
    }
    const { current, element: widget } = ranges
    if (current.length > 0) piece.className = [...current, piece.className].join(' ').trim()
    if (widget) piece.before(wrapWidget(widget, 'before'))
    pos += readSize(piece) ?? 0
    for (const ended of ranges.elementsAfter(pos)) piece.after(wrapWidget(ended, 'after'))
  }
}
