/** Never changes once it is in a table, for many refer to it by its index there. */
export abstract class TableEntry {
  #index: number | null = null

  getIndex(): number | null {
    return this.#index
  }

  setIndex(index: number): void {
    this.#index = index
  }

  isDefault(): boolean {
    return this.#index === 0
  }

  equals(other: this): boolean {
    return this.toKey() === other.toKey()
  }

  /** Equal entries, and only these, have the same one. */
  abstract toKey(): string
}

/** Entries by number. A table only grows, so a number stays valid for good. */
export class StyleTable<Entry extends TableEntry, Json> {
  readonly entries: Entry[] = []
  readonly #create: (json: Json) => Entry
  readonly #onAdded: () => void
  /** The first entry of each kind: a file may bring several that are equal. */
  readonly #firstByKey = new Map<string, number>()

  constructor(create: (json: Json) => Entry, onAdded: () => void = () => {}) {
    this.#create = create
    this.#onAdded = onAdded
  }

  /** Numbers that a damaged file makes up show the default, which every table begins with. */
  get(index: number): Entry {
    return this.entries[index] ?? this.entries[0]!
  }

  /** Makes an entry that isn't in the table yet. */
  create(json: Json): Entry {
    return this.#create(json)
  }

  /** The index of an equal entry. Where there is none, the given one joins the table. */
  add(entry: Entry): number {
    const known = this.#firstByKey.get(entry.toKey())
    if (known !== undefined) return known
    const index = this.append(entry)
    this.#onAdded()
    return index
  }

  /** Joins the table even where an equal entry exists, and tells nobody. */
  append(entry: Entry): number {
    const index = this.entries.length
    entry.setIndex(index)
    this.entries.push(entry)
    const key = entry.toKey()
    if (!this.#firstByKey.has(key)) this.#firstByKey.set(key, index)
    return index
  }

  /** Whether the other table has all entries of this one, at the same places. */
  isExtendedBy(other: StyleTable<Entry, Json>): boolean {
    return this.entries.every((entry, index) => other.entries[index]?.toKey() === entry.toKey())
  }
}
