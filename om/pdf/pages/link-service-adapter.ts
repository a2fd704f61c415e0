import type { OMPdfContent } from './om-pdf-content.ts'

interface Destination {
  /** from 1 */
  readonly pageNumber: number
  /** page, kind, and up to four numbers; the third and the fourth entry are a place on the page */
  readonly destArray?: readonly unknown[] | null
}

/** Stands in for the page viewer that the library's link service expects to move. */
export class PdfLinkServiceAdapter {
  #pageNumber = 1

  /** Some files have buttons that show and hide parts of a page. Here all stays as it was drawn. */
  optionalContentConfigPromise = Promise.resolve({ setOCGState() {} })

  constructor(readonly omPdfContent: OMPdfContent) {}

  get currentPageNumber(): number {
    return this.#pageNumber
  }

  set currentPageNumber(value: unknown) {
    if (typeof value !== 'number') return
    this.#pageNumber = value
    this.omPdfContent.scrollToPage(value - 1)
  }

  nextPage(): void {
    this.currentPageNumber = this.omPdfContent.getShowingPage() + 1
  }

  previousPage(): void {
    this.currentPageNumber = this.omPdfContent.getShowingPage() - 1
  }

  scrollPageIntoView({ pageNumber, destArray }: Destination): void {
    const index = pageNumber - 1
    const [, , left, top] = destArray ?? []
    // Null stands for "as it is now", which for another page is its top.
    const offset =
      typeof top === 'number'
        ? this.omPdfContent.getPages()[index]?.offsetOf(typeof left === 'number' ? left : 0, top)
        : 0
    this.omPdfContent.scrollToPageWithOffset(index, offset)
  }
}
