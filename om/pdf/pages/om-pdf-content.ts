import { debounce } from 'es-toolkit'
import type { PDFDocumentProxy, PDFPageProxy } from 'pdfjs-dist'
import { loadLatePart } from '#common/waiting/load-patiently.ts'
import { sleep } from '#common/waiting/sleep.ts'
import { PageComponent, type PageComponentConfig } from '#om/framework/components/page-component.ts'
import type { HighlightOptions } from '#om/framework/components/use-highlight-redraw.ts'
import type { ZoomOptions } from '#om/framework/components/zoomable-component.ts'
import type { ZoomableStore } from '#om/framework/stores/zoomable-store.ts'
import type { HighlightRecord } from '#om/shell/stores/highlight.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import type { Watermark } from '#om/shell/types/item-config.ts'
import { isPdfHighlight, type PdfHighlight } from '../highlights/pdf-highlight.ts'
import type { SelectedMatch } from '../search/pdf-text-highlighter.ts'
import { pdfStores } from '../stores.ts'
import { PageCopying } from '../text/page-copying.ts'
import { BlankPdfPage } from './blank-pdf-page.ts'
import { DrawingQueue, type PageColumn, type PageRange } from './drawing-queue.ts'
import { PdfLinkServiceAdapter } from './link-service-adapter.ts'
import { PageCanvases } from './page-canvases.ts'
import type { PdfInstance } from './pdf-instance.ts'
import { PdfPage } from './pdf-page.ts'
import type { PageSize, PdfPageBase } from './pdf-page-base.ts'
import type { PdfServices, SearchListener } from './pdf-services.ts'
import { markFromNearestText, stopSelectionBesidePages } from './selection-drag.ts'
import type { PagePart } from './sharp-part.ts'
import './om-pdf-content.css'

declare module '#om/framework/components/view-component.ts' {
  interface ViewComponentEvents {
    searchMatches: [current: number, total: number]
  }
}

export interface PdfContentConfig extends PageComponentConfig {
  readonly watermark?: Watermark | null
}

export interface PdfData {
  readonly doc: PDFDocumentProxy
  /** whether text may be copied */
  readonly copyable: boolean
}

/** ms that pages are added for before the browser gets its turn */
const sliceTime = 8
/** pages that the library is asked for ahead of the one that is added; all of them come with the first */
const pagesAhead = 24
/** ms after the last step of a zoom */
const zoomPause = 100
/** ms that the other pages wait for the first one, which may be long in drawing */
const firstPageTime = 500

const { pageInterval } = PageComponent
const unknownSize: PageSize = { width: 0, height: 0 }

/** A PDF document as a column of pages. Every page has its element; a queue draws those near the view. */
export class OMPdfContent extends PageComponent<PdfContentConfig> implements PageColumn {
  pdfInstance: PdfInstance | null = null
  protected _pageContainerEl: HTMLElement | null = null
  protected _pages: PdfPageBase[] = []
  /** The largest width and the largest height among the pages so far. */
  protected _pageSize = unknownSize
  /** Loaded for its size, before it is added. */
  #firstPage: PDFPageProxy | null = null
  #pagesAsked = 0
  /** For each page, the px that it and all pages before it are high, without the gaps. */
  protected _totalHeight: number[] = []

