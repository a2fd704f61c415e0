/** What a record holds: every attribute, null where it says nothing. */
export type StyleValues = Readonly<Record<string, unknown>>

/**
 * One part of a cell's look. Records are filled while they are new; once in a table of the style
 * manager they never change, for many styles share them.
 */
export abstract class StyleRecord<Values extends object> {
  /** The attributes in the order in which they are written. */
  abstract readonly attrs: readonly (keyof Values & string)[]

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

  /** Takes over the attributes that the source has, null included. */
  assign(source: Partial<Values> | null | undefined): this {
    const values = this.#values
    for (const name of this.attrs) {
      const value = source?.[name]
      if (value !== undefined) values[name] = value
    }
    return this
  }

  /** Clears each attribute that the source names, unless its value there is another one. */
  remove(source: { readonly [Name in keyof Values]?: Values[Name] | undefined }): this {
    const values = this.#values
    for (const name of this.attrs) {
      if (!(name in source)) continue
      const value = source[name]
      if (value === undefined || value === values[name]) Reflect.set(this, name, null)
    }
    return this
  }

  clone(): this {
    const copy = new (this.constructor as new () => this)()
    return copy.assign(this.#values)
  }

  equals(other: StyleRecord<Values>): boolean {
    return this.toKey() === other.toKey()
  }

  /** Equal records, and only these, have the same one. */
  toKey(): string {
    return JSON.stringify(this.attrs.map(name => this.#values[name]))
  }

  toJSON(): Partial<Values> {
    const json: Partial<Values> = {}
    for (const name of this.attrs) {
      const value = this.#values[name]
      if (value !== null) json[name] = value
    }
    return json
  }

  get #values(): Values {
    return this as unknown as Values
  }
}
