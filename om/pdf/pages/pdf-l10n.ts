import { GenericL10n } from 'pdfjs-dist/web/pdf_viewer.mjs'

/** The languages that stand for a code without a region. */
const languages = new Map([
  ['en', 'en-us'],
  ['es', 'es-es'],
  ['fy', 'fy-nl'],
  ['ga', 'ga-ie'],
  ['gu', 'gu-in'],
  ['hi', 'hi-in'],
  ['hy', 'hy-am'],
  ['nb', 'nb-no'],
  ['ne', 'ne-np'],
  ['nn', 'nn-no'],
  ['pa', 'pa-in'],
  ['pt', 'pt-pt'],
  ['sv', 'sv-se'],
  ['zh', 'zh-tw'],
])

/** Translates the texts that the library puts on notes and other annotations. */
export class PdfL10n extends GenericL10n {
  constructor(browserLanguage: string | undefined = navigator.language) {
    const language = browserLanguage?.toLowerCase() || 'en-us'
    super(languages.get(language) ?? language)
  }
}
