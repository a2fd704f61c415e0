/*
 * Lists the cells of some ranges without the rows that a filter hides, either as bare places or
 * with answers about their content. Ranges are gone through in turn, each row by row, so ranges
 * that overlap give a cell twice.
 */
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CellAnswers } from '../bridge/cell-queries.ts'
import type { EditContext } from './edit-context.ts'

/** Leaves out rows that a filter hides: nobody sees them change. */
export async function listVisibleCells(
  { dataBridge }: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Coord[]> {
  const cells: Coord[] = []
  for (const range of ranges) {
    const first = range.getTopLeftCorner().row
    const filtered = await dataBridge.getFilteredRows(id, first, range.getBottomRightCorner().row)
    // The answer starts at the range's first row: in a range from row 5 on, row 7 is entry 2.
    for (const cell of range.iterateCoords()) if (!filtered[cell.row - first]) cells.push(cell)
  }
  return cells
}

/** Like `listVisibleCells`, for cells that may hold something: most of a whole column was never used. */
export async function readVisibleCells<Key extends keyof CellAnswers>(
  { dataBridge, workbook }: EditContext,
  id: string,
  ranges: readonly SheetRange[],
  keys: readonly Key[],
): Promise<(Coord & Pick<CellAnswers, Key>)[]> {
  const usedRows = workbook.getSheetById(id)?.getDataModel().getRowLength() ?? 0
  const cells: (Coord & Pick<CellAnswers, Key>)[] = []
  for (const range of ranges) {
    const [from, { row: last, col }] = [range.getTopLeftCorner(), range.getBottomRightCorner()]
    // With 8 used rows a range over rows 0 to 999 is read up to row 7. With none the end is -1,
    // and the range is passed over.
    const to = { row: Math.min(last, usedRows - 1), col }
    if (to.row < from.row) continue
    const answers = await dataBridge.getRangeCellByKey(id, from, to, keys)
    const filtered = await dataBridge.getFilteredRows(id, from.row, to.row)
    for (const [i, row] of answers.entries()) {
      if (filtered[i]) continue
      for (const [j, cell] of row.entries()) {
        cells.push({ row: from.row + i, col: from.col + j, ...cell })
      }
    }
  }
  return cells
}
