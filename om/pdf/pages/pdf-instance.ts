import type { PDFDocumentProxy } from 'pdfjs-dist'
import type { PageCopying } from '../text/page-copying.ts'
import type { PdfLinkServiceAdapter } from './link-service-adapter.ts'
import type { PdfServices } from './pdf-services.ts'

/** A document that is shown. */
export interface PdfInstance {
  readonly doc: PDFDocumentProxy
  readonly links: PdfLinkServiceAdapter
  /** Null until somebody needs them. Give null when they can't be loaded. */
  services: Promise<PdfServices | null> | null
  /** Null where text may not be copied. */
  readonly copying: PageCopying | null
}
