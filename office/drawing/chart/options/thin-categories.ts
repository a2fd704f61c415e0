import type { CellValue } from '../data-table.ts'
import { isNumber } from '../values.ts'

/**
 * Of more categories than can be drawn, those that give the same picture: from each stretch the one with the
 * highest and the one with the lowest value of any series. The points of all series together are counted.
 */
export function thinCategories(
  places: readonly number[],
  series: readonly (readonly CellValue[])[],
  mostPoints: number,
): readonly number[] {
  const most = Math.floor(mostPoints / Math.max(series.length, 1))
  if (places.length <= most) return places
  const parts = Math.floor(most / 2)
  const kept: number[] = []
  for (let at = 0; at < parts; at++) {
    const [start, end] = [at, at + 1].map(edge => Math.floor((edge * places.length) / parts))
    const part = places.slice(start, end)
    const [low, high] = findExtremes(part, series)
    kept.push(Math.min(low, high))
    if (low !== high) kept.push(Math.max(low, high))
  }
  return kept
}

function findExtremes(
  places: readonly number[],
  series: readonly (readonly CellValue[])[],
): [low: number, high: number] {
  let [low, high] = [places[0]!, places[0]!]
  let [least, greatest] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const place of places) {
    for (const data of series) {
      const value = data[place]
      if (!isNumber(value)) continue
      if (value < least) [least, low] = [value, place]
      if (value > greatest) [greatest, high] = [value, place]
    }
  }
  return [low, high]
}
