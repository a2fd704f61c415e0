import { mostValues } from '#office/drawing/chart/chart-json.ts'
import type { ChartJson } from './chart-json.ts'
import { mostCategories } from './chart-limits.ts'
import type { PlotGroup } from './plot-group.ts'
import type { CachedValue } from './read-cache.ts'
import type { ReadSeries } from './read-series.ts'

type Table = ChartJson['data']

/** The table of a chart: categories across, a row for each series. */
export function toTable(series: readonly ReadSeries[], isScatter: boolean): Table {
  const table = isScatter ? joinPlaces(series) : thinOut(joinCategories(series))
  const width = widestRow(series.length)
  return table[0]!.length > width ? table.map(row => row.slice(0, width)) : table
}

/** How many cells a row may have, its name among them, in a table of so many series and a row of categories. */
const widestRow = (seriesCount: number): number =>
  Math.max(2, Math.floor(mostValues / (seriesCount + 1)))

/**
 * The series whose categories head the columns. Points have numbers instead, which stand there only where all series
 * consist of points.
 */
function withCategories(series: readonly ReadSeries[]): readonly ReadSeries[] {
  const named = series.filter(({ group }) => group.kind !== 'scatter')
  return named.length > 0 ? named : series
}

export const countCategories = (series: readonly ReadSeries[]): number =>
  Math.max(...withCategories(series).map(one => Math.max(one.values.length, one.categories.length)))

function joinCategories(series: readonly ReadSeries[]): Table {
  const count = countCategories(series)
  const labels = withCategories(series).reduce<CachedValue[]>(
    (longest, { categories }) => (categories.length > longest.length ? categories : longest),
    [],
  )
  const places = Array.from({ length: count }, (_, at) => at)
  const header = places.map(at => labels[at] ?? (labels.length ? '' : String(at + 1)))
  return [
    ['', ...header],
    ...series.map(one => [one.name, ...places.map(place => one.values[place] ?? null)]),
  ]
}

/**
 * Joins neighbours where there are too many. Each group of them keeps the lowest and the highest value
 * of every series, in their order, so that a line looks the same and no peak is lost.
 */
function thinOut(table: Table): Table {
  const [header, ...rows] = table as [Table[number], ...Table]
  const count = header.length - 1
  const size = sizeGroups(count)
  if (size === 1) return table
  const names = [header[0]!]
  for (let from = 1; from <= count; from += size) {
    names.push(header[from]!, header[Math.min(from + (size >> 1), count)]!)
  }
  return [
    names,
    ...rows.map(([name, ...values]) => [
      name!,
      ...findShownPlaces(values, count)!.map(place => values[place]!),
    ]),
  ]
}

/**
 * The places of the values that the columns of a thinned-out table have from this series, in a chart of `count` categories.
 * Undefined where each value has its own column.
 */
export function findShownPlaces(values: Table[number], count: number): number[] | undefined {
  const size = sizeGroups(count)
  if (size === 1) return undefined
  const places: number[] = []
  for (let from = 0; from < count; from += size) {
    places.push(...findExtremes(values, from, Math.min(from + size, count)))
  }
  return places
}

/** How many categories share two columns; 1 where each has its own. */
const sizeGroups = (count: number) =>
  count > mostCategories ? Math.ceil((2 * count) / mostCategories) : 1

/** Whether so many categories are too many for columns of their own. Scatter charts have none, and keep all points. */
export const isThinnedOut = (categories: number): boolean => sizeGroups(categories) > 1

/** Where a category of the file stands, both counted from 0; undefined for one that isn't shown. */
export type ColumnOf = (category: number) => number | undefined

/**
 * Finds the columns that categories have in the table, from 0 and without the names of the series. `placeOf` tells where
 * they stood before the table was thinned out. Not for points of scatter charts, which stand at numbers.
 */
export function findColumns(series: readonly ReadSeries[], placeOf: ColumnOf): ColumnOf {
  const size = sizeGroups(countCategories(series))
  const columnCount = widestRow(series.length) - 1
  return category => {
    const place = placeOf(category)
    if (place === undefined) return undefined
    const column =
      size === 1 ? place : 2 * Math.floor(place / size) + (place % size < size >> 1 ? 0 : 1)
    return column < columnCount ? column : undefined
  }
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

/** All points share one row of places, so series whose points lie at different places get columns of their own. */
function joinPlaces(series: readonly ReadSeries[]): Table {
  const first = series[0]!.categories
  const isShared = series.every(
    ({ categories }) =>
      categories.length === first.length && categories.every((place, at) => place === first[at]),
  )
  if (isShared) return joinCategories(series)
  const most = widestRow(series.length)
  const header: CachedValue[] = ['']
  const rows: CachedValue[][] = series.map(one => [one.name])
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

/** Spreads `list`, which has an item for each of `values`, over the columns that `row` has these values in. */
export function alignToRow<T>(
  list: readonly T[],
  values: readonly (number | null)[],
  row: Table[number],
): (T | null)[] {
  const ofValues = values.flatMap((value, at) => (value === null ? [] : [list[at] ?? null]))
  let next = 0
  return row.slice(1).map(value => (value === null ? null : (ofValues[next++] ?? null)))
}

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
