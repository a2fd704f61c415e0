/** What waits for a sheet that doesn't exist, by the name that it asked for, in whatever letters. */
export class UnknownRefBuckets<Item extends object> {
  /** While the first sheet loads, all its formulas that read others are here: sets let them leave fast. */
  readonly #buckets = new Map<string, Set<Item>>()
  readonly #names = new WeakMap<Item, readonly string[]>()

  getByName(sheetName: string): readonly Item[] {
    return [...(this.#buckets.get(sheetName.toLowerCase()) ?? [])]
  }

  addItem(sheetName: string, item: Item): void {
    const name = sheetName.toLowerCase()
    const items = this.#buckets.get(name)
    if (items) items.add(item)
    else this.#buckets.set(name, new Set([item]))
    const names = this.#names.get(item) ?? []
    if (!names.includes(name)) this.#names.set(item, [...names, name])
  }

  removeItem(item: Item): void {
    for (const name of this.#names.get(item) ?? []) this.#buckets.get(name)?.delete(item)
    this.#names.delete(item)
  }

  index(sheetName: string, item: Item): number {
    return this.getByName(sheetName).indexOf(item)
  }

  removeBucket(sheetName: string): void {
    this.#buckets.delete(sheetName.toLowerCase())
  }
}
