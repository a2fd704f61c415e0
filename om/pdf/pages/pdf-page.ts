import type { PDFPageProxy, RenderTask } from 'pdfjs-dist'
import { EndlessDrawingError } from '#common/pdf-library/drawing-pace.ts'
import { discardCanvas, getPixelRatio } from '#om/framework/canvas.ts'
import { createHighlightMark } from '../highlights/highlight-mark.ts'
import type { PdfHighlight } from '../highlights/pdf-highlight.ts'
import { fillWithWatermark, makeWatermarkTile } from '../watermark/watermark-tile.ts'
import { DrawingWatch } from './drawing-watch.ts'
import type { PageLayers } from './page-layers.ts'
import { PdfPageBase } from './pdf-page-base.ts'
import type { PdfPageSettings } from './pdf-page-settings.ts'
import type { PdfServices } from './pdf-services.ts'
import { type PagePart, SharpPart } from './sharp-part.ts'

/**
 * ms after which a page is shown unfinished, if its drawing has begun: a canvas is black before. Every frame that
 * shows one slows a phone down.
 */
const showUnfinishedTime = 500

/** A page that the library has loaded: its canvas, and what lies over it. */
export class PdfPage extends PdfPageBase {
  private _canvas: HTMLCanvasElement | null = null
  readonly #sharpPart: SharpPart
  private _renderPromise: Promise<HTMLElement | null> | null = null
  private _renderTask: RenderTask | null = null
  /** Its drawing never ends: what there was after some seconds stays. */
  #isEndless = false
  /** Lies over the canvas and counts in page units, whatever the zoom. */
  #overlay: HTMLElement | null = null
  #layers: PageLayers | null = null
  private _highlightLayer: HTMLElement | null = null
  private _imagePromise: Promise<string | null> | null = null
  #watermarkPainting: Promise<void> | null = null

  constructor(
    private readonly _pdfPage: PDFPageProxy,
    private readonly settings: PdfPageSettings,
  ) {
    const { width, height } = _pdfPage.getViewport({ scale: 1 })
    super({ width, height })
    this.#sharpPart = new SharpPart(_pdfPage, settings)
  }

  override updateLocation(zoom: number): void {
    super.updateLocation(zoom)
    this.#sharpPart.follow(zoom)
    if (this.#overlay) this.#overlay.style.transform = `scale(${zoom})`
  }

  /** The file counts from below, and from the sheet's corner also where the page is cut or turned. */
  override offsetOf(x: number, y: number): number {
    return this._pdfPage.getViewport({ scale: 1 }).convertToViewportPoint(x, y)[1]!
  }

  #getOverlay(): HTMLElement {
    if (!this.#overlay) {
      this.#overlay = document.createElement('div')
      this.#overlay.className = 'orli-om-pdf-page-overlay'
      this.#overlay.style.transform = `scale(${this._zoom})`
      this._page.append(this.#overlay)
    }
    return this.#overlay
  }

  // The canvas

  render(): Promise<HTMLElement | null> {
    this._renderPromise ??= this.#draw()
    return this._renderPromise
  }

  cancelRender(): void {
    this._renderTask?.cancel()
    this._renderTask = null
    this._renderPromise = null
  }

  /**
   * Stays out of the page until it is shown: in there, every font that the library sets would have the
   * browser work out the styles of all pages.
   */
  createCanvas(): HTMLCanvasElement {
    const { pageNumber } = this._pdfPage
    const { width, height } = this._pdfPage.getViewport({ scale: this._renderScale })
    return this.settings.canvases.create(pageNumber, Math.floor(width), Math.floor(height))
  }

  getCanvasArea(): number {
    return this._canvas ? this._canvas.width * this._canvas.height : 0
  }

  release(): void {
    this.cancelRender()
    this.#releaseCanvas()
    this.releaseLayers()
  }

  async sharpen(part: PagePart): Promise<void> {
    const isSharp = this._renderScale === this._zoom * getPixelRatio()
    if (isSharp || this.#isEndless || !this._canvas) this.#sharpPart.clear()
    else await this.#sharpPart.draw(this._canvas, part, this._zoom)
  }

  stopSharpening(): void {
    this.#sharpPart.cancel()
  }

  #releaseCanvas(): void {
    this.#sharpPart.clear()
    const canvas = this._canvas
    this._canvas = null
    if (canvas) this.settings.canvases.release(canvas)
  }

  destroy(): void {
    this.release()
    this.#dropLayers()
    void this._imagePromise?.then(url => {
      if (url) URL.revokeObjectURL(url)
    })
    this.removeAllHighlights()
  }

  async #draw(): Promise<HTMLElement | null> {
    if (this.#isEndless && this._canvas) return this._page
    const viewport = this._pdfPage.getViewport({ scale: this._renderScale })
    const canvas = this.createCanvas()
    const watch = new DrawingWatch(this.settings.isFileLoaded)
    const task = this._pdfPage.render({ canvas, viewport, operationsFilter: watch.allowOperation })
    watch.start(task)
    this._renderTask = task
    const stopShowing = this.#showUnfinished(canvas, watch)
    const failure = await task.promise.then(
      () => null,
      (error: unknown) => ({ error }),
    )
    watch.end()
    stopShowing()
    // Cancelled: the page is left, or drawn at another scale.
    if (task !== this._renderTask) {
      this.settings.canvases.release(canvas)
      return null
    }
    if (failure && !this.#keepUnfinished(failure.error, watch)) {
      discardCanvas(canvas)
      // Forgotten, so that the page is tried again when the user comes back to it.
      this.cancelRender()
      this.settings.onShow()
      return null
    }
    this.#show(canvas)
    // Cancelling a finished task would disturb its canvas.
    this._renderTask = null
    this.#releaseCanvas()
    this._canvas = canvas
    this.#watermarkPainting = this.#paintWatermark(canvas)
    return this._page
  }

  /** Whether what has been drawn stays: that is all there will ever be of a page whose drawing never ends. */
  #keepUnfinished(error: unknown, watch: DrawingWatch): boolean {
    console.warn(`Page ${this._pdfPage.pageNumber} could not be drawn.`, error)
    const isUnfinished = watch.isTimeUp || error instanceof EndlessDrawingError
    // Before its first operation there is nothing but black to show.
    this.#isEndless = isUnfinished && watch.hasBegun
    return this.#isEndless
  }

