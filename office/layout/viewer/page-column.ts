import { partitionPoint } from '#common/partition-point.ts'

/** Pages of several sizes on the screen, one below the other. All lengths are px there. */
export class PageColumn {
  /** where each page ends, without the gaps between them */
  #ends: number[] | undefined
  readonly #listHeights: () => readonly number[]

  constructor(listHeights: () => readonly number[]) {
    this.#listHeights = listHeights
  }

  /** Some pages have other heights than before. */
  forget(): void {
    this.#ends = undefined
  }

  /** From the top of the first page over so many pages, 1.5 for half of the second one, with a gap below each. */
  heightOf(pages: number, gap: number): number {
    const index = Math.floor(pages)
    const top = this.#endOf(index - 1) + index * gap
    return top + (pages - index) * (this.#endOf(index) - this.#endOf(index - 1) + gap)
  }

  /** The same the other way round: how many pages that height takes. */
  pagesIn(height: number, gap: number): number {
    const ends = this.#list()
    const index = partitionPoint(ends, (end, at) => end + (at + 1) * gap < height)
    if (index === ends.length) return index
    const top = this.#endOf(index - 1) + index * gap
    return index + (height - top) / (this.#endOf(index) - this.#endOf(index - 1) + gap)
  }

  #endOf(index: number): number {
    const ends = this.#list()
    return ends[Math.min(index, ends.length - 1)] ?? 0
  }

  #list(): readonly number[] {
    if (this.#ends) return this.#ends
    let end = 0
    this.#ends = this.#listHeights().map(height => {
      end += height
      return end
    })
    return this.#ends
  }
}
