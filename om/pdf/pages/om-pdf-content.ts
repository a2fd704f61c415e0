import { debounce } from 'es-toolkit'
import type { PDFDocumentProxy, PDFPageProxy } from 'pdfjs-dist'
import { loadLatePart } from '#common/waiting/load-patiently.ts'
import type { PageComponentConfig } from '#om/framework/components/page-component.ts'
import type { HighlightOptions } from '#om/framework/components/use-highlight-redraw.ts'
import type { ZoomOptions } from '#om/framework/components/zoomable-component.ts'
import type { ZoomableStore } from '#om/framework/stores/zoomable-store.ts'
import type { HighlightRecord } from '#om/shell/stores/highlight.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import type { Watermark } from '#om/shell/types/item-config.ts'
import { PageHighlights } from '../highlights/page-highlights.ts'
import { isPdfHighlight, type PdfHighlight } from '../highlights/pdf-highlight.ts'
import { PdfSearch } from '../search/pdf-search.ts'
import { pdfStores } from '../stores.ts'
import { PageCopying } from '../text/page-copying.ts'
import { DrawingQueue, type DrawnColumn } from './drawing-queue.ts'
import { PdfLinkServiceAdapter } from './link-service-adapter.ts'
import { PageCanvases } from './page-canvases.ts'
import type { PdfInstance } from './pdf-instance.ts'
import { PdfPage } from './pdf-page.ts'
import { PdfPageColumn } from './pdf-page-column.ts'
import type { PdfServices } from './pdf-services.ts'
import { bindSelectionDrag } from './selection-drag.ts'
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

/** ms after the last step of a zoom */
const zoomPause = 100

/**
 * Shows a PDF document. Every page has its element; a queue draws those near the view, and then lays text and links over
 * them.
 */
export class OMPdfContent extends PdfPageColumn<PdfContentConfig> implements DrawnColumn {
  protected _pageContainerEl: HTMLElement | null = null
  #canvases = new PageCanvases()
  readonly #drawing = new DrawingQueue(this)
  readonly #endZoom = debounce(() => {
    this.getPageContainer().classList.remove('zooming')
  }, zoomPause)

  protected _imagePromise: Promise<(string | null)[]> | null = null
  readonly #search = new PdfSearch(this)
  readonly #highlights = new PageHighlights(this)
  protected _watermark = this._config.watermark ?? null
  protected _copyable = true
  #isFileLoaded = false

  override getZoomableStore(): ZoomableStore {
    return pdfStores.useZoomableStore()
  }

  protected override renderComponent(wrapper: HTMLElement): HTMLElement {
    const view = document.createElement('div')
    view.className = 'orli-om-pdf-view'
    view.append(this.getPageContainer())
    wrapper.append(view)
    bindSelectionDrag(view, () => this.getScrollable())
    return view
  }

  override getPageContainer(): HTMLElement {
    if (!this._pageContainerEl) {
      this._pageContainerEl = document.createElement('div')
      this._pageContainerEl.className = 'om-page-column orli-om-pdf-page-container'
      this._pageContainerEl.style.setProperty('--page-interval', `${OMPdfContent.pageInterval}px`)
      this.#publishZoom(this.getZoomRatio())
    }
    return this._pageContainerEl
  }

  // One document

  override initData({ doc, copyable }: PdfData): void {
    this.#search.begin()
    this._copyable = copyable
    // The component's own settings have that of the first file alone.
    this._watermark = useItemStore().watermark

    const links = new PdfLinkServiceAdapter(this)
    const copying = copyable ? new PageCopying(doc, this) : null
    const instance: PdfInstance = { doc, links, services: null, copying }
    this.pdfInstance = instance
    this.#isFileLoaded = false
    doc.getDownloadInfo().then(
      () => {
        if (instance === this.pdfInstance) this.#isFileLoaded = true
      },
      () => {
        // The file was closed before all of it had come.
      },
    )
  }

  override cleanup(): void {
    this._imagePromise = null
    this.#highlights.forget()
    this.#drawing.clear()
    const instance = this.pdfInstance
    super.cleanup()
    // The pages have given theirs back by now.
    this.#canvases.close()
    this.#canvases = new PageCanvases()
    instance?.copying?.close()
    void instance?.services?.then(services => services?.close())
  }

  /** Gives whether all pages have been added. */
  async ready(): Promise<boolean> {
    if (!this._renderPromise) return false
    return this._renderPromise.then(
      () => true,
      () => false,
    )
  }

  // Zoom and drawing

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

  protected override createPage(page: PDFPageProxy): PdfPage {
    return new PdfPage(page, {
      watermark: this._watermark,
      copyable: this._copyable,
      isFileLoaded: () => this.#isFileLoaded,
      canvases: this.#canvases,
      onShow: () => this.endWaiting(),
    })
  }

  override triggerRender(waitsForRest: boolean): void {
    this.#drawing.triggerRender(waitsForRest)
  }

  followScroll(): void {
    this.#drawing.followScroll()
  }

  /** Pictures of all pages for printing, null for those without one. */
  async renderImages(): Promise<(string | null)[]> {
    this._imagePromise ??= this.ready().then(() => this.#drawing.renderImages())
    const asked = this._imagePromise
    const images = await asked
    // The next print tries the missing pages again.
    if (images.includes(null) && asked === this._imagePromise) this._imagePromise = null
    return images
  }

  // Text and links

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
      const listener = this.#search.listen(() => instance === this.pdfInstance)
      return new PdfServices(instance.doc, instance.links, listener)
    } catch (error) {
      console.warn('The PDF file shows without its text and its links.', error)
      return null
    }
  }

  followView(): void {
    this.pdfInstance?.copying?.follow()
  }

  // Search

  /** For apps that extend the component, as is `_pageHighlights` */
  protected get _lastQuery(): string {
    return this.#search.lastQuery
  }

  /** Asked for the same text again, goes on to the next match. */
  search(text: string): void {
    this.#search.search(text)
  }

  /** Goes on to the next match, or back to the one before. */
  searchAgain(findPrevious: boolean): void {
    this.#search.searchAgain(findPrevious)
  }

  /** Takes the marks away. */
  stopSearch(): void {
    // Without services nothing has been searched for. With them, it must not overtake the search.
    if (this.pdfInstance?.services) void this.getServices().then(services => services?.stopSearch())
  }

  reportMatches(current: number, total: number): void {
    this.emit('searchMatches', current, total)
  }

  // Highlights of the host

  protected get _pageHighlights(): PageHighlights['byPage'] {
    return this.#highlights.byPage
  }

  updateHighlights(
    highlights?: readonly HighlightRecord[] | null,
    options: HighlightOptions = {},
  ): void {
    this.clearHighlights()
    if (highlights) void this._showHighlights(highlights.filter(isPdfHighlight), options)
  }

  clearHighlights(): void {
    this.#highlights.clear()
  }

  protected _showHighlights(
    highlights: readonly PdfHighlight[],
    options: HighlightOptions = {},
  ): Promise<void> {
    return this.#highlights.show(highlights, options)
  }
}
