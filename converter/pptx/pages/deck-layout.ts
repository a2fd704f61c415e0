import { Allowance } from '#common/painting/allowance.ts'
import { mostOfFile, mostOfPage } from '#common/painting/costs.ts'
import type { DeckPage } from './deck-page.ts'

/** ms that the layout of any slide may take. Nearly all take less. */
const usualOfSlide = 250

/** Shares out what a deck may hold: all its slides stay in memory. */
export class DeckLayout {
  readonly #slideCount: number
  /** for slides with more than usual */
  readonly #extra = new Allowance(mostOfFile.layout)

  constructor(slideCount: number) {
    this.#slideCount = slideCount
  }

  /** Of what a layout or a master shows, each slide has a copy. */
  allowanceOf({ level }: Pick<DeckPage, 'level'>): Allowance {
    const most = level === 'slide' ? this.#usual + this.#extra.left : this.#share
    return new Allowance(Math.min(mostOfPage.layout, most))
  }

  /** A slide was read which takes so many ms. */
  add(cost: number): void {
    const extra = Math.max(0, cost - this.#usual)
    // By rounding, it may be a little more than was left.
    this.#extra.spend(Math.min(extra, this.#extra.left))
  }

  /** Of a very long deck, that is less. */
  get #usual(): number {
    return Math.min(usualOfSlide, this.#share)
  }

  get #share(): number {
    return mostOfFile.layout / this.#slideCount
  }
}
