/** Stands for a total or a maximum that there isn't. */
export const unknownLength = Number.NaN

/**
 * Completes and scales the widths of columns, and by the same rule the heights of rows. What is missing shares the room
 * that the total leaves, or else the maximum, or gets the fallback. Where nothing is missing, sizes grow to the total.
 */
export function distributeColumnWidths(
  sizes: readonly (number | null | undefined)[],
  total: number,
  maximum: number,
  fallback: number,
): number[] {
  const known = sizes.filter(isKnown)
  const missingCount = sizes.length - known.length
  let sum = known.reduce((all, size) => all + size, 0)
  let completed = known
  if (missingCount > 0) {
    const room = [total, maximum].find(limit => limit > sum)
    const share = room === undefined ? fallback : Math.floor((room - sum) / missingCount)
    completed = sizes.map(size => (isKnown(size) ? size : share))
    sum += share * missingCount
  } else if (total > sum && sum > 0) {
    completed = scale(known, total, sum)
  }
  const width = Number.isNaN(total) ? sum : total
  return width > maximum ? scale(completed, maximum, width) : completed
}

function isKnown(size: number | null | undefined): size is number {
  return size != null && !Number.isNaN(size)
}

function scale(sizes: readonly number[], to: number, from: number): number[] {
  return sizes.map(size => Math.floor((size * to) / from))
}
