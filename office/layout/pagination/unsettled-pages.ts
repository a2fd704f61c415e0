import type { PageBuilder } from './page-builder.ts'

/** Tells of the blocks behind a place whether enough of them are drawn. */
export type IsKnown = (ahead: () => Iterable<Element>) => boolean

/** Pages that may end elsewhere once more blocks are drawn: what decides about a page's end may stand behind it. */
export class UnsettledPages {
  readonly #builder: PageBuilder
  /** by page, then by the last block above each place at which more blocks were needed */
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

  /** The pages to be filled again, as enough blocks are drawn by now. `hasMore`: further ones will be. */
  *findSettled(hasMore: boolean): Generator<number, void> {
    for (const [page, places] of this.#places) {
      // All places on a page wait for about the same blocks: while more will be drawn, asking for the last one is enough.
      const asked = [...places].slice(hasMore ? -1 : 0)
      if (asked.some(([last, isKnown]) => this.#isSettled(page, last, isKnown))) yield page
    }
  }

  #isSettled(page: number, last: Element | undefined, isKnown: IsKnown): boolean {
    const container = this.#builder.getContainer(page)
    // The place is gone: the block above it has left the page.
    if (last && last.parentElement !== container) return true
    const next = last ? last.nextElementSibling : container.firstElementChild
    return isKnown(() => this.#builder.blocksFrom(next, page))
  }
}
