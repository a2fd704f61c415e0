import { createCanvasOfSize } from '#om/framework/canvas.ts'
import { limitLetterLines } from './drawing-limits.ts'

/**
 * Makes the canvases of pages. One that a page is done with goes to the next page of its size: the first stroke on
 * a new one, for which the browser gets the memory, takes a phone longer than a frame.
 */
export class PageCanvases {
  #spare: HTMLCanvasElement | null = null

  /** Empty, and not in the page. */
  create(width: number, height: number): HTMLCanvasElement {
    const spare = this.#spare
    if (spare?.width === width && spare.height === height) {
      this.#spare = null
      // Also empties it, and sets its context back.
      spare.width = width
      return spare
    }
    const canvas = createCanvasOfSize(width, height)
    canvas.className = 'orli-om-pdf-page-canvas'
    // A screen reader reads the text that lies over it.
    canvas.ariaHidden = 'true'
    limitLetterLines(canvas)
    return canvas
  }

  /** Nobody may draw on it or read it any more. */
  release(canvas: HTMLCanvasElement): void {
    canvas.remove()
    this.clear()
    this.#spare = canvas
  }

  clear(): void {
    discardCanvas(this.#spare)
    this.#spare = null
  }
}

/** Emptied first: some browsers keep the memory of a removed canvas for a while. */
export function discardCanvas(canvas: HTMLCanvasElement | null): void {
  if (!canvas) return
  canvas.width = 0
  canvas.height = 0
  canvas.remove()
}
