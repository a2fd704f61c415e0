import type { PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs'
import type { EventBus, PDFFindController, PDFLinkService } from '../viewer-library.ts'

/** A document that is shown, with the library's services for it. */
export interface PdfInstance {
  readonly doc: PDFDocumentProxy
  readonly findController: PDFFindController
  readonly eventBus: EventBus
  readonly linkService: PDFLinkService
}
