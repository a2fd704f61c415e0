import type { Point } from '#common/point.ts'

/** px, in the coordinates of the figures */
export interface DrawnArea {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** The smallest area that holds all of these points. */
export function areaAround(points: readonly Point[]): DrawnArea {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const { x, y } of points) {
    left = Math.min(left, x)
    top = Math.min(top, y)
    right = Math.max(right, x)
    bottom = Math.max(bottom, y)
  }
  return { left, top, right, bottom }
}

export const uniteAreas = (areas: readonly DrawnArea[]): DrawnArea =>
  areaAround(
    areas.flatMap(({ left, top, right, bottom }) => [
      { x: left, y: top },
      { x: right, y: bottom },
    ]),
  )
