/*
 * Connects a PdfItem with the viewer: it gets the document opened, supplies what the page view
 * starts with, and passes on commands for searching and printing. Loading settles the password
 * first and then waits for the document. Another file may be shown during such waits, so loading
 * and printing carry the id they began with and give up once it is no longer active. The password
 * question and the search bar live in stores, which going idle resets.
 */
import type { PDFDocumentProxy } from 'pdfjs-dist'
import { isChromeItself, isMobileDevice, isOpera } from '#common/browser.ts'
import { handOverOtherType } from '#om/framework/handlers/hand-over.ts'
import { PageViewHandler } from '#om/framework/handlers/page-view-handler.ts'
import { PasswordValidator } from '#om/framework/password/password-validator.ts'
import type { ComponentStore, PageStore } from '#om/framework/stores/type-stores.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { ViewerAction } from '#om/shell/types/viewer-action.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import type { OMPdfContent, PdfData } from './pages/om-pdf-content.ts'
import type { PdfItem } from './pdf-item.ts'
import { showPageImages } from './print/page-images.ts'
import { usePdfSearchStore } from './search/search-store.ts'
import { pdfStores, usePdfPasswordStore } from './stores.ts'

const pdfType = 'application/pdf'

export class PdfViewHandler extends PageViewHandler<PdfItem, PDFDocumentProxy, OMPdfContent> {
  static override readonly itemType = ItemType.PDF

  /** Every timer on the way would put off the first page. */
  static override readonly forceLoadingFlushUi = false

  static override getVisibleActions(): readonly string[] {
    return [...PageViewHandler.getVisibleActions(), ViewerAction.SEARCH]
  }

  readonly #passwordValidator: PasswordValidator

  constructor(view: ViewContext) {
    super(view)
    this.#passwordValidator = new PasswordValidator(usePdfPasswordStore)
  }

  override getComponentStore(): ComponentStore<OMPdfContent> {
    return pdfStores.useComponentStore()
  }

  override getPageStore(): PageStore {
    return pdfStores.usePageStore()
  }

  override getInitDataConfig(item: PdfItem, doc: PDFDocumentProxy): PdfData {
    return { doc, copyable: item.isCopyable() }
  }

  override async loadPreview(id: number, item: PdfItem): Promise<PDFDocumentProxy | null> {
    // Comes before the document is awaited, because that can't arrive while the password is
    // missing.
    const isOpen = await this.#passwordValidator.validatePassword(item)
    if (!isOpen || !this.isIdActive(id)) return null
    // Also when it is shown already: pages that never come would pass for empty ones.
    void item.getPreviewPromises().closed.then(() => this.switchStateFail(id, item))
    const document = await item.handlePreview()
    // The id is checked first, so that an item no longer shown can't trigger a handover.
    if (!this.isIdActive(id) || handOverOtherType(item, this)) return null
    // Without a page there is nothing to show.
    return document?.numPages ? document : null
  }

  protected override _switchStateIdle(id: number, item: PdfItem): void {
    this.#passwordValidator.switchStateIdle()
    usePdfSearchStore().hideSearchBar()
    super._switchStateIdle(id, item)
  }

  // Search

  protected override _search(query?: string): void {
    usePdfSearchStore().showSearchBar()
    // Without a query only the bar opens. The page view may not exist yet, and then nothing is
    // searched.
    if (typeof query === 'string') this.getPageView()?.search(query)
  }

  searchDir(findPrevious: boolean): void {
    usePdfSearchStore().showSearchBar()
    this.getPageView()?.searchAgain(findPrevious)
  }

  protected override _searchPrev(): void {
    this.searchDir(true)
  }

  protected override _searchNext(): void {
    this.searchDir(false)
  }

  // Printing

  /**
   * The browser prints the file itself where it can. An encrypted file would ask for its password
   * again, so that one is printed as pictures of its pages.
   */
  protected override async _print(id: number, item: PdfItem): Promise<boolean> {
    const [printData, isEncrypted] = await Promise.all([item.handlePrint(), item.isEncrypted()])
    // Null means that nothing is left to print here, as when the host's own answer was already
    // printed from another window.
    if (printData === null || !this.isIdActive(id)) return false
    // The PDF viewers of these browsers print from a frame when they are asked to.
    const canPrintFile = !isMobileDevice && (isChromeItself() || isOpera)
    // An unencrypted file in desktop Chrome goes to the browser as it is; an encrypted one, or any
    // on a phone, becomes pictures.
    return canPrintFile && !isEncrypted ? this.printOriginalPdf(id, item) : this.printPreviewPdf(id)
  }

  async printOriginalPdf(id: number, item: PdfItem): Promise<boolean> {
    const file = await item.fetchPreview()
    if (!file || !this.isIdActive(id)) return false
    // The browser chooses its PDF viewer by the Blob's type, so a file with another type is
    // wrapped anew with the same bytes.
    const pdf = file.type === pdfType ? file : new Blob([file], { type: pdfType })
    const url = URL.createObjectURL(pdf)
    try {
      // The await matters: without it, finally would revoke the address before the frame is done
      // with it.
      return await this.getView().printOriginal(url)
    } finally {
      URL.revokeObjectURL(url)
    }
  }

  async printPreviewPdf(id: number): Promise<boolean> {
    const pages = this.getPageView()
    if (!pages || !(await pages.ready()) || !this.isIdActive(id)) return false
    // The pictures are rendered only once there is a frame to fill. The first one sets the paper
    // size, and without it showPageImages gives false.
    return this.printIFrame(async frame => showPageImages(frame, await pages.renderImages()))
  }
}
