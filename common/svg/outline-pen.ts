import type { Box } from './box.ts'

/** What is known of a shape without drawing it, in its own units. */
export interface Outline {
  /** Around all of it, or a little more. Sides that depend on sizes in per cent are NaN, which counts as the whole drawing. */
  readonly box: Box
  /** of its line; NaN where that depends on sizes in per cent */
  readonly length: number
  readonly pointCount: number
}

/** Follows an outline, and measures it. */
export class Pen {
  #left = Number.POSITIVE_INFINITY
  #top = Number.POSITIVE_INFINITY
  #right = Number.NEGATIVE_INFINITY
  #bottom = Number.NEGATIVE_INFINITY
  #length = 0
  #pointCount = 0
  x = 0
  y = 0
  /** The last control point of a curve that ends here; elsewhere the pen's own place */
  controlX = 0
  controlY = 0

  move(x: number, y: number): void {
    this.x = x
    this.y = y
    this.controlX = x
    this.controlY = y
    this.reach(x, y)
  }

  to(x: number, y: number): void {
    if (this.#pointCount > 0) this.#length += Math.hypot(x - this.x, y - this.y)
    this.move(x, y)
  }

  /** Makes the box hold this point, without a line to it. */
  reach(x: number, y: number): void {
    this.#pointCount += 1
    this.#left = Math.min(this.#left, x)
    this.#right = Math.max(this.#right, x)
    this.#top = Math.min(this.#top, y)
    this.#bottom = Math.max(this.#bottom, y)
  }

  around(x: number, y: number, width: number, height: number): void {
    this.to(x, y)
    this.to(x + width, y)
    this.to(x + width, y + height)
    this.to(x, y + height)
    this.to(x, y)
  }

  outline(): Outline | undefined {
    if (this.#pointCount === 0) return undefined
    return {
      box: { left: this.#left, top: this.#top, right: this.#right, bottom: this.#bottom },
      length: this.#length,
      pointCount: this.#pointCount,
    }
  }
}
