import type { Node } from '#office/model/nodes/node.ts'
import type { Obstacle } from '../lines/room-beside.ts'

/** What a drawing keeps free of text; px from the top of the page's content. */
export interface TextFreeArea extends Obstacle {
  /** whatever stands above it */
  readonly isOnPage: boolean
  /** where the paragraph stands that brings it along; 0 where that doesn't matter */
  readonly paragraphTop: number
}

/** More drawings at the same height lie over the text. */
const mostAtOnce = 100

/** The areas of the drawings on one page, or in one cell, each with the paragraph that brings it along. */
export class TextFreeAreas {
  readonly #byParagraph = new Map<Node, readonly TextFreeArea[]>()
  /** Sorted by their lower ends: whoever asks from the top on never meets those that are above. */
  readonly #areas: { readonly area: TextFreeArea; readonly paragraph: Node }[] = []

  has(paragraph: Node): boolean {
    return this.#byParagraph.has(paragraph)
  }

  set(paragraph: Node, areas: readonly TextFreeArea[]): void {
    this.delete(paragraph)
    this.#byParagraph.set(paragraph, areas)
    for (const area of areas)
      this.#areas.splice(this.#findBelow(area.bottom), 0, { area, paragraph })
  }

  delete(paragraph: Node): void {
    for (const area of this.#byParagraph.get(paragraph) ?? []) {
      const index = this.#areas.findLastIndex(each => each.area === area)
      this.#areas.splice(index, 1)
    }
    this.#byParagraph.delete(paragraph)
  }

  /** Those that a block at `top` may meet, without what only the paragraph's own lines know of. */
  below(top: number, paragraph: Node): TextFreeArea[] {
    const met: TextFreeArea[] = []
    for (let at = this.#findBelow(top); at < this.#areas.length && met.length < mostAtOnce; at++) {
      const each = this.#areas[at]!
      if (each.paragraph !== paragraph || each.area.isOnPage) met.push(each.area)
    }
    return met
  }

  /** The lower end of the lowest; 0 without any. */
  get bottom(): number {
    return Math.max(0, this.#areas.at(-1)?.area.bottom ?? 0)
  }

  /** The first that ends below the place. */
  #findBelow(place: number): number {
    let low = 0
    let high = this.#areas.length
    while (low < high) {
      const middle = (low + high) >> 1
      if (this.#areas[middle]!.area.bottom > place) high = middle
      else low = middle + 1
    }
    return low
  }
}
