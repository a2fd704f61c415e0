import type { PaintBudget } from '../../drawing/paint-budget.ts'
import type { DeckPage } from './deck-page.ts'

/** Browsers lay out all slides in view at once. The densest that people make have a fifth of it. */
const mostOfSlide = 300_000
/** A slide may have so many in any case, which is as much as nearly all have. */
const usualOfSlide = 50_000
/** Of what a layout or a master shows, each slide has a copy. */
const mostOfCopy = 200_000

/** Slides stay in memory, where so many letters and all that comes with them take some 300 MB. */
const mostOfDeck = 10_000_000

/** How many letters the budgets of a deck's pages have. */
export class DeckLetters {
  readonly #slideCount: number
  /** for slides with more than usual */
  #left = mostOfDeck

  constructor(slideCount: number) {
    this.#slideCount = slideCount
  }

  mostOn({ level }: Pick<DeckPage, 'level'>): number {
    if (level !== 'slide') return Math.min(mostOfCopy, mostOfDeck / this.#slideCount)
    return Math.min(mostOfSlide, this.#usual + this.#left)
  }

  /** A slide was read, with all that its budget let through. */
  spend({ letters }: Pick<PaintBudget, 'letters'>): void {
    this.#left -= Math.max(0, letters - this.#usual)
  }

  /** Of a very long deck, that is less. */
  get #usual(): number {
    return Math.min(usualOfSlide, mostOfDeck / this.#slideCount)
  }
}
