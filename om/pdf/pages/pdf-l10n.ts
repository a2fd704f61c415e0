import { GenericL10n } from 'pdfjs-dist/web/pdf_viewer.mjs'

/** Translates the texts that the library puts on notes and other annotations. */
export class PdfL10n extends GenericL10n {
  /**
   * The library knows which of its translations a mere "pt" or "en" means. For "zh" it would take the simplified signs; here
   * that means the traditional ones.
   */
  constructor(browserLanguage: string | undefined = navigator.language) {
    super(browserLanguage?.toLowerCase() === 'zh' ? 'zh-tw' : browserLanguage || 'en-us')
  }
}
