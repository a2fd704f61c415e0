/**
 * How many of the widths, from the first on, have room side by side if nothing else takes any. Rows that
 * drop one item after another until they fit begin with this many instead of all.
 */
export function countFitting(widths: readonly number[], room: number): number {
  let used = 0
  const firstTooMany = widths.findIndex(width => {
    used += width
    return used > room
  })
  return firstTooMany < 0 ? widths.length : firstTooMany
}
