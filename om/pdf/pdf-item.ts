import type { PDFDocumentLoadingTask, PDFDocumentProxy } from 'pdfjs-dist'
import type { PasswordAttempt } from '#om/framework/password/password-validator.ts'
import { PaperItem } from '#om/framework/previewable-item.ts'
import { type HandledAnswer, isUrlRequest } from '#om/shell/items/host-answer.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { PdfPreview, type PdfPreviewPromises } from './document/pdf-preview.ts'
import { endUnusedWorker, startFirstWorker } from './document/workers.ts'

export class PdfItem extends PaperItem {
  static override readonly type = ItemType.PDF
  static override readonly previewableSize = 500 * 1024 * 1024

  static prepare(): void {
    startFirstWorker()
  }

  static release(): void {
    endUnusedWorker()
  }

  /** The file is loaded whole, not in the parts that are looked at. */
  readonly disableRangeRequest = this.config.disableRangeRequest === true

  #preview: PdfPreview | null = null

  getPreviewPromises(): PdfPreviewPromises {
    this.#preview ??= new PdfPreview({
      requestSource: () => this.#requestSource(),
      disableRange: this.disableRangeRequest,
    })
    return this.#preview
  }

  getLoadingTask(): PDFDocumentLoadingTask | null {
    return this.getPreviewPromises().loadingTask
  }

  needPassword(): Promise<PasswordAttempt | null> {
    return this.getPreviewPromises().needPassword
  }

  isEncrypted(): Promise<boolean> {
    return this.getPreviewPromises().isEncrypted
  }

  /** The document, opened once. Null where it can't be opened. */
  override handlePreview(): Promise<PDFDocumentProxy | null> {
    return super.handlePreview() as Promise<PDFDocumentProxy | null>
  }

  /**
   * Waits for the bytes of a loaded file: copying many takes a while, and the file must not come a
   * second time. One that still loads isn't asked for, which would request its missing parts twice.
   */
  override async retrieveCachedContent(): Promise<Blob | null> {
    const isHere = !this.hasCustomPreview() && this.#preview?.isFileLoaded
    return isHere ? this.fetchPreview() : null
  }

  override destroy(): void {
    this.#preview?.destroy()
    this.#preview = null
    super.destroy()
  }

  /** Saves the file with its watermark, if it has one. */
  override async downloadAs(content: Blob | string): Promise<boolean> {
    const watermark = this.getWatermark()
    if (!watermark) return super.downloadAs(content)
    const file =
      typeof content === 'string' ? await this.fetch(content, { cache: 'default' }) : content
    if (!file) return false
    const { stampPdfWatermark } = await import('./watermark/stamp-pdf-watermark.ts')
    const password = this.#preview?.knownPassword
    return super.downloadAs(await stampPdfWatermark(file, watermark, password))
  }

  protected override _fetchPreview(): Promise<Blob | null> {
    return this.getPreviewPromises().fetchPreview
  }

  protected override async _handlePreview(): Promise<PDFDocumentProxy | null> {
    const preview = this.getPreviewPromises()
    const document = await preview.handlePreview
    this.found = preview.found
    return document
  }

  /** The document alone: its bytes would be copied, and few ever need them. */
  protected override async _preload(): Promise<void> {
    await this.handlePreview()
  }

  /** What the host gives for printing is printed from a window of its own. Null: the view handler prints nothing. */
  protected override async _handlePrintRequester(answer: HandledAnswer | null): Promise<null> {
    if (answer !== null && answer !== true) {
      const opened = await this.openTabWith(isUrlRequest(answer) ? answer[0] : answer)
      opened?.print()
    }
    return null
  }

  /** Fetch options play no part: the library asks for the file itself. */
  async #requestSource(): Promise<string | Blob | null> {
    const answer = this.isPreviewable() ? await this.requestPreview() : null
    if (answer === true) return null
    return isUrlRequest(answer) ? answer[0] : answer
  }
}
