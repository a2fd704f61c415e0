import { isError } from '../../../syntax/error-values.ts'
import { getRank } from '../../evaluate/comparator.ts'

/** What items are sorted by. The second key of an item only matters beside others with the same first one, and so on. */
export interface SortKeys {
  readonly itemCount: number
  readonly keyCount: number
  getKey(item: number, key: number): unknown
  isAscending(key: number): boolean
  /** Called before each comparison. What it throws ends the sorting. */
  onCompare?(): void
}

/** For each item its new place. What is empty comes last in either direction. */
export function getSortOrder(keys: SortKeys, collator: Intl.Collator): number[] {
  const items = Array.from({ length: keys.itemCount }, (_, item) => item)
  items.sort((i, j) => compareItems(i, j, keys, collator))
  const places = new Array<number>(items.length)
  for (const [place, item] of items.entries()) places[item] = place
  return places
}

/** 0 for what is empty. Errors come after all other kinds. */
function getKind(value: unknown): number {
  return isError(value) ? Number.POSITIVE_INFINITY : getRank(value)
}

function compareItems(i: number, j: number, keys: SortKeys, collator: Intl.Collator): number {
  keys.onCompare?.()
  for (let key = 0; key < keys.keyCount; key++) {
    const a = keys.getKey(i, key)
    const b = keys.getKey(j, key)
    const kindA = getKind(a)
    const kindB = getKind(b)
    if (a === b || (kindA === 0 && kindB === 0)) continue
    if (kindA === 0) return 1
    if (kindB === 0) return -1
    const order = kindA === kindB ? compareAlike(a, b, collator) : kindA - kindB
    return keys.isAscending(key) ? order : -order
  }
  return 0
}

function compareAlike(a: unknown, b: unknown, collator: Intl.Collator): number {
  if (typeof a === 'string') return collator.compare(a, b as string)
  return isError(a) ? 0 : Number(a) - Number(b)
}
