import type { Point } from '#common/point.ts'
import { quarterHandle } from '../geometry/quarter-handle.ts'
import { wholeTurn } from '../units.ts'

/** A quarter of an ellipse that begins along one axis and ends along the other. */
export function quarter(from: Point, to: Point, axis: 'x' | 'y'): [Point, Point, Point] {
  const [dx, dy] = [(to.x - from.x) * quarterHandle, (to.y - from.y) * quarterHandle]
  return axis === 'x'
    ? [{ x: from.x + dx, y: from.y }, { x: to.x, y: to.y - dy }, to]
    : [{ x: from.x, y: from.y + dy }, { x: to.x - dx, y: to.y }, to]
}

/** The direction in which a point is seen from the centre, in the unit of `wholeTurn`. */
function angleOf(center: Point, point: Point): number {
  const turns = Math.atan2(point.y - center.y, point.x - center.x) / (2 * Math.PI)
  return (turns < 0 ? turns + 1 : turns) * wholeTurn
}

/** The ellipse's point in a direction. */
export function onEllipse({ center, radii }: Pick<Arc, 'center' | 'radii'>, angle: number): Point {
  const radians = (angle / wholeTurn) * 2 * Math.PI
  const [cos, sin] = [Math.cos(radians), Math.sin(radians)]
  const reach = 1 / Math.hypot(cos / (radii.x || 1), sin / (radii.y || 1))
  return { x: center.x + reach * cos, y: center.y + reach * sin }
}

/**
 * An arc of an ellipse. It starts in one direction from the centre and goes on by `sweep`, clockwise. Angles are in the unit
 * of `wholeTurn`.
 */
export interface Arc {
  readonly center: Point
  /** half the width and height of the ellipse */
  readonly radii: Point
  readonly start: number
  readonly sweep: number
}

/**
 * The numbers are the box of the ellipse (left, top, right, bottom), and two points towards which the arc starts and
 * ends.
 */
export function arcBetween(
  [left = 0, top = 0, right = 0, bottom = 0, ...ends]: readonly number[],
  isClockwise: boolean,
): Arc {
  const [fromX = 0, fromY = 0, toX = 0, toY = 0] = ends
  const center = { x: (left + right) / 2, y: (top + bottom) / 2 }
  const start = angleOf(center, { x: fromX, y: fromY })
  const turn = (angleOf(center, { x: toX, y: toY }) - start + wholeTurn) % wholeTurn
  return {
    center,
    radii: { x: Math.abs(right - left) / 2, y: Math.abs(bottom - top) / 2 },
    start,
    sweep: isClockwise ? turn || wholeTurn : turn - wholeTurn,
  }
}
