import type { PageManager } from './page-manager.ts'
import { getPageNote } from './page-notes.ts'

/** px from the top of the page's content */
export interface Paper {
  readonly paperTop: number
  readonly paperBottom: number
  readonly footerTop: number
}

/** What a page that is being filled has of its paper, and of the page before. */
export class PageSetting {
  readonly #pages: PageManager
  readonly #index: number
  /** Absent for the first page */
  readonly #before: Element | undefined
  /** kept, as it is asked for with each block */
  #paper: Paper | undefined

  constructor(pages: PageManager, index: number, before: Element | undefined) {
    this.#pages = pages
    this.#index = index
    this.#before = before
  }

  get paper(): Paper {
    if (this.#paper) return this.#paper
    const paperTop = -this.#pages.getPageHeaderHeight(this.#index)
    this.#paper = {
      paperTop,
      paperBottom: paperTop + this.#pages.getPageHeight(this.#index),
      footerTop: paperTop + this.#pages.getFooterTop(this.#index),
    }
    return this.#paper
  }

  /** The page may have another footer by now. */
  forgetPaper(): void {
    this.#paper = undefined
  }

  /** The author ended the page before by a break. */
  get followsBreak(): boolean {
    return this.#before !== undefined && getPageNote(this.#before, 'page_break') === true
  }

  /** The page begins where its author saw it begin. */
  get isInStep(): boolean {
    if (!this.#before || this.followsBreak) return true
    return getPageNote(this.#before, 'ends_as_noted') === true
  }
}
