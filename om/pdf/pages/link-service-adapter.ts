import type { OMPdfContent } from './om-pdf-content.ts'

interface Destination {
  /** from 1 */
  readonly pageNumber: number
  /** page, `{ name }` of a kind, and the numbers that this kind has */
  readonly destArray?: readonly unknown[] | null
}

/** Which entries of `destArray` say where on the page a kind leads. The other kinds show the page from its top. */
const placeEntries: ReadonlyMap<unknown, { readonly left?: number; readonly top: number }> =
  new Map([
    ['XYZ', { left: 2, top: 3 }],
    ['FitH', { top: 2 }],
    ['FitBH', { top: 2 }],
    ['FitR', { left: 2, top: 5 }],
  ])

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
    const kind = destArray?.[1] as { readonly name?: unknown } | null | undefined
    const entries = placeEntries.get(kind?.name)
    const left = entries?.left && destArray?.[entries.left]
    const top = entries && destArray?.[entries.top]
    // Null stands for "as it is now", which for another page is its top.
    const offset =
      typeof top === 'number'
        ? this.omPdfContent.getPages()[index]?.offsetOf(typeof left === 'number' ? left : 0, top)
        : 0
    this.omPdfContent.scrollToPageWithOffset(index, offset)
  }
}
