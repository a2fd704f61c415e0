/** How many elements the text on each page has; 0 for pages at rest. */
export class ElementCounts {
  readonly #counts: number[] = []
  #total = 0

  /** of the text on all pages */
  get total(): number {
    return this.#total
  }

  get pageCount(): number {
    return this.#counts.length
  }

  /** undefined for a page that hasn't been counted */
  of(page: number): number | undefined {
    return this.#counts[page]
  }

  /** on both pages and those between them */
  between(first: number, last: number): number {
    return this.#counts.slice(first, last + 1).reduce((sum, count) => sum + count, 0)
  }

  set(page: number, count: number): void {
    this.#total += count - (this.#counts[page] ?? 0)
    this.#counts[page] = count
  }

  /** The document has no more pages than this. */
  keepFirst(pageCount: number): void {
    while (this.#counts.length > pageCount) this.#total -= this.#counts.pop()!
  }
}
