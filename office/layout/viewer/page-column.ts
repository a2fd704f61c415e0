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
    let low = 0
    let high = ends.length
    while (low < high) {
      const middle = (low + high) >> 1
      if (this.#endOf(middle) + (middle + 1) * gap < height) low = middle + 1
      else high = middle
    }
    if (low === ends.length) return low
    const top = this.#endOf(low - 1) + low * gap
    return low + (height - top) / (this.#endOf(low) - this.#endOf(low - 1) + gap)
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
