import type { CellTable } from '../cells/read-cells.ts'
import { layUnder } from '../styles/cell-format.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import type { TableLook } from './table-look.ts'

/** More cells than a table has rows of text come from one that was drawn over whole columns. */
const mostCells = 2_000_000

/** The engine knows no tables: their cells take on the look, empty ones too. */
export function applyTableLook(
  cells: CellTable,
  look: TableLook,
  styles: CellStyles,
  lastRow: number,
): void {
  const { top, left, bottom, right } = look.area
  if ((bottom - top + 1) * (right - left + 1) > mostCells) return
  for (let row = top; row <= Math.min(bottom, lastRow); row++) {
    const line = cells[row] ?? {}
    cells[row] = line
    for (let col = left; col <= right; col++) {
      const cell = line[col] ?? { s: styles.idOf() }
      line[col] = cell
      const { key, overlay } = look.at(row, col)
      cell.s = styles.change(cell.s, `${look.name} ${key}`, format => layUnder(format, overlay))
    }
  }
}
