/** A cell's place. Both count from 0. */
export interface Coord {
  row: number
  col: number
}

/** The direction in which rows or columns are counted, inserted, removed and moved. */
export type Axis = 'row' | 'col'

export const axes: readonly Axis[] = ['row', 'col']

export const otherAxis = (axis: Axis): Axis => (axis === 'row' ? 'col' : 'row')

/** Two opposite corners, both inside. */
export interface Corners {
  from: Coord
  to: Coord
}

/** The smallest rectangle around the cells. Around none it is no rectangle: `from` lies beyond `to`. */
export function boundingCoords(coords: readonly Readonly<Coord>[]): Corners {
  const from = { row: Number.MAX_VALUE, col: Number.MAX_VALUE }
  const to = { row: 0, col: 0 }
  for (const { row, col } of coords) {
    from.row = Math.min(from.row, row)
    from.col = Math.min(from.col, col)
    to.row = Math.max(to.row, row)
    to.col = Math.max(to.col, col)
  }
  return { from, to }
}

export function offsetCoord(coord: Coord, delta: Partial<Coord>): Coord {
  return { row: coord.row + (delta.row ?? 0), col: coord.col + (delta.col ?? 0) }
}

export function offsetRange({ from, to }: Corners, delta: Partial<Coord>): Corners {
  return { from: offsetCoord(from, delta), to: offsetCoord(to, delta) }
}

/** The number of cells. The corners must be the top left and the bottom right one. */
export function getRangeArea({ from, to }: Readonly<Corners>): number {
  return (to.row - from.row + 1) * (to.col - from.col + 1)
}

/** The corners must be the top left and the bottom right one. */
export function rangeContainsCoord({ from, to }: Corners, { row, col }: Coord): boolean {
  return from.row <= row && row <= to.row && from.col <= col && col <= to.col
}

/**
 * Visits the cells from row to row, each from left to right, until the callback answers false. Then
 * that is the answer too.
 */
export function forEachCoord(
  from: Coord,
  to: Coord,
  callback: (row: number, col: number) => unknown,
): false | undefined {
  for (let row = from.row; row <= to.row; row++) {
    for (let col = from.col; col <= to.col; col++) {
      if (callback(row, col) === false) return false
    }
  }
  return undefined
}

/** The cell's row, or column, after `count` of them were removed from `index` on; -1 when it went with them. */
export function adjustIndexOnRemove(
  coord: Readonly<Coord>,
  axis: Axis,
  index: number,
  count: number,
): number {
  const line = coord[axis]
  if (line < index) return line
  return line < index + count ? -1 : line - count
}

/** The corners of two cells in order and inside the sheet: [top, left, bottom, right]. */
export function clampRangeArray(
  a: Coord,
  b: Coord,
  maxRow: number,
  maxCol: number,
): [number, number, number, number] {
  return [
    Math.max(Math.min(a.row, b.row), 0),
    Math.max(Math.min(a.col, b.col), 0),
    Math.min(Math.max(a.row, b.row), maxRow),
    Math.min(Math.max(a.col, b.col), maxCol),
  ]
}
