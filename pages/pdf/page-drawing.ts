import type { PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { type PDFViewer, RenderingStates } from 'pdfjs-dist/legacy/web/pdf_viewer.mjs'

type PageView = ReturnType<PDFViewer['getPageView']>

/**
 * Draws the pages within one container height of the visible area. The library draws the visible
 * ones itself; a page is only started here while nobody has, so none is drawn twice.
 */
export class PageDrawing {
  readonly #starting = new Set<number>()
  #framePending = false

  constructor(
    private readonly container: HTMLElement,
    private readonly viewer: PDFViewer,
    private readonly pdf: PDFDocumentProxy,
  ) {
    container.addEventListener('scroll', () => this.#drawNextFrame(), { passive: true })
  }

  drawNearbyPages(): void {
    const height = this.container.clientHeight
    for (let index = this.#firstPageBelow(-height); index < this.viewer.pagesCount; index++) {
      const view = this.viewer.getPageView(index)
      if (view.div.getBoundingClientRect().top >= 2 * height) return
      void this.#draw(view)
    }
  }

  #drawNextFrame(): void {
    if (this.#framePending) return
    this.#framePending = true
    requestAnimationFrame(() => {
      this.#framePending = false
      this.drawNearbyPages()
    })
  }

  /** Pages lie in order, so a binary search finds the first whose lower edge is below `y`. */
  #firstPageBelow(y: number): number {
    let low = 0
    let high = this.viewer.pagesCount
    while (low < high) {
      const middle = (low + high) >> 1
      if (this.viewer.getPageView(middle).div.getBoundingClientRect().bottom > y) high = middle
      else low = middle + 1
    }
    return low
  }

  async #draw(view: PageView): Promise<void> {
    const untouched = () => view.renderingState === RenderingStates.INITIAL
    if (this.#starting.has(view.id) || !untouched()) return
    this.#starting.add(view.id)
    try {
      if (!view.pdfPage) {
        const page = await this.pdf.getPage(view.id)
        if (!view.pdfPage) view.setPdfPage(page)
      }
      if (untouched()) await view.draw()
    } catch (error) {
      console.warn(`Page ${view.id} could not be drawn; the next scroll tries it again.`, error)
    } finally {
      this.#starting.delete(view.id)
    }
  }
}
