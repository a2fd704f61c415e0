/** What waits for a sheet that doesn't exist, by the name that it asked for. */
export class UnknownRefBuckets<Item extends object> {
  /** While the first sheet loads, all its formulas that read others are here: sets let them leave fast. */
  readonly #buckets = new Map<string, Set<Item>>()
  readonly #names = new WeakMap<Item, readonly string[]>()

  getByName(sheetName: string): readonly Item[] {
    return [...(this.#buckets.get(sheetName) ?? [])]
  }

  addItem(sheetName: string, item: Item): void {
    const items = this.#buckets.get(sheetName)
    if (items) items.add(item)
    else this.#buckets.set(sheetName, new Set([item]))
    const names = this.#names.get(item) ?? []
    if (!names.includes(sheetName)) this.#names.set(item, [...names, sheetName])
  }

  removeItem(item: Item): void {
    for (const name of this.#names.get(item) ?? []) this.#buckets.get(name)?.delete(item)
    this.#names.delete(item)
  }

  index(sheetName: string, item: Item): number {
    return this.getByName(sheetName).indexOf(item)
  }

  removeBucket(sheetName: string): void {
    this.#buckets.delete(sheetName)
  }
}
