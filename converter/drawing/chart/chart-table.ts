import type { ChartJson } from './chart-json.ts'
import type { CachedValue } from './read-cache.ts'
import type { ReadSeries } from './read-series.ts'

/** More cells than a chart can show. */
const MOST_CELLS = 500_000

type Table = ChartJson['data']

/** A chart is hardly as many pixels wide. Twice as many points only take longer to draw. */
const MOST_CATEGORIES = 2000

/** The table of a chart: categories across, a row for each series. */
export function toTable(
  series: readonly ReadSeries[],
  isPlotted: boolean,
  blanksAreZero: boolean,
): Table {
  const blank = blanksAreZero ? 0 : null
  const table = isPlotted ? joinPlaces(series) : thinOut(joinCategories(series, blank))
  const width = Math.max(2, Math.floor(MOST_CELLS / table.length))
  return table[0]!.length > width ? table.map(row => row.slice(0, width)) : table
}

const nameOf = ({ name }: ReadSeries, at: number) => name || `Series${at + 1}`

function joinCategories(series: readonly ReadSeries[], blank: 0 | null): Table {
  const lengths = series.map(({ values, categories }) => Math.max(values.length, categories.length))
  const count = Math.max(...lengths)
  const labels = series.reduce<CachedValue[]>(
    (longest, { categories }) => (categories.length > longest.length ? categories : longest),
    [],
  )
  const places = Array.from({ length: count }, (_, at) => at)
  const header = places.map(at => labels[at] ?? (labels.length ? '' : String(at + 1)))
  return [
    ['', ...header],
    ...series.map((one, at) => [
      nameOf(one, at),
      ...places.map(place => one.values[place] ?? blank),
    ]),
  ]
}

/**
 * Joins neighbours where there are too many. Each group of them keeps the lowest and the highest value
 * of every series, in their order, so that a line looks the same and no peak is lost.
 */
function thinOut(table: Table): Table {
  const count = table[0]!.length - 1
  if (count <= MOST_CATEGORIES) return table
  const size = Math.ceil((2 * count) / MOST_CATEGORIES)
  return table.map((row, index) => {
    const thinned = [row[0]!]
    for (let from = 1; from <= count; from += size) {
      const to = Math.min(from + size, count + 1)
      const middle = Math.min(from + (size >> 1), count)
      const [first, second] = index === 0 ? [from, middle] : findExtremes(row, from, to)
      thinned.push(row[first]!, row[second]!)
    }
    return thinned
  })
}

function findExtremes(row: Table[number], from: number, to: number): [number, number] {
  let lowest = from
  let highest = from
  for (let at = from; at < to; at++) {
    const value = row[at]
    if (typeof value !== 'number') continue
    if (typeof row[lowest] !== 'number' || value < Number(row[lowest])) lowest = at
    if (typeof row[highest] !== 'number' || value > Number(row[highest])) highest = at
  }
  return lowest < highest ? [lowest, highest] : [highest, lowest]
}

/** Points have one row of places: series that stand elsewhere get columns of their own. */
function joinPlaces(series: readonly ReadSeries[]): Table {
  const first = series[0]!.categories
  const isShared = series.every(
    ({ categories }) =>
      categories.length === first.length && categories.every((place, at) => place === first[at]),
  )
  if (isShared) return joinCategories(series, null)
  const most = Math.floor(MOST_CELLS / (series.length + 1))
  const header: CachedValue[] = ['']
  const rows: CachedValue[][] = series.map((one, at) => [nameOf(one, at)])
  series.forEach(({ categories, values }, owner) => {
    values.forEach((value, at) => {
      if (value === null || header.length > most) return
      header.push(categories[at] ?? null)
      rows.forEach((row, index) => {
        row.push(index === owner ? value : null)
      })
    })
  })
  return [header, ...rows]
}

/** Each value as its percentage of what stands in its category. */
export function toShares(series: readonly ReadSeries[]): ReadSeries[] {
  const count = Math.max(...series.map(({ values }) => values.length))
  const sums = Array.from({ length: count }, (_, at) =>
    series.reduce((sum, { values }) => sum + Math.abs(values[at] ?? 0), 0),
  )
  const share = (value: number | null, at: number) =>
    value === null ? null : sums[at] ? Math.round((value / sums[at]!) * 1e4) / 100 : 0
  return series.map(one => ({ ...one, values: one.values.map(share) }))
}
