import { PageComponent, type PageComponentConfig } from '#om/framework/components/page-component.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import type { PageRange } from './drawing-queue.ts'
import type { PdfInstance } from './pdf-instance.ts'
import type { PageSize, PdfPageBase } from './pdf-page-base.ts'
import type { PagePart } from './sharp-part.ts'

const { pageInterval } = PageComponent
export const unknownSize: PageSize = { width: 0, height: 0 }

/** Knows where the pages of a PDF document stand in their column. `PdfPageColumn` adds them. */
export abstract class PlacedPdfPages<
  Config extends PageComponentConfig = PageComponentConfig,
> extends PageComponent<Config> {
  pdfInstance: PdfInstance | null = null
  protected _pages: PdfPageBase[] = []
  /** The largest width and the largest height among the pages so far. */
  protected _pageSize = unknownSize
  /** For each page, the px that it and all pages before it are high, without the gaps. */
  protected _totalHeight: number[] = []

  override cleanup(): void {
    for (const page of this._pages) page.destroy()
    this._pages = []
    this._totalHeight = []
    this._pageSize = unknownSize
    this.getPageContainer().replaceChildren()
    this.pdfInstance = null
    super.cleanup()
  }

  override getPageSize(): PageSize {
    return this._pageSize
  }

  override getPageCount(): number {
    return this.pdfInstance?.doc.numPages ?? 0
  }

  protected override getMiddlePage(): number {
    return this.getPageAt(this.getScrollable().scrollTop + useViewStore().fitCenter.y)
  }

  override getPageAt(y: number): number {
    return this.getPageIndexByOffset(y) + 1
  }

  /**
   * With the heights of the pages above: each is rounded to whole px, so they don't grow exactly as the zoom does, and over
   * hundreds of pages that adds up.
   */
  protected override getRigidAbove(page: number): number {
    return super.getRigidAbove(page) + this.#heightBefore(page - 1)
  }

  /** The first page whose lower edge is below `y`, in px of the scrolled content. */
  getPageIndexByOffset(y: number): number {
    const { topInterval } = useViewStore()
    let low = 0
    let high = this._pages.length
    while (low < high) {
      const middle = (low + high) >> 1
      if (this._totalHeight[middle]! + middle * pageInterval + topInterval <= y) low = middle + 1
      else high = middle
    }
    return Math.min(low, this.getPageCount() - 1)
  }

  getPages(): readonly PdfPageBase[] {
    return this._pages
  }

  getPageRange(margin = useViewStore().height): PageRange {
    const { scrollTop } = this.getScrollable()
    const bottom = scrollTop + useViewStore().height
    return {
      start: Math.max(0, this.getPageIndexByOffset(scrollTop - margin)),
      end: Math.min(this._pages.length - 1, this.getPageIndexByOffset(bottom + margin)),
    }
  }

  getPartInView(index: number): PagePart | null {
    const { width, height, topInterval } = useViewStore()
    const { scrollLeft, scrollTop } = this.getScrollable()
    const size = this._pages[index]?.getSize()
    // Another document has come meanwhile.
    if (!size) return null
    const gaps = index * pageInterval + topInterval
    const beside = (this._pageSize.width * this.getZoomRatio() - size.width) / 2
    const [left, right] = overlap(scrollLeft - this._coords.x - beside, width, size.width)
    const [top, bottom] = overlap(scrollTop - this.#heightBefore(index) - gaps, height, size.height)
    if (left >= right || top >= bottom) return null
    return { left, top, width: right - left, height: bottom - top }
  }

  override updatePagesLocation(): void {
    for (let index = 0; index < this._pages.length; index++) this.updatePageLocation(index)
  }

  /** Of one page; `updatePagesLocation` goes through all. Those above it have to be up to date. */
  updatePageLocation(index: number): void {
    const page = this._pages[index]!
    page.updateLocation(this.getZoomRatio())
    this._totalHeight[index] = this.#heightBefore(index) + page.getSize().height
  }

  #heightBefore(index: number): number {
    return this._totalHeight[index - 1] ?? 0
  }

  /** Scrolls to an element of a page's text layer, or to the top of the page. */
  scrollToPage(index: number, element?: HTMLElement): void {
    const page = this._pages[index]?.getPage()
    // Measured as shown: the text of a turned page is turned as a whole.
    const offset =
      page && element ? element.getBoundingClientRect().top - page.getBoundingClientRect().top : 0
    this.scrollToPageWithOffset(index, offset / this.getZoomRatio())
  }

  /** The offset counts page units from the top of the page. */
  scrollToPageWithOffset(index: number, offset = 0): void {
    if (!this._pages[index]) return
    const top = this.#heightBefore(index) + index * pageInterval
    this.getScrollable().scrollTo(null, top + offset * this.getZoomRatio())
  }
}

/**
 * From where to where the view shows a page, across or down, in whole px of the page. The view is `view` px long and begins
 * `start` px into the page, which is `page` px long.
 */
function overlap(start: number, view: number, page: number): [from: number, to: number] {
  const first = Math.floor(start)
  return [Math.max(0, first), Math.min(page, first + view + 1)]
}
