/**
 * Formulas, or charts and rules with formulas, that name a sheet which doesn't exist. They are found by that name, in
 * any letter case, when such a sheet is added.
 */
export class UnknownRefBuckets<Item extends object> {
  /** Sets, since while the first sheet loads there may be thousands of formulas, which are removed one by one. */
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
