import type { Point } from '#common/point.ts'
import { isNear } from '#office/model/values/numbers.ts'

export type { Point }

export interface MutablePoint {
  x: number
  y: number
}

export function point(x: number, y = x): Point {
  return { x, y }
}

export function negatePoint({ x, y }: Point): Point {
  return { x: -x, y: -y }
}

export function invertPoint({ x, y }: Point): Point {
  return { x: 1 / x, y: 1 / y }
}

/** Whether x and y are both this value: at 0, say, for a move that moves nothing. */
export function isPointAt({ x, y }: Point, value: number): boolean {
  return isNear(x, value) && isNear(y, value)
}

export function distanceSquared(a: Point, b: Point): number {
  return (a.x - b.x) ** 2 + (a.y - b.y) ** 2
}

export function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y)
}
