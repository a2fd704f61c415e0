import { firstPageNumber } from '#office/schema/containers/page-decorate.ts'
import type { PaginatorPlugin } from '../pagination/paginator-plugin.ts'
import type { PageNumbers } from './page-fields.ts'

/** Says which number each page shows, and how many pages there are. */
export class PageNumbering {
  readonly #paginator: PaginatorPlugin
  /** undefined until the last page was there */
  #pageCount: number | undefined

  constructor(paginator: PaginatorPlugin) {
    this.#paginator = paginator
  }

  get pageCount(): number | undefined {
    return this.#pageCount
  }

  /** Undefined as long as more pages come. Gives whether the number has changed. */
  updatePageCount(count: number | undefined): boolean {
    const isChanged = count !== this.#pageCount
    this.#pageCount = count
    return isChanged
  }

  numberOf(index: number): number {
    const { sections } = this.#paginator.getPageControl()
    const decorate = this.#paginator.pm.doc.queryChildNode('PageDecorate')
    return decorate && !sections.hasAny
      ? firstPageNumber(decorate) + index
      : sections.numberOf(index)
  }

  numbersOf(index: number): PageNumbers {
    const { sections } = this.#paginator.getPageControl()
    const pages = this.#pageCount
    const sectionPages = pages && sections.hasAny ? sections.pageCountOf(index, pages) : pages
    return { page: this.numberOf(index), pages, sectionPages }
  }
}
