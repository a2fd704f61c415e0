import type { Node } from '#office/model/nodes/node.ts'
import type { Obstacle } from '../lines/room-beside.ts'

/** What a drawing keeps free of text; px from the top of the page's content. */
export interface TextFreeArea extends Obstacle {
  /** where the drawing itself is */
  readonly drawing: Obstacle
}

/** More drawings at the same height lie over the text. */
const mostAtOnce = 100

/** The areas of the drawings on one page, or in one cell, each with the paragraph that brings it along. */
export class TextFreeAreas {
  readonly #byParagraph = new Map<Node, readonly TextFreeArea[]>()
  /** Sorted by their lower ends: whoever asks from the top on never meets those that are above. */
  readonly #areas: TextFreeArea[] = []

  set(paragraph: Node, areas: readonly TextFreeArea[]): void {
    this.delete(paragraph)
    this.#byParagraph.set(paragraph, areas)
    for (const area of areas) this.#areas.splice(this.#findBelow(area.bottom), 0, area)
  }

  delete(paragraph: Node): void {
    for (const area of this.#byParagraph.get(paragraph) ?? []) {
      this.#areas.splice(this.#areas.lastIndexOf(area), 1)
    }
    this.#byParagraph.delete(paragraph)
  }

  /** Forgets those of all other paragraphs. */
  keep(paragraphs: { has(paragraph: Node): boolean }): void {
    for (const paragraph of [...this.#byParagraph.keys()]) {
      if (!paragraphs.has(paragraph)) this.delete(paragraph)
    }
  }

  /** Those that a block at `top` may meet. */
  below(top: number): TextFreeArea[] {
    const first = this.#findBelow(top)
    return this.#areas.slice(first, first + mostAtOnce)
  }

  /** The lower end of the lowest; 0 without any. */
  get bottom(): number {
    return Math.max(0, this.#areas.at(-1)?.bottom ?? 0)
  }

  /** The first that ends below the place. */
  #findBelow(place: number): number {
    let low = 0
    let high = this.#areas.length
    while (low < high) {
      const middle = (low + high) >> 1
      if (this.#areas[middle]!.bottom > place) high = middle
      else low = middle + 1
    }
    return low
  }
}
