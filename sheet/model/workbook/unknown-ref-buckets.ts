/**
 * Formulas, or charts and rules with formulas, that name a sheet which doesn't exist. They are found by that name, in
 * any letter case, when such a sheet is added.
 */
export class UnknownRefBuckets<Item extends object> {
  /** Sets, since while the first sheet loads there may be thousands of formulas, which are removed one by one. */
  readonly #buckets = new Map<string, Set<Item>>()
  readonly #names = new WeakMap<Item, string[]>()

  getByName(sheetName: string): readonly Item[] {
    return [...(this.#buckets.get(sheetName.toLowerCase()) ?? [])]
  }

  addItem(sheetName: string, item: Item): void {
    const name = sheetName.toLowerCase()
    const items = this.#buckets.get(name) ?? new Set()
    if (items.has(item)) return
    this.#buckets.set(name, items.add(item))
    const names = this.#names.get(item)
    if (names) names.push(name)
    else this.#names.set(item, [name])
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
