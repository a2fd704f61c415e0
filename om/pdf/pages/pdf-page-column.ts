import type { PDFPageProxy } from 'pdfjs-dist'
import { sleep } from '#common/waiting/sleep.ts'
import type { PageComponentConfig } from '#om/framework/components/page-component.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { BlankPdfPage } from './blank-pdf-page.ts'
import type { PdfInstance } from './pdf-instance.ts'
import type { PdfPageBase } from './pdf-page-base.ts'
import { PlacedPdfPages, unknownSize } from './placed-pdf-pages.ts'

/** ms that pages are added for before the browser gets its turn */
const sliceTime = 8
/** pages that the library is asked for ahead of the one that is added; all of them come with the first */
const pagesAhead = 24
/** ms that the other pages wait for the first one, which may be long in drawing */
const firstPageTime = 500

/** Adds the pages of a PDF document one by one. */
export abstract class PdfPageColumn<
  Config extends PageComponentConfig = PageComponentConfig,
> extends PlacedPdfPages<Config> {
  /** Loaded for its size, before it is added. */
  #firstPage: PDFPageProxy | null = null
  #pagesAsked = 0

  protected abstract createPage(page: PDFPageProxy): PdfPageBase

  /** To be called when other pages are there, or in view. With `waitsForRest` they are drawn once the view is at rest. */
  abstract triggerRender(waitsForRest: boolean): void

  override cleanup(): void {
    this.#firstPage = null
    this.#pagesAsked = 0
    this.endWaiting()
    super.cleanup()
  }

  /** Takes the sign of loading away, which stays until the first page shows. */
  protected endWaiting(): void {
    useViewStore().isBlank = false
  }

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
}
