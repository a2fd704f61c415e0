import { maxBy } from 'es-toolkit'
import type { Point } from '#common/point.ts'
import type { ColorCourse } from './svg-drawing.ts'
import { colorText } from './tools.ts'

type Parts = readonly [red: number, green: number, blue: number]

/** of a triangle whose colours run from corner to corner */
export interface Corner extends Point {
  /** 0 to 255 each */
  readonly color: Parts
}

export function colorOf(parts: Parts): string {
  const [red, green, blue] = parts.map(part => Math.max(0, Math.min(255, Math.round(part))))
  return colorText(red! | (green! << 8) | (blue! << 16))
}

/** By how much one part of the colour changes from px to px: to the right and downwards */
type Slope = readonly [x: number, y: number]

/**
 * Triangles are mostly pieces of an area whose colours run in one direction. It is the one in which the colour of the
 * triangle changes most; across it, it hardly does.
 */
export function courseOfTriangle(corners: readonly [Corner, Corner, Corner]): ColorCourse {
  const [a, b, c] = corners
  const [ux, uy, vx, vy] = [b.x - a.x, b.y - a.y, c.x - a.x, c.y - a.y]
  const area = ux * vy - uy * vx
  const slopes = a.color.map((part, at): Slope => {
    const [du, dv] = [b.color[at]! - part, c.color[at]! - part]
    return area === 0 ? [0, 0] : [(du * vy - dv * uy) / area, (dv * ux - du * vx) / area]
  })
  const [dx, dy] = maxBy(slopes, ([x, y]) => Math.hypot(x, y))!
  const length = Math.hypot(dx, dy)
  const along = ({ x, y }: Point) => (length === 0 ? 0 : ((x - a.x) * dx + (y - a.y) * dy) / length)
  const reaches = corners.map(along)
  const pointAt = (reach: number): Point => ({
    x: a.x + (length && (reach * dx) / length),
    y: a.y + (length && (reach * dy) / length),
  })
  const [from, to] = [pointAt(Math.min(...reaches)), pointAt(Math.max(...reaches))]
  const colorAt = ({ x, y }: Point) => {
    const partAt = (at: 0 | 1 | 2) => {
      const [right, down] = slopes[at]!
      return a.color[at] + (x - a.x) * right + (y - a.y) * down
    }
    return colorOf([partAt(0), partAt(1), partAt(2)])
  }
  return { from, to, colors: [colorAt(from), colorAt(to)] }
}
