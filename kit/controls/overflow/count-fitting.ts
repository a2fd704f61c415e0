/**
 * How many of the widths, from the first on, have room side by side if nothing else takes any. Saves
 * the lists that shrink step by step the steps that can't be the last.
 */
export function countFitting(widths: readonly number[], room: number): number {
  let used = 0
  const firstTooMany = widths.findIndex(width => {
    used += width
    return used > room
  })
  return firstTooMany < 0 ? widths.length : firstTooMany
}
