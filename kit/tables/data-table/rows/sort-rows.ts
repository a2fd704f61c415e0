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

function comparable(value: unknown): Comparable {
  if (typeof value === 'string' || typeof value === 'boolean') return value
  const number = value instanceof Date ? value.getTime() : value
  if (typeof number === 'number') return Number.isNaN(number) ? undefined : number
  return typeof value === 'bigint' ? Number(value) : undefined
}

const ranks = { boolean: 0, number: 1, string: 2, undefined: 3 }

/** Keys of different kinds have an order too, or the result would depend on where they stood. */
function compare(a: Comparable, b: Comparable): number {
  if (a === b) return 0
  const [kindOfA, kindOfB] = [typeof a, typeof b] as (keyof typeof ranks)[]
  if (kindOfA !== kindOfB) return ranks[kindOfA!] - ranks[kindOfB!]
  return a! < b! ? -1 : 1
}
