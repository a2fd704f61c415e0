import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { footClass } from '../pagination/footnotes/footnotes.ts'
import type { PaginatorPlugin } from '../pagination/paginator-plugin.ts'
import {
  countFootnotes,
  fillPageReferences,
  type NamedPage,
  type PageNumbers,
} from './page-fields.ts'

/** Writes page numbers into the text: of its own pages, and of other places, as lists of contents have them. */
export class PageReferences {
  readonly #view: EditorView
  readonly #paginator: PaginatorPlugin
  readonly #numbersOf: (page: number) => PageNumbers
  /** by their ids: of those that each page counts anew */
  readonly #footnoteNumbers = new Map<string, number>()
  /** by their ids: the pages on which places that the text names were last */
  readonly #namedPages = new Map<string, number>()

  constructor(
    view: EditorView,
    paginator: PaginatorPlugin,
    numbersOf: (page: number) => PageNumbers,
  ) {
    this.#view = view
    this.#paginator = paginator
    this.#numbersOf = numbersOf
  }

  /** In the text of a page, or in all of it. `changed` are the pages that have changed; all of them when absent. */
  fill(text: Element, changed?: ReadonlySet<number>): void {
    if (!this.#paginator.isPaginatedMode()) return
    const withFoot = text.closest('.orli-o-doc-pm-page-content') ?? text
    for (const foot of withFoot.getElementsByClassName(footClass)) {
      countFootnotes(foot, this.#footnoteNumbers)
    }
    const isSame = (page: number | undefined) => page !== undefined && changed?.has(page) === false
    const describe = (page: number | undefined): NamedPage | undefined => {
      if (page === undefined || isSame(page)) return undefined
      const { sections } = this.#paginator.getPageControl()
      return { ...this.#numbersOf(page), format: sections.numberFormatOf(page) }
    }
    fillPageReferences(withFoot, {
      pageAround: field => describe(this.#findPage(field)),
      // A place can't leave its page without changing it, so one whose page hasn't changed isn't looked for again. Lists of
      // contents name hundreds of places, and are filled again with every slice.
      pageNamed: id =>
        isSame(this.#namedPages.get(id)) ? undefined : describe(this.#findNamedPage(id)),
      footnotes: this.#footnoteNumbers,
    })
  }

  #findNamedPage(id: string): number | undefined {
    const page = this.#findPage(this.#view.root.getElementById(id))
    if (page !== undefined) this.#namedPages.set(id, page)
    return page
  }

  #findPage(place: Element | null): number | undefined {
    if (!place || !this.#view.content.contains(place)) return undefined
    const page = this.#paginator.findResidingPageIndex(place)
    return page < 0 ? undefined : page
  }
}
