/*
 * Outlines are flat lists of moves, lines, curves and closes here, halfway between the text they
 * are read from and the `a:path` elements that are written. `boundsOf` gives a box for outlines
 * without a fitting one of their own, and `pathElements` sends the segments in order through one
 * `OutlinePath`, which measures them from the corner of its box.
 */
import type { Point } from '#common/point.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { OutlinePath, type ViewBox } from './outline-path.ts'

/** A stretch of an outline; curves have two control points. */
export type Segment = Straight | Curve | { readonly kind: 'close' }

export interface Straight {
  readonly kind: 'move' | 'line'
  readonly to: Point
}

export interface Curve {
  readonly kind: 'curve'
  readonly first: Point
  readonly second: Point
  readonly to: Point
}

/** An open outline has no inside. */
export const isClosed = (segments: readonly Segment[]) =>
  segments.some(({ kind }) => kind === 'close')

export function pathElements(
  segments: readonly Segment[],
  box: ViewBox,
  hasInside = isClosed(segments),
): XmlElement[] {
  const path = new OutlinePath(box)
  for (const segment of segments) {
    if (segment.kind === 'close') path.close()
    else if ('first' in segment) path.curveTo(segment.first, segment.second, segment.to)
    else if (segment.kind === 'move') path.moveTo(segment.to)
    else path.lineTo(segment.to)
  }
  // This has to come before `finish`, which writes the fill into the path and then forgets it.
  if (!hasInside) path.fill = 'none'
  path.finish()
  return path.paths
}

/** The box around all points, which may be flat. */
export function boundsOf(segments: readonly Segment[]): ViewBox {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const segment of segments) {
    if (segment.kind === 'close') continue
    // Control points count too, so the box may be larger than the curve itself.
    const points = 'first' in segment ? [segment.first, segment.second, segment.to] : [segment.to]
    for (const { x, y } of points) {
      left = Math.min(left, x)
      right = Math.max(right, x)
      top = Math.min(top, y)
      bottom = Math.max(bottom, y)
    }
  }
  // Without a point, the sides keep their infinite start values. A line from 10,5 to 10,25 passes,
  // with width 0 and height 20.
  return right < left
    ? { left: 0, top: 0, width: 0, height: 0 }
    : { left, top, width: right - left, height: bottom - top }
}
