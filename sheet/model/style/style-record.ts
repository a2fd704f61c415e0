import { TableEntry } from './style-table.ts'

/** One part of a cell's look. Every attribute is there, null where the record says nothing. */
export abstract class StyleRecord<Values extends object> extends TableEntry {
  /** The fields that the kind declares, in their order. */
  get attrs(): (keyof Values & string)[] {
    return Object.keys(this) as (keyof Values & string)[]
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

  /** Clears the attributes that have the same value in the source, and those that it names as undefined. */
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
