import { cloneDeep, isEqual } from 'es-toolkit'
import { type FieldInfo, memberOf, type TableRow } from '../table-types.ts'
import type { RowKeys } from './row-keys.ts'

type Members = Record<string, unknown>

interface SavedRow {
  readonly key: unknown
  /** without the members that are the table's business */
  readonly data: Members
  /** kept by reference: options aren't edited */
  readonly info: unknown
}

/**
 * The rows as they were, to tell what has changed since and to bring it back. Rows are found by
 * their keys, as sorting moves them by values that may have changed.
 */
export class RowSnapshot {
  readonly #fields: FieldInfo
  readonly #keys: RowKeys
  readonly #saved: readonly SavedRow[]
  #byKey: ReadonlyMap<unknown, SavedRow> | undefined
  /** The rows in whose order the saved ones stand; undefined for that in which they were saved. */
  #leader: readonly TableRow[] | undefined
  #ordered: readonly SavedRow[] | undefined

  constructor(rows: readonly TableRow[], fields: FieldInfo, keys: RowKeys) {
    this.#fields = fields
    this.#keys = keys
    this.#saved = rows.map(row => ({
      key: memberOf(row, fields.rowKey),
      data: copyMembers(pureRow(row, fields)),
      info: memberOf(row, fields.rowInfo),
    }))
  }

  /** Sorting is no change: the saved rows take the order of the sorted ones. */
  follow(sorted: readonly TableRow[]): void {
    this.#leader = sorted
    this.#ordered = undefined
  }

  dataOf(row: TableRow): Readonly<Members> | undefined {
    return this.#find(memberOf(row, this.#fields.rowKey))?.data
  }

  isDirty(rows: readonly TableRow[]): boolean {
    const saved = this.#inOrder()
    if (rows.length !== saved.length) return true
    return saved.some(({ data }, place) => !this.#isSame(rows[place], data))
  }

  /** What has become of the changed rows, in order; undefined for one that is gone. */
  dirtyRows(rows: readonly TableRow[]): (Members | undefined)[] {
    const current = new Map(rows.map(row => [memberOf(row, this.#fields.rowKey), row]))
    const changed: (Members | undefined)[] = []
    for (const { key, data } of this.#inOrder()) {
      const row = current.get(key)
      if (!this.#isSame(row, data)) changed.push(row && pureRow(row, this.#fields))
    }
    return changed
  }

  /** All rows as they were. */
  restore(): TableRow[] {
    return this.#inOrder().map(saved => this.#copyOf(saved))
  }

  /** Copies of the current rows, in which the rows with these ids are as they were saved. */
  restoreSome(rows: readonly TableRow[], ids: readonly unknown[]): TableRow[] {
    const { itemKey, rowKey, rowInfo } = this.#fields
    const known = new Set(ids)
    return rows.map(row => {
      const key = memberOf(row, rowKey)
      const saved = this.#find(key)
      if (saved && known.has(saved.data[itemKey])) return this.#copyOf(saved)
      return this.#copyOf({ key, data: pureRow(row, this.#fields), info: memberOf(row, rowInfo) })
    })
  }

  #copyOf({ key, data, info }: SavedRow): TableRow {
    const copy = copyMembers(data)
    if (info !== undefined) copy[this.#fields.rowInfo] = info
    this.#keys.passOn(copy, key)
    return copy
  }

  #find(key: unknown): SavedRow | undefined {
    this.#byKey ??= new Map(this.#saved.map(saved => [saved.key, saved]))
    return this.#byKey.get(key)
  }

  /** The saved rows in the order of the leading ones. Those that aren't among these any more come last. */
  #inOrder(): readonly SavedRow[] {
    if (!this.#leader) return this.#saved
    if (this.#ordered) return this.#ordered
    const found = this.#leader.flatMap(row => this.#find(memberOf(row, this.#fields.rowKey)) ?? [])
    const placed = new Set(found)
    this.#ordered = [...placed, ...this.#saved.filter(saved => !placed.has(saved))]
    return this.#ordered
  }

  #isSame(row: TableRow | undefined, data: Members): boolean {
    if (!row) return false
    const { rowKey, rowInfo } = this.#fields
    let members = 0
    for (const name of Object.keys(row)) {
      if (name === rowKey || name === rowInfo) continue
      members += 1
      const value = memberOf(row, name)
      if (!Object.is(value, data[name]) && !isEqual(value, data[name])) return false
    }
    return members === Object.keys(data).length
  }
}

/** The row without what the table keeps in it. */
export function pureRow(row: TableRow, { rowKey, rowInfo }: FieldInfo): Members {
  const { [rowKey]: _key, [rowInfo]: _info, ...data } = row as Members
  return data
}

/** Most members are plain values, which need no copy of their own. */
function copyMembers(data: Members): Members {
  const copy = { ...data }
  for (const name of Object.keys(copy)) {
    const value = copy[name]
    if (typeof value === 'object' && value !== null) copy[name] = cloneDeep(value)
  }
  return copy
}
