/** The kinds of selections by the names that stand for them in JSON. */
export class KindRegistry<Kind extends { selectionName: string }> {
  readonly #baseName: string
  readonly #kinds = new Map<string, Kind>()

  /** Messages name the class that all of the kinds extend. */
  constructor(baseName: string) {
    this.#baseName = baseName
  }

  register<K extends Kind>(name: string, kind: K): K {
    if (this.#kinds.has(name)) {
      throw new RangeError(`Duplicate use of ${this.#baseName} JSON name ${name}.`)
    }
    this.#kinds.set(name, kind)
    kind.selectionName = name
    return kind
  }

  get(name: string): Kind | undefined {
    return this.#kinds.get(name)
  }

  require(name: string): Kind {
    const kind = this.#kinds.get(name)
    if (!kind) throw new RangeError(`No ${this.#baseName} is named ${name}.`)
    return kind
  }
}
