import type { ChartJson } from './chart-json.ts'
import { mostCategories } from './chart-limits.ts'

/** Categories across, a row for each series */
export type Table = ChartJson['data']

/**
 * Joins neighbours where there are too many. Each group of them keeps the lowest and the highest value
 * of every series, in their order, so that a line looks the same and no peak is lost.
 */
export function thinOut(table: Table): Table {
  const [header = [], ...rows] = table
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
export const sizeGroups = (count: number) =>
  count > mostCategories ? Math.ceil((2 * count) / mostCategories) : 1

/** Whether so many categories are too many for columns of their own. Scatter charts have none, and keep all points. */
export const isThinnedOut = (categories: number): boolean => sizeGroups(categories) > 1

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
