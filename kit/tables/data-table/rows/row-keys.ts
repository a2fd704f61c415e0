import { uuid } from '#kit/core/fresh-id.ts'
import { type FieldInfo, memberOf, type TableRow } from '../table-types.ts'

/**
 * Gives every row a key that lasts: the caller's id, else one that belongs to this very record. A
 * caller's copy of a record is another row.
 */
export class RowKeys {
  readonly #fields: FieldInfo
  readonly #ownKeys = new WeakMap<TableRow, string>()

  constructor(fields: FieldInfo) {
    this.#fields = fields
  }

  /** Writes the key where the table and its callers read it. */
  write(row: TableRow): void {
    const id = memberOf(row, this.#fields.itemKey)
    const isEmpty = id === undefined || id === null || id === ''
    Reflect.set(row, this.#fields.rowKey, isEmpty ? this.#ownKeyOf(row) : id)
  }

  /** Lets a copy that the table hands out come back as the same row. */
  passOn(copy: TableRow, key: unknown): void {
    if (typeof key === 'string') this.#ownKeys.set(copy, key)
  }

  #ownKeyOf(row: TableRow): string {
    const known = this.#ownKeys.get(row)
    if (known) return known
    const key = uuid()
    this.#ownKeys.set(row, key)
    return key
  }
}
