import type { HighlightOptions } from '#om/framework/components/use-highlight-redraw.ts'
import type { PdfPageBase } from '../pages/pdf-page-base.ts'
import type { PdfHighlight } from './pdf-highlight.ts'

/** What highlights ask of the pages that they stand on. */
interface HighlightedPages {
  getPages(): readonly PdfPageBase[]
  /** Whether all pages have been added, once that is over. */
  ready(): Promise<boolean>
  scrollToPageWithOffset(index: number, offset: number): void
}

/** By the index of their page, which starts at 0 */
type HighlightsByPage = readonly (readonly PdfHighlight[] | undefined)[]

/** The host's highlights in one document. They show once all of its pages are there. */
export class PageHighlights {
  readonly #pages: HighlightedPages
  #byPage: HighlightsByPage | null = null

  constructor(pages: HighlightedPages) {
    this.#pages = pages
  }

  /** Those that are shown, or wait for the pages */
  get byPage(): HighlightsByPage | null {
    return this.#byPage
  }

  clear(): void {
    for (const page of this.#pages.getPages()) page.removeAllHighlights()
    this.forget()
  }

  /** For a document that is closed, whose pages go with their highlights. */
  forget(): void {
    this.#byPage = null
  }

  async show(
    highlights: readonly PdfHighlight[],
    { skipScroll = false }: HighlightOptions,
  ): Promise<void> {
    const byPage = groupByPage(highlights)
    this.#byPage = byPage
    if (!(await this.#pages.ready()) || this.#byPage !== byPage) return
    for (const [index, page] of this.#pages.getPages().entries()) {
      const ofPage = byPage[index]
      if (ofPage) page.addHighlights(ofPage)
    }
    const [first] = highlights
    if (first && !skipScroll) this.#pages.scrollToPageWithOffset(first.page_number - 1, first.y0)
  }
}

function groupByPage(highlights: readonly PdfHighlight[]): HighlightsByPage {
  const byPage: PdfHighlight[][] = []
  for (const highlight of highlights) {
    const index = highlight.page_number - 1
    byPage[index] ??= []
    byPage[index].push(highlight)
  }
  return byPage
}
