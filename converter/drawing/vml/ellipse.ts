import type { Point } from '#common/point.ts'
import { quarterHandle } from '../geometry/quarter-handle.ts'
/** in 1/60000 degree */
export const wholeTurn = 21600000

/** A quarter of an ellipse that begins along one axis and ends along the other. */
export function quarter(from: Point, to: Point, axis: 'x' | 'y'): [Point, Point, Point] {
  const [dx, dy] = [(to.x - from.x) * quarterHandle, (to.y - from.y) * quarterHandle]
  return axis === 'x'
    ? [{ x: from.x + dx, y: from.y }, { x: to.x, y: to.y - dy }, to]
    : [{ x: from.x, y: from.y + dy }, { x: to.x - dx, y: to.y }, to]
}

/** The direction in which a point is seen from the centre. */
export function angleOf(center: Point, point: Point): number {
  const turns = Math.atan2(point.y - center.y, point.x - center.x) / (2 * Math.PI)
  return (turns < 0 ? turns + 1 : turns) * wholeTurn
}

/** The ellipse's point in a direction. */
export function onEllipse(center: Point, wR: number, hR: number, angle: number): Point {
  const radians = (angle / wholeTurn) * 2 * Math.PI
  const [cos, sin] = [Math.cos(radians), Math.sin(radians)]
  const reach = 1 / Math.hypot(cos / (wR || 1), sin / (hR || 1))
  return { x: center.x + reach * cos, y: center.y + reach * sin }
}
