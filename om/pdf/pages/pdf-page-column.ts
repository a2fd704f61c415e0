import type { PDFPageProxy } from 'pdfjs-dist'
import { sleep } from '#common/waiting/sleep.ts'
import { PageComponent, type PageComponentConfig } from '#om/framework/components/page-component.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { BlankPdfPage } from './blank-pdf-page.ts'
import type { PageRange } from './drawing-queue.ts'
import type { PdfInstance } from './pdf-instance.ts'
import type { PageSize, PdfPageBase } from './pdf-page-base.ts'
import type { PagePart } from './sharp-part.ts'

/** ms that pages are added for before the browser gets its turn */
const sliceTime = 8
/** pages that the library is asked for ahead of the one that is added; all of them come with the first */
const pagesAhead = 24
/** ms that the other pages wait for the first one, which may be long in drawing */
const firstPageTime = 500

const { pageInterval } = PageComponent
const unknownSize: PageSize = { width: 0, height: 0 }

/** The pages of a PDF document in a column: adds them one by one, and knows where they are. */
export abstract class PdfPageColumn<
  Config extends PageComponentConfig = PageComponentConfig,
> extends PageComponent<Config> {
  pdfInstance: PdfInstance | null = null
  protected _pages: PdfPageBase[] = []
  /** The largest width and the largest height among the pages so far. */
  protected _pageSize = unknownSize
  /** Loaded for its size, before it is added. */
  #firstPage: PDFPageProxy | null = null
  #pagesAsked = 0
  /** For each page, the px that it and all pages before it are high, without the gaps. */
  protected _totalHeight: number[] = []

  protected abstract createPage(page: PDFPageProxy): PdfPageBase

  /** To be called when other pages are there, or in view. With `waitsForRest` they are drawn once the view is at rest. */
  abstract triggerRender(waitsForRest: boolean): void

  override cleanup(): void {
    for (const page of this._pages) page.destroy()
    this._pages = []
    this._totalHeight = []
    this._pageSize = unknownSize
    this.#firstPage = null
    this.#pagesAsked = 0
    this.getPageContainer().replaceChildren()
    this.pdfInstance = null
    this.endWaiting()
    super.cleanup()
  }

  /** Takes the sign of loading away, which stays until the first page shows. */
  protected endWaiting(): void {
    useViewStore().isBlank = false
  }

  // Adding pages

  /** Finds the size of the first page that can be loaded. */
  override async ensureSize(): Promise<void> {
    if (!this.pdfInstance) throw new Error('Call initData before ensureSize.')
    const { doc } = this.pdfInstance
    for (let number = 1; number <= doc.numPages && this._pageSize === unknownSize; number++) {
      const page = await doc.getPage(number).catch(() => null)
      if (doc !== this.pdfInstance?.doc) return
      if (!page) continue
      const { width, height } = page.getViewport({ scale: 1 })
      this._pageSize = { width, height }
      if (number === 1) this.#firstPage = page
    }
  }

  protected override async _renderPages(): Promise<void> {
    useViewStore().isBlank = true
    await super._renderPages()
    if (this._pages.length > 0) return
    this.endWaiting()
    if (this.getPageCount() > 0) {
      throw new Error('None of the pages could be loaded.')
    }
  }

  /** Adds as many pages as there is time for: a timer between any two would take longer than they. */
  override async renderBlock(): Promise<boolean> {
    const isFirst = this._pages.length === 0
    const end = performance.now() + sliceTime
    let complete = false
    while (!complete && performance.now() < end) complete = await this.renderPage()
    if (!isFirst) return complete

    // A wider page among the next ones changes the zoom, which is better done before people see it.
    while (!complete && this._pages.length < pagesAhead) complete = await this.renderPage()
    // Hundreds of pages more would only keep the first one from being drawn.
    if (!complete) await Promise.race([this._pages[0]?.render(), sleep(firstPageTime)])
    return complete
  }

  override async renderPage(): Promise<boolean> {
    const instance = this.pdfInstance
    const index = this._pages.length
    if (!instance || index >= instance.doc.numPages) return true
    // Added without any wait, so that its drawing begins before the viewer updates its own parts.
    const page = this.#firstPage
      ? this.createPage(this.#firstPage)
      : await this.#loadPage(instance, index + 1)
    this.#firstPage = null
    if (!page) return true
    this.processPage(page, index)
    return false
  }

  /** Gives null when another document has come meanwhile, or no page of this one can be loaded. */
  async #loadPage(instance: PdfInstance, number: number): Promise<PdfPageBase | null> {
    const { doc } = instance
    // The library keeps the answers for when the pages' turn comes.
    const lastAhead = Math.min(number + pagesAhead, doc.numPages)
    while (this.#pagesAsked < lastAhead) {
      this.#pagesAsked += 1
      doc.getPage(this.#pagesAsked).catch(() => {})
    }
    try {
      const page = await doc.getPage(number)
      if (instance !== this.pdfInstance) return null
      return this.createPage(page)
    } catch (error) {
      if (instance !== this.pdfInstance) return null
      console.warn(`Page ${number} can't be loaded.`, error)
      await this.ensureSize()
      const isOpen = instance === this.pdfInstance && this._pageSize !== unknownSize
      if (!isOpen) return null
      this.endWaiting()
      return new BlankPdfPage(this._pageSize)
    }
  }

  processPage(page: PdfPageBase, index: number): void {
    this._pages.push(page)
    const { width, height } = page.getRawSize()
    const isWider = width > this._pageSize.width
    const refits = isWider && this.isZoomRatioFit()
    this._pageSize = {
      width: Math.max(width, this._pageSize.width),
      height: Math.max(height, this._pageSize.height),
    }
    this.updatePageLocation(index)
    if (refits) this.zoomFit()
    // Reads the scroll position, which is too slow to do for every page.
    else if (isWider || index === 0) this.updateLocation()
    this.getPageContainer().append(page.getPage())
    this.triggerRender(false)
  }

  // Where pages are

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
