/*
 * Compares a fill range with the selected one edge by edge, and gives the block by which the fill
 * goes past it, together with the direction.
 */
import type { FillDirection } from '../../model/plugin/editing-plugins.ts'
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'

export interface FilledCells {
  readonly direction: FillDirection
  readonly from: Coord
  readonly to: Coord
}

/** The cells by which a fill selection reaches beyond what is selected, on one side of it. */
export function findFilledCells(fill: SheetRange, selected: SheetRange): FilledCells | null {
  const [top, left, bottom, right] = fill.toArray()
  const [firstRow, firstCol, lastRow, lastCol] = selected.toArray()
  const [start, end] = [
    { row: top, col: left },
    { row: bottom, col: right },
  ]
  // Fill [2, 0, 3, 4] over selected [2, 3, 3, 4] gives row 2, column 0 to row 3, column 2.
  if (top === firstRow && left < firstCol) {
    return { direction: 'left', from: start, to: { row: bottom, col: firstCol - 1 } }
  }
  if (top === firstRow && right > lastCol) {
    return { direction: 'right', from: { row: top, col: lastCol + 1 }, to: end }
  }
  if (top < firstRow && left === firstCol) {
    return { direction: 'up', from: start, to: { row: firstRow - 1, col: right } }
  }
  if (bottom > lastRow && left === firstCol) {
    return { direction: 'down', from: { row: lastRow + 1, col: left }, to: end }
  }
  // Reached by a fill equal to the selection or inside it, and by one that begins both above and
  // left of it.
  return null
}
