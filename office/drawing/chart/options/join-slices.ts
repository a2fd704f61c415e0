import type { CellValue } from '../chart-data.ts'
import { isNumber } from '../values.ts'

/** Of a circle. A narrower slice is less than two pixels wide where a pie fills a screen. */
const narrowest = 1 / 1000

/**
 * The sizes of the slices that are drawn, by place. Neighbours that are all too narrow to be seen become
 * one, which keeps the others where they are and their shares of the whole.
 */
export function joinSlices(
  places: readonly number[],
  data: readonly CellValue[],
): ReadonlyMap<number, number> {
  const sizeOf = (place: number) => {
    const value = data[place]
    return isNumber(value) ? Math.abs(value) : 0
  }
  const least = narrowest * places.reduce((sum, place) => sum + sizeOf(place), 0)
  const joined = new Map<number, number>()
  let last = -1
  for (const place of places) {
    const size = sizeOf(place)
    const before = joined.get(last)
    if (before !== undefined && before < least && size < least) joined.set(last, before + size)
    else {
      joined.set(place, size)
      last = place
    }
  }
  return joined
}
