import { partitionPoint } from '#common/partition-point.ts'
import type { Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'

/** What a drawing keeps free of text; px from the top of the page's content. */
export interface PlacedObstacle extends Obstacle {
  /** where the drawing itself is */
  readonly drawing: Obstacle
  /** It belongs to the page's header or footer. */
  readonly isOfPage: boolean
}

/** Text keeps clear of so many obstacles at the same height. Further ones lie over it. */
const mostAtOnce = 100

/**
 * The obstacles of the drawings on one page, or in one cell, each with the paragraph that brings it along. Those of its
 * header and footer have none.
 */
export class PlacedObstacles {
  readonly #byParagraph = new Map<Node | undefined, readonly PlacedObstacle[]>()
  /** Sorted by their lower ends: whoever asks from the top on never meets those that are above. */
  readonly #obstacles: PlacedObstacle[] = []

  set(paragraph: Node | undefined, obstacles: readonly PlacedObstacle[]): void {
    this.delete(paragraph)
    this.#byParagraph.set(paragraph, obstacles)
    for (const obstacle of obstacles)
      this.#obstacles.splice(this.#findBelow(obstacle.bottom), 0, obstacle)
  }

  delete(paragraph: Node | undefined): void {
    for (const obstacle of this.#byParagraph.get(paragraph) ?? []) {
      this.#obstacles.splice(this.#obstacles.lastIndexOf(obstacle), 1)
    }
    this.#byParagraph.delete(paragraph)
  }

  /** Forgets those of all other paragraphs. */
  keep(paragraphs: { has(paragraph: Node): boolean }): void {
    for (const paragraph of [...this.#byParagraph.keys()]) {
      if (paragraph && !paragraphs.has(paragraph)) this.delete(paragraph)
    }
  }

  /** The obstacles that a block at `top` may meet. */
  below(top: number): PlacedObstacle[] {
    const first = this.#findBelow(top)
    return this.#obstacles.slice(first, first + mostAtOnce)
  }

  /** The lower end of the lowest; 0 without any. */
  get bottom(): number {
    return Math.max(0, this.#obstacles.at(-1)?.bottom ?? 0)
  }

  /** The first that ends below the place. */
  #findBelow(place: number): number {
    return partitionPoint(this.#obstacles, ({ bottom }) => bottom <= place)
  }
}
