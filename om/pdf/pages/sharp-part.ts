import type { PDFPageProxy, RenderTask } from 'pdfjs-dist'
import { discardCanvas, getPixelRatio } from '#om/framework/canvas.ts'
import { fillWithWatermark, makeWatermarkTile } from '../watermark/watermark-tile.ts'
import { DrawingWatch } from './drawing-watch.ts'
import type { PdfPageSettings } from './pdf-page-settings.ts'

/** A rectangle on a page, in px from the page's upper left corner. */
export interface PagePart {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/**
 * What is in view of a page that is too large to be drawn whole as fine as the screen. Lies over the page's own
 * canvas, and follows it through a zoom until the next part is drawn.
 */
export class SharpPart {
  #canvas: HTMLCanvasElement | null = null
  #canvasZoom = 1
  /** of the part that is being drawn */
  #task: RenderTask | null = null
  /** the part that is shown or being drawn, or couldn't be drawn */
  #part: PagePart | null = null
  #zoom = 1

  constructor(
    private readonly pdfPage: PDFPageProxy,
    private readonly settings: PdfPageSettings,
  ) {}

  /** `ground` is the page's own canvas. */
  async draw(ground: HTMLCanvasElement, part: PagePart, zoom: number): Promise<void> {
    if (zoom === this.#zoom && isSame(part, this.#part)) return
    this.cancel()
    this.#part = part
    this.#zoom = zoom

    const { canvases, isFileLoaded } = this.settings
    const ratio = getPixelRatio()
    const [left, top] = [Math.round(part.left * ratio), Math.round(part.top * ratio)]
    const [width, height] = [Math.ceil(part.width * ratio), Math.ceil(part.height * ratio)]
    const canvas = canvases.create(this.pdfPage.pageNumber, width, height)
    const corner = { offsetX: -left, offsetY: -top }
    const viewport = this.pdfPage.getViewport({ scale: zoom * ratio, ...corner })
    const watch = new DrawingWatch(isFileLoaded)
    const task = this.pdfPage.render({ canvas, viewport, operationsFilter: watch.allowOperation })
    this.#task = task
    watch.start(task)
    let isDrawn = true
    try {
      await task.promise
      const wholePage = this.pdfPage.getViewport({ scale: zoom * ratio })
      const enlargement = wholePage.width / ground.width
      await this.#paintWatermark(canvas, ground, [enlargement, 0, 0, enlargement, -left, -top])
    } catch {
      isDrawn = false
    }
    watch.end()
    // Another part is wanted by now, or none.
    if (task !== this.#task) return canvases.release(canvas)
    this.#task = null
    // The page's own canvas shows the same, if less finely.
    if (!isDrawn) return discardCanvas(canvas)

    this.#release()
    this.#canvas = canvas
    this.#canvasZoom = zoom
    placeOnPage(canvas, left / ratio, top / ratio, ratio)
    ground.after(canvas)
  }

  follow(zoom: number): void {
    if (this.#canvas) this.#canvas.style.transform = `scale(${zoom / this.#canvasZoom})`
  }

  /** Ends a drawing that is under way. What is shown stays. */
  cancel(): void {
    if (!this.#task) return
    this.#task.cancel()
    this.#task = null
    this.#part = null
  }

  clear(): void {
    this.cancel()
    this.#part = null
    this.#release()
  }

  #release(): void {
    if (this.#canvas) this.settings.canvases.release(this.#canvas)
    this.#canvas = null
  }

  /** As on the page's own canvas, and moved and enlarged like it. */
  async #paintWatermark(
    canvas: HTMLCanvasElement,
    ground: HTMLCanvasElement,
    matrix: readonly number[],
  ): Promise<void> {
    const { watermark } = this.settings
    const tile = watermark && (await makeWatermarkTile(watermark, ground.width, ground.height))
    if (tile) fillWithWatermark(canvas, tile, new DOMMatrix([...matrix]))
  }
}

/** In px. Where the page is zoomed, the canvas grows from the page's corner as well. */
function placeOnPage(canvas: HTMLCanvasElement, left: number, top: number, ratio: number): void {
  Object.assign(canvas.style, {
    inset: `${top}px auto auto ${left}px`,
    width: `${canvas.width / ratio}px`,
    height: `${canvas.height / ratio}px`,
    transformOrigin: `${-left}px ${-top}px`,
  })
}

function isSame(a: PagePart, b: PagePart | null): boolean {
  return a.left === b?.left && a.top === b.top && a.width === b.width && a.height === b.height
}
