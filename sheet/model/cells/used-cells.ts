import { runToEnd } from '#common/waiting/run-in-slices.ts'
import type { Coord } from '../../range/coord.ts'
import type { CellStyle } from '../style/cell-style.ts'
import type { Sheet } from './sheet.ts'
import { getFormulaDimensions } from './sheet-state.ts'

/** Columns, -1 for none. */
interface RowEnd {
  /** the last one with a text */
  readonly text: number
  /** the last one that has at least a fill or a line */
  readonly look: number
}

/** The last columns in which the row shows something. Only stored cells count: a whole column may have a style. */
export function findRowEnd(sheet: Sheet, row: number): RowEnd {
  const cells = sheet.getDataModel().getRow(row)?.cells ?? []
  let look = -1
  for (let col = cells.length - 1; col >= 0; col--) {
    const cell = cells[col]
    if (!cell || sheet.isHiddenCol(col)) continue
    if (sheet.renderCache?.readCellText(row, col)) return { text: col, look: Math.max(look, col) }
    if (look === -1 && hasLook(cell.getCellStyle())) look = col
  }
  return { text: -1, look }
}

/** The last row and the last column in which something is seen; the first ones of an empty sheet. */
export function findUsedEnd(sheet: Sheet): Coord {
  return runToEnd(seekUsedEnd(sheet))
}

/** As `findUsedEnd`, row by row: there may be a million. */
export function* seekUsedEnd(sheet: Sheet): Generator<undefined, Coord> {
  const end = { row: 0, col: 0 }
  const rowCount = sheet.getDataModel().getRowLength()
  for (let row = 0; row < rowCount; row++) {
    yield
    const { look } = findRowEnd(sheet, row)
    if (look === -1) continue
    end.row = row
    end.col = Math.max(end.col, look)
  }
  // Cells that a formula elsewhere fills aren't stored.
  for (const [, , bottom, right] of getFormulaDimensions(sheet)) {
    end.row = Math.max(end.row, bottom)
    end.col = Math.max(end.col, right)
  }
  return end
}

function hasLook(style: CellStyle): boolean {
  return Boolean(style.getFill().bg || style.getBorder().b?.some(Boolean))
}
