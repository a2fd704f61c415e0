import { groupBy } from 'es-toolkit'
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

/** The host's highlights in one document. They show once all of its pages are there. */
export class PageHighlights {
  readonly #pages: HighlightedPages
  /** those that are shown, or wait for the pages */
  #current: readonly PdfHighlight[] | null = null

  constructor(pages: HighlightedPages) {
    this.#pages = pages
  }

  update(highlights: readonly PdfHighlight[] | undefined, options: HighlightOptions): void {
    this.clear()
    if (highlights) void this.#show(highlights, options)
  }

  clear(): void {
    for (const page of this.#pages.getPages()) page.removeAllHighlights()
    this.forget()
  }

  /** For a document that is closed, whose pages go with their highlights. */
  forget(): void {
    this.#current = null
  }

  async #show(
    highlights: readonly PdfHighlight[],
    { skipScroll = false }: HighlightOptions,
  ): Promise<void> {
    this.#current = highlights
    if (!(await this.#pages.ready()) || this.#current !== highlights) return
    const byNumber = groupBy(highlights, ({ page_number }) => page_number)
    for (const [index, page] of this.#pages.getPages().entries()) {
      const ofPage = byNumber[index + 1]
      if (ofPage) page.addHighlights(ofPage)
    }
    const [first] = highlights
    if (first && !skipScroll) this.#pages.scrollToPageWithOffset(first.page_number - 1, first.y0)
  }
}
