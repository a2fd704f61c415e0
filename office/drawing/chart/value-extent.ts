/** Beyond it the ends of an axis would be infinite. */
const largest = 1e300

export interface Extent {
  readonly low: number
  readonly high: number
}

/** How far the values reach; those in one place are drawn on top of each other when they are stacked. */
export function extentOf(
  rows: readonly (readonly (number | null)[])[],
  isStacked: boolean,
): Extent | undefined {
  let low = Number.POSITIVE_INFINITY
  let high = Number.NEGATIVE_INFINITY
  const note = (value: number) => {
    low = Math.min(low, value)
    high = Math.max(high, value)
  }
  if (!isStacked) for (const row of rows) for (const value of row) if (value !== null) note(value)
  const length = isStacked ? Math.max(0, ...rows.map(row => row.length)) : 0
  for (let place = 0; place < length; place++) {
    let [up, down] = [0, 0]
    for (const row of rows) {
      const value = row[place] ?? 0
      if (value > 0) up += value
      else down += value
    }
    note(up)
    note(down)
  }
  return low <= high && Math.max(high, -low) < largest ? { low, high } : undefined
}

export function uniteExtents(extents: readonly (Extent | undefined)[]): Extent | undefined {
  return extents.reduce((all, one) => {
    if (!all || !one) return all ?? one
    return { low: Math.min(all.low, one.low), high: Math.max(all.high, one.high) }
  }, undefined)
}