  #canvases = new PageCanvases()
  readonly #drawing = new DrawingQueue(this)
  readonly #endZoom = debounce(() => {
    this.getPageContainer().classList.remove('zooming')
  }, zoomPause)

  protected _imagePromise: Promise<(string | null)[]> | null = null
  protected _lastQuery = ''
  /** A match has been selected that the view hasn't moved to yet. */
  #seeksMatch = false
  protected _watermark = this._config.watermark ?? null
  protected _copyable = true
  #isFileLoaded = false
  protected _pageHighlights: readonly (readonly PdfHighlight[] | undefined)[] | null = null

  override getZoomableStore(): ZoomableStore {
    return pdfStores.useZoomableStore()
  }

  protected override renderComponent(wrapper: HTMLElement): HTMLElement {
    const view = document.createElement('div')
    view.className = 'orli-om-pdf-view'
    view.append(this.getPageContainer())
    wrapper.append(view)
    stopSelectionBesidePages(view, () => this.getScrollable())
    markFromNearestText(view, () => this.getScrollable())
    return view
  }

  override getPageContainer(): HTMLElement {
    if (!this._pageContainerEl) {
      this._pageContainerEl = document.createElement('div')
      this._pageContainerEl.className = 'orli-om-pdf-page-container'
      this.#publishZoom(this.getZoomRatio())
    }
    return this._pageContainerEl
  }

  // One document

  override initData({ doc, copyable }: PdfData): void {
    this._lastQuery = ''
    this._copyable = copyable
    this._watermark = useItemStore().watermark

    const links = new PdfLinkServiceAdapter(this)
    const copying = copyable ? new PageCopying(doc, this) : null
    const instance: PdfInstance = { doc, links, services: null, copying }
    this.pdfInstance = instance
    this.#isFileLoaded = false
    doc.getDownloadInfo().then(
      () => {
        this.#isFileLoaded ||= instance === this.pdfInstance
      },
      () => {
        // The file was closed before all of it had come.
      },
    )
  }

  override cleanup(): void {
    this._imagePromise = null
    this._totalHeight = []
    this.#drawing.clear()
    for (const page of this._pages) page.destroy()
    this.#canvases.close()
    this.#canvases = new PageCanvases()
    this._pageSize = unknownSize
    this.#firstPage = null
    this.#pagesAsked = 0
    this._pages = []
    this._pageHighlights = null
    this.getPageContainer().replaceChildren()
    this.pdfInstance?.copying?.close()
    void this.pdfInstance?.services?.then(services => services?.close())
    this.pdfInstance = null
    super.cleanup()
  }

  /** Gives whether all pages have been added. */
  async ready(): Promise<boolean> {
    if (!this._renderPromise) return false
    return this._renderPromise.then(
      () => true,
      () => false,
    )
  }

  // Adding pages

  /** Finds the size of the first page that can be loaded. */
  override async ensureSize(): Promise<void> {
    if (!this.pdfInstance) throw new Error('Call initData before ensureSize.')
    const { doc } = this.pdfInstance
    for (let number = 1; number <= doc.numPages && this._pageSize === unknownSize; number++) {
      const page = await doc.getPage(number).catch(() => null)
      if (!page || doc !== this.pdfInstance?.doc) continue
      const { width, height } = page.getViewport({ scale: 1 })
      this._pageSize = { width, height }
      if (number === 1) this.#firstPage = page
    }
  }

  protected override async _renderPages(): Promise<void> {
    await super._renderPages()
    if (this.getPageCount() > 0 && this._pages.length === 0) {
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
      ? this.#createPage(this.#firstPage)
      : await this.#loadPage(instance, index + 1)
    this.#firstPage = null
    if (!page) return true
    this.processPage(page, index)
    return false
  }

  #createPage(page: PDFPageProxy): PdfPage {
    return new PdfPage(page, {
      watermark: this._watermark,
      copyable: this._copyable,
      isFileLoaded: () => this.#isFileLoaded,
      canvases: this.#canvases,
    })
  }

  /** Gives null when another document has come meanwhile, or no page of this one can be loaded. */
  async #loadPage(instance: PdfInstance, number: number): Promise<PdfPageBase | null> {
    const { doc } = instance
    // The library keeps the answers for when the pages' turn comes.
    for (const end = Math.min(number + pagesAhead, doc.numPages); this.#pagesAsked < end; ) {
      this.#pagesAsked += 1
      doc.getPage(this.#pagesAsked).catch(() => {})
    }
    try {
      const page = await doc.getPage(number)
      if (instance !== this.pdfInstance) return null
      return this.#createPage(page)
    } catch {
      if (instance !== this.pdfInstance) return null
      await this.ensureSize()
      const isOpen = instance === this.pdfInstance && this._pageSize !== unknownSize
      return isOpen ? new BlankPdfPage(this._pageSize) : null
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

  updatePageLocation(index: number): void {
    const page = this._pages[index]!
    page.updateLocation(this.getZoomRatio())
    this._totalHeight[index] = this.#heightBefore(index) + page.getSize().height
  }

  #heightBefore(index: number): number {
    return this._totalHeight[index - 1] ?? 0
  }

  protected override onZoomUpdate(ratio: number, oldRatio: number, options?: ZoomOptions): void {
    this.#publishZoom(ratio)
    this.getPageContainer().classList.add('zooming')
    this.#endZoom()
    super.onZoomUpdate(ratio, oldRatio, options)
    this.triggerRender(true)
  }

  #publishZoom(ratio: number): void {
    this._pageContainerEl?.style.setProperty('--zoom-value', String(ratio))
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

  // Search, links and text

  /** Gives null when another document has come meanwhile, or the services can't be had. */
  async getServices(): Promise<PdfServices | null> {
    const instance = this.pdfInstance
    if (!instance) return null
    instance.services ??= this.#loadServices(instance)
    const services = await instance.services
    return instance === this.pdfInstance ? services : null
  }

  async #loadServices(instance: PdfInstance): Promise<PdfServices | null> {
    try {
      const { PdfServices } = await loadLatePart(() => import('./pdf-services.ts'))
      const listener: SearchListener = {
        reportMatches: (current, total, isNewMatch) => {
          if (instance !== this.pdfInstance) return
          if (isNewMatch) this.#seeksMatch = true
          this.emit('searchMatches', current, total)
        },
        showMatch: match => this.#showMatch(match),
      }
      return new PdfServices(instance.doc, instance.links, listener)
    } catch (error) {
      console.warn('The PDF file shows without its text and its links.', error)
      return null
    }
  }

  followView(): void {
    this.pdfInstance?.copying?.follow()
  }

  // Drawing

  triggerRender(waitsForRest: boolean): void {
    this.#drawing.triggerRender(waitsForRest)
  }

  followScroll(): void {
    this.#drawing.followScroll()
  }

  /** Pictures of all pages for printing, null for those without one. */
  renderImages(): Promise<(string | null)[]> {
    this._imagePromise ??= this.ready().then(() => this.#drawing.renderImages())
    return this._imagePromise
  }

  // Search

  /** Asked for the same text again, goes on to the next match. */
  search(text: string): void {
    if (text === this._lastQuery) {
      this.searchAgain(false)
      return
    }
    this._lastQuery = text
    this.#find('', false)
  }

  searchAgain(findPrevious: boolean): void {
    this.#find('again', findPrevious)
  }

  /** Takes the marks away. */
  stopSearch(): void {
    // Without services nothing has been searched for. With them, it must not overtake the search.
    if (this.pdfInstance?.services) void this.getServices().then(services => services?.stopSearch())
  }

  #find(type: '' | 'again', findPrevious: boolean): void {
    const query = this._lastQuery
    void this.getServices().then(services => services?.find(type, query, findPrevious))
  }

  /** Once a match: its marks are also drawn anew when the user zooms or comes back to the page. */
  #showMatch({ pageIndex, matchDiv }: SelectedMatch): void {
    if (!this.#seeksMatch) return
    this.#seeksMatch = false
    this.scrollToPage(pageIndex, matchDiv)
  }

  // Highlights of the host

  updateHighlights(
    highlights?: readonly HighlightRecord[] | null,
    options: HighlightOptions = {},
  ): void {
    this.clearHighlights()
    if (highlights) void this._showHighlights(highlights.filter(isPdfHighlight), options)
  }

  clearHighlights(): void {
    for (const page of this._pages) page.removeAllHighlights()
    this._pageHighlights = null
  }

  protected async _showHighlights(
    highlights: readonly PdfHighlight[],
    { skipScroll = false }: HighlightOptions = {},
  ): Promise<void> {
    const byPage: PdfHighlight[][] = []
    for (const highlight of highlights) {
      const index = highlight.page_number - 1
      const ofPage = byPage[index] ?? []
      ofPage.push(highlight)
      byPage[index] = ofPage
    }
    this._pageHighlights = byPage
    if (!(await this.ready()) || this._pageHighlights !== byPage) return

    this._pages.forEach((page, index) => {
      const ofPage = byPage[index]
      if (ofPage) page.addHighlights(ofPage)
    })
    const [first] = highlights
    if (first && !skipScroll) this.scrollToPageWithOffset(first.page_number - 1, first.y0)
  }
}

/** Where a view of some px that begins at `start` of a page shows it, and where it ends to. In whole px. */
function overlap(start: number, view: number, page: number): [from: number, to: number] {
  const first = Math.floor(start)
  return [Math.max(0, first), Math.min(page, first + view + 1)]
}
