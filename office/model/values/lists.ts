/**
 * The items of all the lists. Of two lists, the second adds what the first doesn't have, and repeats within a list
 * stay: this usual case does without a set. Of three and more, each item comes once.
 */
export function unionArrays<T>(...lists: readonly (readonly T[] | null | undefined)[]): T[] {
  const filled = lists.filter(list => list != null).filter(list => list.length > 0)
  const [first = [], second = []] = filled
  if (filled.length > 2) return [...new Set(filled.flat())]
  return [...first, ...second.filter(item => !first.includes(item))]
}

/** Shortens the list itself by the null and absent entries at its end. */
export function trimTrailingNulls<T extends unknown[]>(list: T): T {
  let { length } = list
  while (length > 0 && list[length - 1] == null) length--
  list.length = length
  return list
}

/**
 * The list with each element changed: the same object when no element differs, else a new one without
 * the empty elements at its end. A result of nothing counts as null.
 */
export function changeElements(
  list: readonly unknown[],
  change: (element: unknown) => unknown,
): readonly unknown[] {
  let changed: unknown[] | undefined
  for (let i = 0; i < list.length; i++) {
    const result = change(list[i]) ?? null
    if (result === (list[i] ?? null)) continue
    changed ??= [...list]
    changed[i] = result
  }
  return changed ? trimTrailingNulls(changed) : list
}

/** A whole index from 0 to the count; a negative one counts from the end. */
export function normalizeIndex(index: unknown, count: number): number {
  if (typeof index !== 'number' || Number.isNaN(index)) return 0
  const place = index < 0 ? count + Math.trunc(index) : Math.floor(index)
  return Math.min(Math.max(place, 0), count)
}
