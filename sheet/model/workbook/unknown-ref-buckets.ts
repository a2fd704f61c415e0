/** What waits for a sheet that doesn't exist, by the name that it asked for. */
export class UnknownRefBuckets<Item extends object> {
  readonly #buckets = new Map<string, Item[]>()
  readonly #names = new WeakMap<Item, string>()

  getByName(sheetName: string): readonly Item[] {
    return this.#buckets.get(sheetName) ?? []
  }

  addItem(sheetName: string, item: Item): void {
    const items = this.#buckets.get(sheetName)
    if (items) items.push(item)
    else this.#buckets.set(sheetName, [item])
    this.#names.set(item, sheetName)
  }

  removeItem(item: Item): void {
    const name = this.#names.get(item)
    const items = name === undefined ? undefined : this.#buckets.get(name)
    const index = items?.indexOf(item) ?? -1
    if (index !== -1) items!.splice(index, 1)
  }

  index(sheetName: string, item: Item): number {
    return this.getByName(sheetName).indexOf(item)
  }

  removeBucket(sheetName: string): void {
    this.#buckets.delete(sheetName)
  }
}
