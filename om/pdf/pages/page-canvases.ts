import { MissingParts } from '#common/painting/missing-parts.ts'
import { createCanvasOfSize, discardCanvas } from '#om/framework/canvas.ts'
import { limitLetterLines } from './drawing-limits.ts'
import { limitPaths } from './path-limits.ts'

/** Enough for a page and for the part of one that is drawn more finely. */
const maxSpares = 2
/** pixels; larger ones would hold too much memory for a page that may never come */
const largestSpare = 2 ** 24

/**
 * Makes the canvases of pages. Those that pages are done with go to the next ones of their size: getting the memory
 * for a new one, to draw on and once more to show it, takes a phone longer than a frame.
 */
export class PageCanvases {
  /** the latest last */
  #spares: HTMLCanvasElement[] = []
  #isClosed = false
  readonly #missing = new MissingParts()
  /** the number of the page that each shows */
  readonly #pages = new WeakMap<HTMLCanvasElement, number>()

  /** For a page, by its number. Empty, and not in the page. */
  create(page: number, width: number, height: number): HTMLCanvasElement {
    const canvas = this.#findSpare(width, height) ?? this.#make(width, height)
    this.#pages.set(canvas, page)
    return canvas
  }

  #findSpare(width: number, height: number): HTMLCanvasElement | undefined {
    const spare = this.#spares.find(canvas => canvas.width === width && canvas.height === height)
    if (!spare) return undefined
    this.#spares = this.#spares.filter(canvas => canvas !== spare)
    // Also empties it, and sets its context back.
    spare.width = width
    spare.removeAttribute('style')
    return spare
  }

  #make(width: number, height: number): HTMLCanvasElement {
    const canvas = createCanvasOfSize(width, height)
    canvas.className = 'orli-om-pdf-page-canvas'
    // A screen reader reads the text that lies over it.
    canvas.ariaHidden = 'true'
    const context = canvas.getContext('2d', { alpha: false, willReadFrequently: true })
    // Without memory for it there is none, which the drawing will say.
    if (context) {
      limitLetterLines(context)
      limitPaths(context, what => this.#missing.add(`Page ${this.#pages.get(canvas)}`, what))
    }
    return canvas
  }

  /** Nobody may draw on it or read it any more. */
  release(canvas: HTMLCanvasElement): void {
    canvas.remove()
    const isSpare = !this.#isClosed && canvas.width * canvas.height <= largestSpare
    if (isSpare) this.#spares.push(canvas)
    else discardCanvas(canvas)
    const oldest = this.#spares.length > maxSpares ? this.#spares.shift() : undefined
    if (oldest) discardCanvas(oldest)
  }

  /** No page will come any more. Drawings that end later keep nothing either. */
  close(): void {
    this.#isClosed = true
    this.#spares.forEach(discardCanvas)
    this.#spares = []
  }
}
