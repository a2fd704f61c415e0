import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import { isFormulaText } from '../../shared/input-text.ts'

/** The cells whose text the pattern finds, row by row. It goes on cell by cell, as a sheet may have a million. */
export function* findCells(
  sheet: Sheet,
  pattern: RegExp | null,
): Generator<undefined, readonly Coord[]> {
  const results: Coord[] = []
  if (!pattern) return results
  const merged = sheet.getMergePlugin()
  for (const row of sheet.getDataModel().listFilledRows()) {
    // Listed first, as the callback of `forEach` can't yield.
    const cols: number[] = []
    sheet
      .getDataModel()
      .getRow(row)
      ?.forEach((_, col) => {
        cols.push(col)
      })
    for (const col of cols) {
      for (const cell of listFilledCells(sheet, row, col)) {
        const text = sheet.renderCache?.getCellText(cell.row, cell.col) ?? ''
        if (text.search(pattern) === -1 || merged?.isMergeHidden(cell.row, cell.col)) continue
        results.push(cell)
      }
      yield undefined
    }
  }
  return results.sort(compareCells)
}

/** Row by row */
export const compareCells = (one: Coord, other: Coord) => one.row - other.row || one.col - other.col

/**
 * The cell itself or, where its formula gives an array, all cells that this fills: the others store nothing
 * themselves.
 */
function listFilledCells(sheet: Sheet, row: number, col: number): Iterable<Coord> {
  const filled = isFormulaText(sheet.getDataAtCell(row, col)) ? sheet.getSpillRange(row, col) : null
  return filled?.iterateCoords() ?? [{ row, col }]
}
