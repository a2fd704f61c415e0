/** Where a point lies in one direction; null for none. */
type Locate = (place: number) => number | null

/**
 * Of more points than can be told apart, one for each spot of the plot area, so that a cloud keeps its shape
 * and points that stand alone stay. The points of all series together are counted.
 */
export function thinPoints(
  places: readonly number[],
  across: Locate,
  heights: readonly Locate[],
  mostPoints: number,
): readonly number[] {
  const most = Math.floor(mostPoints / Math.max(heights.length, 1))
  if (places.length <= most) return places
  // Each series has a grid of its own, and a place stays for every spot that is new in any: no more than all grids have.
  const side = Math.max(1, Math.floor(Math.sqrt(most / Math.max(heights.length, 1))))
  const findCol = createScale(places, across, side)
  const findRows = heights.map(height => createScale(places, height, side))
  const taken = new Set<number>()
  return places.filter(place => {
    const { size } = taken
    findRows.forEach((findRow, at) => {
      const [col, row] = [findCol(place), findRow(place)]
      if (col >= 0 && row >= 0) taken.add((at * side + row) * side + col)
    })
    return taken.size > size
  })
}

/** Tells in which of so many equal parts a value lies; -1 for none. */
function createScale(
  places: readonly number[],
  locate: Locate,
  parts: number,
): (place: number) => number {
  let [least, greatest] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const place of places) {
    const value = locate(place)
    if (value === null) continue
    least = Math.min(least, value)
    greatest = Math.max(greatest, value)
  }
  const width = (greatest - least) / parts || 1
  return place => {
    const value = locate(place)
    return value !== null && Number.isFinite(value)
      ? Math.min(Math.floor((value - least) / width), parts - 1)
      : -1
  }
}
