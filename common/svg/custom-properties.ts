/**
 * Custom properties as they are at one element of a drawing. One that an element sets holds for this element and all within, so
 * `within` has to be around all that is done with these.
 */
export class CustomProperties {
  readonly #values: Map<string, string>
  /** what the open elements have changed, with the values from before: undefined for new ones */
  readonly #changes: (readonly [name: string, before: string | undefined])[] = []

  /** `usual` holds where no element around sets them. */
  constructor(usual: ReadonlyMap<string, string>) {
    this.#values = new Map(usual)
  }

  get values(): ReadonlyMap<string, string> {
    return this.#values
  }

  set(name: string, value: string): void {
    this.#changes.push([name, this.#values.get(name)])
    this.#values.set(name, value)
  }

  /** Takes back in the end whatever `read` sets. */
  within<T>(read: () => T): T {
    const count = this.#changes.length
    const result = read()
    while (this.#changes.length > count) {
      const [name, before] = this.#changes.pop()!
      if (before === undefined) this.#values.delete(name)
      else this.#values.set(name, before)
    }
    return result
  }
}
