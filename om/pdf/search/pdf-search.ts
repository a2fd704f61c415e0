import type { FindType, PdfServices, SearchListener } from '../pages/pdf-services.ts'
import type { SelectedMatch } from './pdf-text-highlighter.ts'

/** What a search asks of the pages that it goes through. */
interface SearchedPages {
  /** Null when another document has come meanwhile, or they can't be had. */
  getServices(): Promise<PdfServices | null>
  scrollToPage(index: number, element?: HTMLElement): void
  reportMatches(current: number, total: number): void
}

/** Leads people from match to match of the text that they look for. */
export class PdfSearch {
  readonly #pages: SearchedPages
  #lastQuery = ''
  /** A match has been selected that the view hasn't moved to yet. */
  #seeksMatch = false

  constructor(pages: SearchedPages) {
    this.#pages = pages
  }

  /** The text that was searched for last, at first the empty one */
  get lastQuery(): string {
    return this.#lastQuery
  }

  /** In another document */
  begin(): void {
    this.#lastQuery = ''
    this.#seeksMatch = false
  }

  /** Asked for the same text again, goes on to the next match. */
  search(text: string): void {
    if (text === this.#lastQuery) {
      this.searchAgain(false)
      return
    }
    this.#lastQuery = text
    this.#find('', false)
  }

  searchAgain(findPrevious: boolean): void {
    this.#find('again', findPrevious)
  }

  #find(type: FindType, findPrevious: boolean): void {
    const query = this.#lastQuery
    void this.#pages.getServices().then(services => services?.find(type, query, findPrevious))
  }

  /** Hears of the matches in one document, as long as that is shown. */
  listen(isShown: () => boolean): SearchListener {
    return {
      reportMatches: (current, total, isNewMatch) => {
        if (!isShown()) return
        if (isNewMatch) this.#seeksMatch = true
        this.#pages.reportMatches(current, total)
      },
      showMatch: match => {
        if (isShown()) this.#showMatch(match)
      },
    }
  }

  /** Once a match: its marks are also drawn anew when the user zooms or comes back to the page. */
  #showMatch({ pageIndex, matchDiv }: SelectedMatch): void {
    if (!this.#seeksMatch) return
    this.#seeksMatch = false
    this.#pages.scrollToPage(pageIndex, matchDiv)
  }
}
