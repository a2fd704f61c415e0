import type { ScrollPlace } from '../geometry.ts'
import type { SheetView } from '../view/sheet-view.ts'
import type { TouchPoint } from './touch-point.ts'

/** px per ms, as the finger moves */
export interface TouchSpeed {
  readonly x: number
  readonly y: number
}

/** px per ms below which nothing moves on */
const leastSpeed = 0.01
/**
 * px scrolled in the first 10 ms for each px per ms. That is three times as fast as the finger was, on purpose: sheets are
 * long, and the speed is gone after some 200 ms.
 */
const reach = 30
/** What is left of the speed after 10 ms. */
const decay = 0.8

/** The cells stay under the finger. */
export class TouchScrollCalculator {
  readonly #view: SheetView
  #start = { x: 0, y: 0 }

  constructor(view: SheetView) {
    this.#view = view
  }

  start(touch: TouchPoint): void {
    const { scroller } = this.#view
    const { x, y } = this.#view.getViewPoint(touch)
    // All steps count from here, so that roundings don't add up.
    this.#start = { x: x + scroller.getScrollLeft(), y: y + scroller.getScrollTop() }
  }

  calc(touch: TouchPoint): ScrollPlace {
    const { x, y } = this.#view.getViewPoint(touch)
    return { left: this.#start.x - x, top: this.#start.y - y }
  }
}

export function decaySpeed({ x, y }: TouchSpeed, ms: number): TouchSpeed | null {
  const rest = decay ** (ms / 10)
  const isMoving = Math.max(Math.abs(x), Math.abs(y)) * rest >= leastSpeed
  return isMoving ? { x: x * rest, y: y * rest } : null
}

/** How far a sheet that was let go at this speed scrolls in the time. */
export function inertiaDistance({ x, y }: TouchSpeed, ms: number): { dx: number; dy: number } {
  const distance = (-reach * (1 - decay ** (ms / 10))) / (1 - decay)
  return { dx: x * distance, dy: y * distance }
}
