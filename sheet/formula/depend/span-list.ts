/** Entries, each for a span of rows or columns. The numbers lie apart from the entries, which makes the search fast. */
export class SpanList<Entry> {
  readonly #firsts: number[] = []
  readonly #lasts: number[] = []
  readonly #entries: Entry[] = []

  add(first: number, last: number, entry: Entry): void {
    this.#firsts.push(first)
    this.#lasts.push(last)
    this.#entries.push(entry)
  }

  forEachAt(line: number, visit: (entry: Entry) => void): void {
    // Entries that are added during the visit don't take part.
    const { length } = this.#entries
    for (let at = 0; at < length; at++) {
      if (this.#firsts[at]! <= line && line <= this.#lasts[at]!) visit(this.#entries[at]!)
    }
  }
}
