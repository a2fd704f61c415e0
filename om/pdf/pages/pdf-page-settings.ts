import type { Watermark } from '#om/shell/types/item-config.ts'
import type { PageCanvases } from './page-canvases.ts'

/** What all pages of a document share. */
export interface PdfPageSettings {
  readonly watermark: Watermark | null
  readonly copyable: boolean
  /** Whatever the page needs is there. */
  readonly isFileLoaded: () => boolean
  readonly canvases: PageCanvases
  /** There is something to see, or will never be. */
  readonly onShow: () => void
}
