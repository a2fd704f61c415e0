import type { SortOrder } from '../table-types.ts'

/** What an item is sorted by. */
export interface SortKey {
  readonly value: unknown
  /** In ascending order these come before all others, whatever their value. */
  readonly leads?: boolean
}

/**
 * A sorted copy; equal items keep their order. Each key is read once, as it may take a function of
 * the caller's to make it.
 */
export function sortByKey<T>(
  items: readonly T[],
  order: SortOrder,
  keyOf: (item: T, index: number) => SortKey,
): T[] {
  const keys = items.map(keyOf)
  const values = keys.map(({ value }) => comparable(value))
  const leads = keys.some(key => key.leads)
    ? (index: number) => (keys[index]?.leads ? 0 : 1)
    : undefined
  const sign = order === 'ASC' ? 1 : -1
  const indexes = items.map((_, index) => index)
  indexes.sort((a, b) => {
    const byLead = leads ? leads(a) - leads(b) : 0
    return sign * (byLead || compare(values[a], values[b]))
  })
  return indexes.map(index => items[index] as T)
}

type Comparable = boolean | number | string | undefined

/** Undefined for what has no order, such as objects and missing values */
function comparable(value: unknown): Comparable {
  if (typeof value === 'string' || typeof value === 'boolean') return value
  const number = value instanceof Date ? value.getTime() : value
  if (typeof number === 'number') return Number.isNaN(number) ? undefined : number
  return typeof value === 'bigint' ? Number(value) : undefined
}

/** Values of different types have this order, or the result would depend on where they stood before. */
const types = ['boolean', 'number', 'string', 'undefined']

function compare(a: Comparable, b: Comparable): number {
  if (a === b) return 0
  if (a === undefined || b === undefined || typeof a !== typeof b) {
    return types.indexOf(typeof a) - types.indexOf(typeof b)
  }
  return a < b ? -1 : 1
}
