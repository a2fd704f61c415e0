import type { PDFDocumentProxy } from 'pdfjs-dist'
import { type EventBus, type PDFViewer, RenderingStates } from 'pdfjs-dist/web/pdf_viewer.mjs'

type PageView = ReturnType<PDFViewer['getPageView']>

/** Pages whose pictures the library keeps in any case */
const keptPages = 10

/**
 * Has the pages within one container height of the visible area drawn. The library draws the visible
 * ones by itself and then, at our word, those around them, one after the other.
 */
export class PageDrawing {
  /** Pages that can't be loaded, by id. */
  readonly #missing = new Set<number>()
  #framePending = false

  constructor(
    private readonly container: HTMLElement,
    private readonly viewer: PDFViewer,
    private readonly pdf: PDFDocumentProxy,
    eventBus: EventBus,
  ) {
    container.addEventListener('scroll', () => this.#drawNextFrame(), { passive: true })
    eventBus.on('pagerendered', () => this.#drawNextFrame())
  }

  /** Draws the first page that isn't drawn yet; its end brings on the next. */
  drawNearbyPages(): void {
    const isWaiting = ({ id, renderingState }: PageView) =>
      renderingState !== RenderingStates.FINISHED && !this.#missing.has(id)
    const next = this.#nearbyPages().find(isWaiting)
    if (next) void this.#draw(next)
  }

  #drawNextFrame(): void {
    if (this.#framePending) return
    this.#framePending = true
    requestAnimationFrame(() => {
      this.#framePending = false
      this.drawNearbyPages()
    })
  }

  /**
   * The pages in view, those below and those above, the nearest first. The library keeps the pictures
   * of ten pages, or of twice those in view, and lets go first of what was in view longest ago or never:
   * with more of them around the view, each drawn page would cost another its picture.
   */
  #nearbyPages(): PageView[] {
    const height = this.container.clientHeight
    // Without the outermost pixels, which the library may round away: it must not count fewer.
    const inView = this.#pagesBetween(1, height - 1)
    const isHidden = (view: PageView) => !inView.includes(view)
    const below = this.#pagesBetween(height, 2 * height).filter(isHidden)
    const above = this.#pagesBetween(-height, 0).filter(isHidden).reverse()
    const kept = Math.max(keptPages, 2 * inView.length)
    const oneSide = Math.floor((kept - inView.length) / 2)
    return [...inView, ...below.slice(0, oneSide), ...above.slice(0, oneSide)]
  }

  /**
   * `top` and `bottom` are px in the window, which the container fills. Pages lie in order, so a binary search finds the
   * first whose lower edge is below `top`.
   */
  #pagesBetween(top: number, bottom: number): PageView[] {
    let low = 0
    let high = this.viewer.pagesCount
    while (low < high) {
      const middle = (low + high) >> 1
      if (this.viewer.getPageView(middle).div.getBoundingClientRect().bottom > top) high = middle
      else low = middle + 1
    }
    const pages: PageView[] = []
    for (let index = low; index < this.viewer.pagesCount; index++) {
      const view = this.viewer.getPageView(index)
      if (view.div.getBoundingClientRect().top >= bottom) break
      pages.push(view)
    }
    return pages
  }

  async #draw(view: PageView): Promise<void> {
    try {
      if (!view.pdfPage) {
        const page = await this.pdf.getPage(view.id)
        if (!view.pdfPage) view.setPdfPage(page)
      }
      this.viewer.renderingQueue?.renderView(view)
    } catch (error) {
      console.warn(`Page ${view.id} could not be loaded.`, error)
      this.#missing.add(view.id)
      this.drawNearbyPages()
    }
  }
}
