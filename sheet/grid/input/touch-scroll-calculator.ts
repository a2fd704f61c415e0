import type { ScrollPlace } from '../geometry.ts'
import type { SheetView } from '../view/sheet-view.ts'
import type { TouchPoint } from './touch-point.ts'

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
