import { type Matrix, mapped } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import { arcCurves } from '../../drawing/geometry/arc-curves.ts'
import { quarterHandle } from '../../drawing/geometry/quarter-handle.ts'
import { round } from '../../round.ts'
import type { Box } from './coordinates.ts'

/** "joined": a line leads to the arc from what was drawn before it. */
export type ArcEnd = 'open' | 'chord' | 'pie' | 'joined'

/** Further than any drawing reaches, in px. */
export const everywhere = 'M-30000 -30000H30000V30000H-30000Z'

/** An SVG path on the device, drawn in the file's own units. */
export class Outline {
  /** the content of a "d" attribute */
  text = ''

  moveTo(matrix: Matrix, point: Point): void {
    this.#add('M', matrix, [point])
  }

  lineTo(matrix: Matrix, points: readonly Point[]): void {
    if (points.length > 0) this.#add('L', matrix, points)
  }

  /** Two handles and an end for each curve. */
  curveTo(matrix: Matrix, points: readonly Point[]): void {
    const count = points.length - (points.length % 3)
    if (count > 0) this.#add('C', matrix, points.slice(0, count))
  }

  close(): void {
    if (this.text !== '') this.text += 'Z'
  }

  polygon(matrix: Matrix, points: readonly Point[]): void {
    const [first, ...others] = points
    if (!first) return
    this.moveTo(matrix, first)
    this.lineTo(matrix, others)
    this.close()
  }

  rectangle(matrix: Matrix, { left, top, right, bottom }: Box): void {
    this.polygon(matrix, [
      { x: left, y: top },
      { x: right, y: top },
      { x: right, y: bottom },
      { x: left, y: bottom },
    ])
  }

  ellipse(matrix: Matrix, box: Box): void {
    this.roundRectangle(matrix, box, {
      x: box.right - box.left,
      y: box.bottom - box.top,
    })
  }

  /** `corner` is the size of the ellipse that rounds the corners. */
  roundRectangle(matrix: Matrix, { left, top, right, bottom }: Box, corner: Point): void {
    const x = corner.x / 2
    const y = corner.y / 2
    const handleX = x * (1 - quarterHandle)
    const handleY = y * (1 - quarterHandle)
    const at = (px: number, py: number): Point => ({ x: px, y: py })
    this.moveTo(matrix, at(left + x, top))
    this.lineTo(matrix, [at(right - x, top)])
    this.curveTo(matrix, [at(right - handleX, top), at(right, top + handleY), at(right, top + y)])
    this.lineTo(matrix, [at(right, bottom - y)])
    this.curveTo(matrix, [
      at(right, bottom - handleY),
      at(right - handleX, bottom),
      at(right - x, bottom),
    ])
    this.lineTo(matrix, [at(left + x, bottom)])
    this.curveTo(matrix, [
      at(left + handleX, bottom),
      at(left, bottom - handleY),
      at(left, bottom - y),
    ])
    this.lineTo(matrix, [at(left, top + y)])
    this.curveTo(matrix, [at(left, top + handleY), at(left + handleX, top), at(left + x, top)])
    this.close()
  }

  /**
   * A part of the ellipse in `box`, from the ray through `start` to the one through `end`. Gives
   * where the arc ends.
   */
  arc(
    matrix: Matrix,
    box: Box,
    start: Point,
    end: Point,
    isClockwise: boolean,
    kind: ArcEnd,
  ): Point {
    const centre = { x: (box.left + box.right) / 2, y: (box.top + box.bottom) / 2 }
    const radius = { x: (box.right - box.left) / 2 || 1, y: (box.bottom - box.top) / 2 || 1 }
    const angleOf = ({ x, y }: Point) =>
      Math.atan2((y - centre.y) / radius.y, (x - centre.x) / radius.x)
    const from = angleOf(start)
    const turn = 2 * Math.PI
    const forward = (angleOf(end) - from + turn) % turn || turn
    const sweep = isClockwise ? forward : forward === turn ? -turn : forward - turn
    return this.#sweep(matrix, centre, radius, from, sweep, kind)
  }

  #sweep(
    matrix: Matrix,
    centre: Point,
    radius: Point,
    from: number,
    sweep: number,
    kind: ArcEnd,
  ): Point {
    const at = (angle: number): Point => ({
      x: centre.x + radius.x * Math.cos(angle),
      y: centre.y + radius.y * Math.sin(angle),
    })
    if (kind === 'pie') {
      this.moveTo(matrix, centre)
      this.lineTo(matrix, [at(from)])
    } else if (kind === 'joined') this.lineTo(matrix, [at(from)])
    else this.moveTo(matrix, at(from))
    for (const curve of arcCurves(centre, radius, from, sweep)) this.curveTo(matrix, curve)
    if (kind === 'chord' || kind === 'pie') this.close()
    return at(from + sweep)
  }

  #add(command: string, matrix: Matrix, points: readonly Point[]): void {
    this.text += command
    for (const point of points) {
      const { x, y } = mapped(matrix, point)
      this.text += `${short(x)} ${short(y)} `
    }
  }
}

/** Text of a number for SVG. */
export function short(number: number): string {
  return Number.isFinite(number) ? String(round(number)) : '0'
}

/** For a "transform" attribute. */
export const writeMatrix = (matrix: Matrix): string => `matrix(${matrix.map(exact).join(' ')})`

/** Text of a number that may be very small, as the parts of a matrix are. */
export function exact(number: number): string {
  return Number.isFinite(number) ? String(Number(number.toPrecision(6))) : '0'
}
