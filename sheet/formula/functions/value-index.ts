/** Values with the same key count as alike. That of a text is the text in lower case, for instance. */
export type IndexKey = number | string | boolean

/** A list that is read as far as it is asked for. */
export interface ValueList {
  getLength(): number
  getValue(at: number): unknown
}

/** Finds where values stand. It reads no further than a search from the first value on would. */
export class ValueIndex {
  readonly #getKey: (value: unknown) => IndexKey | undefined
  /** The last place of each key. */
  readonly #places = new Map<IndexKey, number>()
  /** For each place the next one of the same key; after the last comes the first. */
  readonly #next: number[] = []

  /** Values without a key are never found. */
  constructor(getKey: (value: unknown) => IndexKey | undefined) {
    this.#getKey = getKey
  }

  /** -1 when there is none. */
  findFirst(key: IndexKey, values: ValueList): number {
    const length = values.getLength()
    let last = this.#places.get(key)
    while (last === undefined && this.#next.length < length) {
      this.#readNext(values)
      last = this.#places.get(key)
    }
    return last === undefined ? -1 : this.#next[last]!
  }

  findAll(key: IndexKey, values: ValueList): number[] {
    const length = values.getLength()
    while (this.#next.length < length) this.#readNext(values)
    const last = this.#places.get(key)
    if (last === undefined) return []
    const places = []
    let at = last
    do {
      at = this.#next[at]!
      places.push(at)
    } while (at !== last)
    return places
  }

  #readNext(values: ValueList): void {
    const at = this.#next.length
    const key = this.#getKey(values.getValue(at))
    // To get the value, a formula may have been evaluated that searches this list, too, and has read this place by now.
    if (this.#next.length !== at) return
    const last = key === undefined ? undefined : this.#places.get(key)
    this.#next.push(last === undefined ? at : this.#next[last]!)
    if (last !== undefined) this.#next[last] = at
    if (key !== undefined) this.#places.set(key, at)
  }
}