  /** Beneath the canvas shown so far. */
  #show(canvas: HTMLCanvasElement): void {
    this._page.prepend(canvas)
    this.settings.onShow()
  }

  /** Shows a canvas whose drawing takes long. Gives what ends the waiting for that. */
  #showUnfinished(canvas: HTMLCanvasElement, watch: DrawingWatch): () => void {
    const waiting = setInterval(() => {
      if (!watch.hasBegun) return
      clearInterval(waiting)
      this.#show(canvas)
    }, showUnfinishedTime)
    return () => clearInterval(waiting)
  }

  async #paintWatermark(canvas: HTMLCanvasElement): Promise<void> {
    const { watermark } = this.settings
    const tile = watermark && (await makeWatermarkTile(watermark, canvas.width, canvas.height))
    // Another page may have got the canvas meanwhile.
    if (tile && canvas === this._canvas) fillWithWatermark(canvas, tile)
  }

  // The layers over it

  renderLayers(services: PdfServices): Promise<void> {
    const { copyable } = this.settings
    this.#layers ??= services.createLayers(this._pdfPage, this.#getOverlay(), copyable)
    return this.#layers.complete
  }

  /** Text that the user has selected stays. */
  releaseLayers(): void {
    this.#sharpPart.clear()
    // The library keeps the page's pictures unpacked, and reads them again when it is drawn anew.
    this._pdfPage.cleanup()
    if (!this.#layers?.hasSelection()) this.#dropLayers()
  }

  #dropLayers(): void {
    this.#layers?.destroy()
    this.#layers = null
  }

  // Highlights of the host

  override addHighlights(highlights: readonly PdfHighlight[]): void {
    this._highlightLayer ??= this.#createHighlightLayer()
    for (const highlight of highlights) this._highlightLayer.append(createHighlightMark(highlight))
  }

  override removeAllHighlights(): void {
    this._highlightLayer?.replaceChildren()
  }

  #createHighlightLayer(): HTMLElement {
    const layer = document.createElement('div')
    layer.className = 'orli-om-pdf-page-highlight-layer'
    this.#getOverlay().append(layer)
    return layer
  }

  // A picture for printing

  renderImage(): Promise<string | null> {
    this._imagePromise ??= this.#createImage().then(url => {
      // Forgotten, so that the next print has another try.
      if (url === null) this._imagePromise = null
      return url
    })
    return this._imagePromise
  }

  async #createImage(): Promise<string | null> {
    let scale: number
    let canvas: HTMLCanvasElement | null
    do {
      scale = this._renderScale
      await this.render()
      canvas = this._canvas
      await this.#watermarkPainting
      // A zoom meanwhile has cancelled the drawing: without another try the page would be missing.
    } while (scale !== this._renderScale)
    if (!canvas || canvas !== this._canvas) return null
    const image = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/png', 1))
    return image && URL.createObjectURL(image)
  }
}
