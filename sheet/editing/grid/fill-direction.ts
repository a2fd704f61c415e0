/*
 * Works out which cells a fill adds to the selection, by comparing the edges of the two ranges;
 * both ends of the strip it gives belong to it.
 */
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { FillDirection } from '../action/range-edits.ts'

export interface FilledCells {
  readonly direction: FillDirection
  readonly from: Coord
  readonly to: Coord
}

/** The cells by which a fill selection reaches beyond what is selected, on one side of it. */
export function findFilledCells(fill: SheetRange, selected: SheetRange): FilledCells | null {
  const [top, left, bottom, right] = fill.toArray()
  const [firstRow, firstCol, lastRow, lastCol] = selected.toArray()
  const cells = (
    direction: FillDirection,
    ...[r1, c1, r2, c2]: [number, number, number, number]
  ) => ({
    direction,
    from: { row: r1, col: c1 },
    to: { row: r2, col: c2 },
  })
  // The sideways tests come first, so a fill that reaches both right and down counts as 'right':
  // [1, 1, 4, 4] over [1, 1, 2, 2] gives row 1, column 3 to row 4, column 4.
  if (top === firstRow && left < firstCol) return cells('left', top, left, bottom, firstCol - 1)
  if (top === firstRow && right > lastCol) return cells('right', top, lastCol + 1, bottom, right)
  if (top < firstRow && left === firstCol) return cells('up', top, left, firstRow - 1, right)
  if (bottom > lastRow && left === firstCol) return cells('down', lastRow + 1, left, bottom, right)
  return null
}
