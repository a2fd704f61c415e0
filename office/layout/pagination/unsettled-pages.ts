import type { PageBuilder } from './page-builder.ts'

/** Tells of the blocks behind a place whether enough of them are drawn. */
export type IsKnown = (ahead: () => Iterable<Element>) => boolean

/** Pages whose end was decided without some blocks behind it, which weren't drawn yet: these may have it end elsewhere. */
export class UnsettledPages {
  readonly #builder: PageBuilder
  /** By page, then by the last block above each place where that is so. */
  readonly #places = new Map<number, Map<Element | undefined, IsKnown>>()

  constructor(builder: PageBuilder) {
    this.#builder = builder
  }

  add(page: number, last: Element | undefined, isKnown: IsKnown): void {
    const places = this.#places.get(page) ?? new Map<Element | undefined, IsKnown>()
    this.#places.set(page, places.set(last, isKnown))
  }

  forget(page: number): void {
    this.#places.delete(page)
  }

  /** From this page on */
  forgetFrom(first: number): void {
    for (const page of this.#places.keys()) if (page >= first) this.forget(page)
  }

  clear(): void {
    this.#places.clear()
  }

  /** The pages that it is time to fill again. `hasMore`: further blocks will be drawn. */
  *findSettled(hasMore: boolean): Generator<number, void> {
    for (const [page, places] of this.#places) {
      // They look at the same text, and mostly wait for the same.
      const asked = [...places].slice(hasMore ? -1 : 0)
      if (asked.some(([last, isKnown]) => this.#isSettled(page, last, isKnown))) yield page
    }
  }

  #isSettled(page: number, last: Element | undefined, isKnown: IsKnown): boolean {
    const container = this.#builder.getContainer(page)
    if (last && last.parentElement !== container) return true
    const next = last ? last.nextElementSibling : container.firstElementChild
    return isKnown(() => this.#builder.blocksFrom(next, page))
  }
}
