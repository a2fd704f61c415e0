import { mostValues } from '#office/drawing/chart/chart-json.ts'
import type { CachedValue } from './read-cache.ts'
import type { ReadSeries } from './read-series.ts'
import { sizeGroups, type Table, thinOut } from './thin-out.ts'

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
