import { toRaw } from 'vue'
import { uuid } from '#kit/core/fresh-id.ts'

interface Row {
  readonly item: unknown
  readonly key: string
}

/**
 * Names the rows of a list whose owner gives a new one for every change, so that a row keeps its
 * state while others come and go, and while its own item is replaced by a changed copy.
 */
export class RowKeys {
  #rows: readonly Row[] = []
  #leaving: Row | undefined

  /** Keys of the items, in their order. */
  follow(items: readonly unknown[]): readonly string[] {
    this.#rows = matchRows(this.#before(items.length), items.map(toRaw))
    return this.#rows.map(row => row.key)
  }

  /** Tells which row the owner is asked to remove: other rows may have an equal item. */
  expectRemoval(index: number): void {
    this.#leaving = this.#rows[index]
  }

  /** All rows begin anew. */
  reset(): void {
    this.#rows = []
  }

  #before(length: number): readonly Row[] {
    const leaving = this.#leaving
    // It may stay after all: the owner decides.
    this.#leaving = undefined
    return length < this.#rows.length ? this.#rows.filter(row => row !== leaving) : this.#rows
  }
}

/**
 * Rows at both ends whose items are the same stay. Between them a record that has moved takes its row
 * along, and any other item takes the row that stood in its place, if that is free.
 */
function matchRows(before: readonly Row[], items: readonly unknown[]): readonly Row[] {
  const shorter = Math.min(before.length, items.length)
  let start = 0
  while (start < shorter && before[start]?.item === items[start]) start++
  let end = 0
  while (end < shorter - start && before.at(-1 - end)?.item === items.at(-1 - end)) end++

  const changed = items.slice(start, items.length - end)
  const free = before.slice(start, before.length - end)
  const records = new Set<unknown>(changed.filter(item => typeof item === 'object'))
  const moved = new Map<unknown, Row>(
    free.filter(row => records.has(row.item)).map(row => [row.item, row]),
  )
  const middle = changed.map((item, i) => {
    const place = free[i]
    const row = moved.get(item) ?? (place && !records.has(place.item) ? place : undefined)
    moved.delete(item)
    return { item, key: row?.key ?? uuid() }
  })
  return [...before.slice(0, start), ...middle, ...before.slice(before.length - end)]
}
