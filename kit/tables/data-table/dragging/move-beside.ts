/** A copy in which some items stand beside another one, in their own order. */
export function moveBeside<T>(
  items: readonly T[],
  moved: readonly T[],
  landing: T | undefined,
  side: 'before' | 'after',
): T[] {
  const movedSet = new Set(moved)
  const rest = items.filter(item => !movedSet.has(item))
  const place = landing === undefined ? -1 : rest.indexOf(landing)
  // Without a place to land at, the end is meant.
  const index = place < 0 ? rest.length : place + (side === 'after' ? 1 : 0)
  return [...rest.slice(0, index), ...moved, ...rest.slice(index)]
}
