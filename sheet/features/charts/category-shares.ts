/** Shows values as their percentage of what all series have in the same category. Sums are kept: new cells take a new one. */
export class CategoryShares {
  readonly #listValues: (category: number) => readonly unknown[]
  readonly #sums = new Map<number, number>()

  /** `listValues` gives what the series have in a category. */
  constructor(listValues: (category: number) => readonly unknown[]) {
    this.#listValues = listValues
  }

  /** With two decimals */
  toPercentage(value: number, category: number): number {
    const sum = this.#sumOf(category)
    return sum ? Math.round((value / sum) * 1e4) / 100 : 0
  }

  #sumOf(category: number): number {
    let sum = this.#sums.get(category)
    if (sum === undefined) {
      sum = 0
      for (const value of this.#listValues(category)) {
        if (typeof value === 'number') sum += Math.abs(value)
      }
      this.#sums.set(category, sum)
    }
    return sum
  }
}
