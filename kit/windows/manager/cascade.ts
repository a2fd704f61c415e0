import type { Size } from '#common/size.ts'

/** px; where the first of a row of windows stands, and how far the next one is from it */
export const cascadeStart = 10
export const cascadeStep = 30

/** Where the next window stands that nobody places: each a little lower and further than the last, while it fits. */
export class Cascade {
  /** px */
  x = cascadeStart
  y = cascadeStart

  /** The place of a window of this size, from which the next one moves on */
  take(window: Size, room: Size): { readonly x: number; readonly y: number } {
    const isTooWide = this.x + window.width > room.width
    const isTooHigh = this.y + window.height > room.height
    if (isTooWide) {
      if (isTooHigh || this.x === cascadeStart) this.y = cascadeStart
      this.x = cascadeStart
    } else if (isTooHigh) {
      this.x += cascadeStep
      this.y = cascadeStart
    }
    const place = { x: this.x, y: this.y }
    this.x += cascadeStep
    this.y += cascadeStep
    return place
  }
}
