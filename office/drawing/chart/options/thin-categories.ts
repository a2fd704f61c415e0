import type { CellValue } from '../chart-data.ts'
import { isNumber } from '../values.ts'

/** Stretches that the categories are divided into: with fewer, points would be seen to stand beside their place. */
const leastParts = 100

/**
 * Of more categories than can be drawn, those that give the same picture: from each stretch the ones with the
 * highest and the lowest value of each series. The points of all series together are counted.
 */
export function thinCategories(
  places: readonly number[],
  series: readonly (readonly CellValue[])[],
  mostPoints: number,
): readonly number[] {
  const most = Math.floor(mostPoints / Math.max(series.length, 1))
  if (places.length <= most) return places
  // The same number from each stretch, or quiet ones would become narrower than lively ones.
  const count = Math.max(2, Math.min(2 * series.length, Math.floor(most / leastParts)))
  const partCount = Math.max(1, Math.floor(most / count))
  const heights = series.map(data => findExtremes(places, data).spread || 1)
  const kept: number[] = []
  for (let at = 0; at < partCount; at++) {
    const [start, end] = [at, at + 1].map(edge => Math.floor((edge * places.length) / partCount))
    kept.push(...pickPlaces(places.slice(start, end), series, heights, count))
  }
  return kept
}

interface Extremes {
  readonly low: number
  readonly high: number
  /** between their values */
  readonly spread: number
}

function pickPlaces(
  part: readonly number[],
  series: readonly (readonly CellValue[])[],
  heights: readonly number[],
  count: number,
): number[] {
  const extremes = series.map((data, at) => {
    const { low, high, spread } = findExtremes(part, data)
    return { low, high, share: spread / heights[at]! }
  })
  // Where there isn't room for all, the series that moves most is seen most.
  extremes.sort((one, other) => other.share - one.share)
  const picked = new Set<number>()
  for (const place of extremes.flatMap(({ low, high }) => [low, high])) {
    if (picked.size < count) picked.add(place)
  }
  for (const place of part) {
    if (picked.size >= count) break
    picked.add(place)
  }
  return [...picked].sort((one, other) => one - other)
}

/** Runs for every value of the chart, so without lists of its own. */
function findExtremes(places: readonly number[], data: readonly CellValue[]): Extremes {
  let low = places[0]!
  let high = low
  let least = Number.POSITIVE_INFINITY
  let greatest = Number.NEGATIVE_INFINITY
  for (const place of places) {
    const value = data[place]
    if (!isNumber(value)) continue
    if (value < least) {
      least = value
      low = place
    }
    if (value > greatest) {
      greatest = value
      high = place
    }
  }
  return { low, high, spread: greatest > least ? greatest - least : 0 }
}
