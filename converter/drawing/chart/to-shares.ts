import type { PlotGroup } from './plot-group.ts'
import type { ReadSeries } from './read-series.ts'

/** Where the file asks for it, each value becomes its percentage of all values in its category, to two decimals. */
export function toShares(series: readonly ReadSeries[]): ReadSeries[] {
  const sums = new Map<PlotGroup, number[]>()
  for (const { group, values } of series) {
    const own = sums.get(group) ?? []
    sums.set(group, own)
    values.forEach((value, at) => {
      own[at] = (own[at] ?? 0) + Math.abs(value ?? 0)
    })
  }
  return series.map(one => {
    if (one.group.stacking !== 'shares') return one
    const own = sums.get(one.group)!
    const share = (value: number | null, at: number) =>
      value === null ? null : own[at] ? Math.round((value / own[at]) * 1e4) / 100 : 0
    return { ...one, values: one.values.map(share) }
  })
}
