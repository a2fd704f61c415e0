import { Allowance } from '#common/painting/allowance.ts'
import { mostOfFile, mostOfPage } from '#common/painting/costs.ts'
import type { DeckPage } from './deck-page.ts'

/** ms that the layout of any slide may take. Nearly all take less. */
const usualOfSlide = 250

/** Shares out the ms that a browser may take to lay out a whole deck, whose slides all stay in memory. */
export class LayoutTime {
  readonly #slideCount: number
  /** ms for slides that take more than `#usual`: the first ones that need it get it */
  readonly #extra = new Allowance(mostOfFile.layout)

  constructor(slideCount: number) {
    this.#slideCount = slideCount
  }

  /**
   * The ms that the layout of a page may take. What a layout or master shows is laid out again on each slide, so these
   * pages have no more than an even share.
   */
  allowanceOf({ level }: Pick<DeckPage, 'level'>): Allowance {
    const most = level === 'slide' ? this.#usual + this.#extra.left : this.#share
    return new Allowance(Math.min(mostOfPage.layout, most))
  }

  /** Notes that a slide was read whose layout takes `cost` ms. */
  add(cost: number): void {
    const extra = Math.max(0, cost - this.#usual)
    // By rounding, it may be a little more than was left.
    this.#extra.spend(Math.min(extra, this.#extra.left))
  }

  /** ms that each slide has for itself: in a very long deck, its even share is less than `usualOfSlide`. */
  get #usual(): number {
    return Math.min(usualOfSlide, this.#share)
  }

  get #share(): number {
    return mostOfFile.layout / this.#slideCount
  }
}
