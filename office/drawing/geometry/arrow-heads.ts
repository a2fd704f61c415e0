import type { PathCommand } from './path-commands.ts'
import type { ShapePath } from './shape-definition.ts'

/**
 * One kind of arrow head. Its frame: the line's end is the origin, x runs from there into the line, y
 * across it. The gap before the tip keeps the head's own stroke from reaching past the line's end. `size` is how wide
 * the head is across the line, in the same unit as the stroke.
 */
export abstract class ArrowHead {
  constructor(readonly fill: 'norm' | 'none' = 'norm') {}

  /** How much of the line the head covers. */
  abstract getLength(size: number, strokeWidth: number): number

  abstract getPresetPaths(size: number, strokeWidth: number): PathCommand[]

  getPaths(size: number, strokeWidth: number): ShapePath[] {
    const path = this.getPresetPaths(size, strokeWidth)
    return path.length > 0 ? [{ path, stroke: true, fill: this.fill }] : []
  }
}

const move = (x: number, y: number): PathCommand => ({ action: 'M', x, y })
const line = (x: number, y: number): PathCommand => ({ action: 'L', x, y })
const close: PathCommand = { action: 'Z' }

class NoArrowHead extends ArrowHead {
  getLength(): number {
    return 0
  }

  getPresetPaths(): PathCommand[] {
    return []
  }
}

/** The length of a triangle, in widths of it */
const triangleLength = 1.4

export class TriangleArrowHead extends ArrowHead {
  /** As far as the stroke's pointed corner reaches: half of its width, over the sine of half the angle at the tip. */
  protected getGap(strokeWidth: number): number {
    return strokeWidth * Math.hypot(triangleLength, 1 / 2)
  }

  getLength(size: number, strokeWidth: number): number {
    return this.getGap(strokeWidth) + Math.round(triangleLength * size) + strokeWidth / 2
  }

  getPresetPaths(size: number, strokeWidth: number): PathCommand[] {
    const tip = this.getGap(strokeWidth)
    const base = tip + Math.round(triangleLength * size)
    return [move(tip, 0), line(base, -size / 2), line(base, size / 2), close]
  }
}

export class NotchedTriangleArrowHead extends TriangleArrowHead {
  /** At two thirds of the length */
  #getNotch(size: number, strokeWidth: number): number {
    return this.getGap(strokeWidth) + Math.round((2 * triangleLength * size) / 3)
  }

  /** Up to the pointed corner of the stroke in the notch, which is worked out like the one at the tip */
  override getLength(size: number, strokeWidth: number): number {
    return this.#getNotch(size, strokeWidth) + strokeWidth * Math.hypot(triangleLength / 3, 1 / 2)
  }

  override getPresetPaths(size: number, strokeWidth: number): PathCommand[] {
    const notch = line(this.#getNotch(size, strokeWidth), 0)
    return super.getPresetPaths(size, strokeWidth).toSpliced(2, 0, notch)
  }
}

export class CircleArrowHead extends ArrowHead {
  getLength(size: number, strokeWidth: number): number {
    return size + strokeWidth
  }

  getPresetPaths(size: number, strokeWidth: number): PathCommand[] {
    const start = strokeWidth / 2
    const halfTurn = (x: number): PathCommand => ({
      action: 'A',
      rx: size / 2,
      ry: size / 2,
      a: 0,
      b: 1,
      c: 0,
      x,
      y: 0,
    })
    return [move(start, 0), halfTurn(start + size), halfTurn(start)]
  }
}

export class SquareArrowHead extends ArrowHead {
  getLength(size: number, strokeWidth: number): number {
    return size + strokeWidth
  }

  getPresetPaths(size: number, strokeWidth: number): PathCommand[] {
    const [start, end, half] = [strokeWidth / 2, strokeWidth / 2 + size, size / 2]
    return [move(start, -half), line(end, -half), line(end, half), line(start, half), close]
  }
}

export class DiamondArrowHead extends ArrowHead {
  getLength(size: number, strokeWidth: number): number {
    return size + 2 * strokeWidth * Math.SQRT1_2
  }

  getPresetPaths(size: number, strokeWidth: number): PathCommand[] {
    const start = strokeWidth * Math.SQRT1_2
    const half = size / 2
    return [
      move(start, 0),
      line(start + half, -half),
      line(start + size, 0),
      line(start + half, half),
      close,
    ]
  }
}

export const arrowHeads: ReadonlyMap<string, ArrowHead> = new Map<string, ArrowHead>([
  ['none', new NoArrowHead()],
  ['notched_triangle', new NotchedTriangleArrowHead()],
  ['triangle', new TriangleArrowHead()],
  ['circle', new CircleArrowHead()],
  ['square', new SquareArrowHead()],
  ['diamond', new DiamondArrowHead()],
  ['hollow_triangle', new TriangleArrowHead('none')],
  ['hollow_circle', new CircleArrowHead('none')],
  ['hollow_square', new SquareArrowHead('none')],
  ['hollow_diamond', new DiamondArrowHead('none')],
])
