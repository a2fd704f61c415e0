import type { SheetView } from '../view/sheet-view.ts'
import type { TouchPoint } from './touch-point.ts'

export type TouchPair = readonly [TouchPoint, TouchPoint]

export interface ZoomPlace {
  readonly zoomLevel: number
  readonly left: number
  readonly top: number
}

/** Where a pinch ends, unless the sheet was zoomed further before. */
const minZoom = 0.25
const maxZoom = 2

/** What was between the fingers stays there, while they spread, close and wander. */
export class PinchZoomCalculator {
  readonly #view: SheetView
  readonly #limitLevel: (level: number) => number
  /** px */
  #distance = 1
  #zoomLevel = 1
  /** The place between the fingers, in the unscrolled grid at zoom 1. */
  #content = { x: 0, y: 0 }

  /** `limitLevel` gives the nearest level that the grid can have. */
  constructor(view: SheetView, limitLevel: (level: number) => number) {
    this.#view = view
    this.#limitLevel = limitLevel
  }

  start(touches: TouchPair): void {
    const { scroller, viewport } = this.#view
    const { x, y } = this.#view.getViewPoint(touchMidpoint(touches))
    this.#zoomLevel = viewport.getZoomLevel()
    // Two fingers on one point have no distance to compare with.
    this.#distance = Math.max(touchDistance(touches), 1)
    this.#content = {
      x: (x + scroller.getScrollLeft()) / this.#zoomLevel,
      y: (y + scroller.getScrollTop()) / this.#zoomLevel,
    }
  }

  calc(touches: TouchPair): ZoomPlace {
    const first = this.#zoomLevel
    const wanted = (touchDistance(touches) / this.#distance) * first
    const allowed = Math.min(Math.max(wanted, Math.min(minZoom, first)), Math.max(maxZoom, first))
    const zoomLevel = this.#limitLevel(allowed)
    const { x, y } = this.#view.getViewPoint(touchMidpoint(touches))
    return {
      zoomLevel,
      left: this.#content.x * zoomLevel - x,
      top: this.#content.y * zoomLevel - y,
    }
  }
}

function touchDistance([a, b]: TouchPair): number {
  return Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY)
}

function touchMidpoint([a, b]: TouchPair): { clientX: number; clientY: number } {
  return { clientX: (a.clientX + b.clientX) / 2, clientY: (a.clientY + b.clientY) / 2 }
}
