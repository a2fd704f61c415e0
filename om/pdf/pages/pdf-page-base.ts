import type { Size } from '#common/size.ts'
import { getMaxCanvasArea, getPixelRatio, hasPhoneScreen } from '#om/framework/canvas.ts'
import type { PdfHighlight } from '../highlights/pdf-highlight.ts'
import type { PdfServices } from './pdf-services.ts'
import type { PagePart } from './sharp-part.ts'

/** At zoom 1 in page units, otherwise in px. */
export type PageSize = Size

/** pixels of a page that isn't drawn as fine as the screen: what is in view of it gets a canvas of its own at rest */
const groundArea = 2 ** 23
/** On a phone, those of the pages around would take more memory than a weak one has. */
const phoneGroundArea = 2 ** 21

/** One page in the column of pages: an element of the page's size, drawn or not. */
export abstract class PdfPageBase {
  protected readonly _page = this.createPage()
  protected _size: PageSize
  protected _zoom = 1
  /** canvas pixels per page unit */
  protected _renderScale = 1

  constructor(protected readonly _rawSize: PageSize) {
    this._size = _rawSize
  }

  /** Called before a subclass has its own fields. */
  createPage(): HTMLElement {
    const page = document.createElement('div')
    page.className = 'orli-om-pdf-page'
    return page
  }

  getPage(): HTMLElement {
    return this._page
  }

  getRawSize(): PageSize {
    return this._rawSize
  }

  getSize(): PageSize {
    return this._size
  }

  /** Page units from the top of the page to a place in the file's own coordinates, which only a loaded page knows. */
  offsetOf(_x: number, _y: number): number {
    return 0
  }

  getRenderScale(): number {
    return this._renderScale
  }

  /** A page drawn at another scale has to be drawn again. */
  updateRenderScale(zoom: number): void {
    const scale = renderScaleFor(this._rawSize, zoom)
    if (scale === this._renderScale) return
    this._renderScale = scale
    this.cancelRender()
  }

  /** Gives the page its size at this zoom. Where it lies follows from the pages above. */
  updateLocation(zoom: number): void {
    this._zoom = zoom
    this.updateRenderScale(zoom)
    const { width, height } = this._rawSize
    this._size = { width: Math.round(width * zoom), height: Math.round(height * zoom) }
    const { style } = this._page
    style.width = `${this._size.width}px`
    style.height = `${this._size.height}px`
  }

  addHighlights(_highlights: readonly PdfHighlight[]): void {}

  removeAllHighlights(): void {}

  /** Gives the page's element once it is drawn, null when it can't be drawn or the scale changed. */
  abstract render(): Promise<HTMLElement | null>
  abstract cancelRender(): void

  /** Draws a part more finely, if the page as a whole is too large to be as fine as the screen. */
  abstract sharpen(part: PagePart): Promise<void>
  abstract stopSharpening(): void

  /** Lays text and links over the canvas. */
  abstract renderLayers(services: PdfServices): Promise<void>
  /** Lets go of what lies over the canvas. */
  abstract releaseLayers(): void

  /** pixels of the canvas, 0 without one */
  abstract getCanvasArea(): number

  /** Lets go of everything drawn. */
  abstract release(): void

  /** Gives the address of a picture of the page. */
  abstract renderImage(): Promise<string | null>
  abstract destroy(): void
}

/** As fine as the screen, unless the canvas would get too large. */
function renderScaleFor({ width, height }: PageSize, zoom: number): number {
  const scale = zoom * getPixelRatio()
  const maxArea = getMaxCanvasArea()
  if (scale * scale * width * height <= maxArea) return scale
  const area = hasPhoneScreen() ? phoneGroundArea : Math.min(groundArea, maxArea)
  const ground = Math.sqrt(area / width / height)
  // Rounded down, the scale of a page as large as a town would be 0.
  return Math.floor(ground * 100) / 100 || ground
}
