import { type Area, countCells, overlaps } from '../area.ts'
import type { CellTable } from '../cells/read-cells.ts'
import { layUnder } from '../styles/cell-format.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import type { TableLook } from './table-look.ts'

/** A table with more cells was drawn over whole columns. It gets its look as far down as the sheet has any cells. */
const mostCells = 2_000_000

/** Cells. Smaller tables aren't compared with others: that would take longer than giving them their look. */
const largeTable = 100

/** The engine knows no tables: their cells take on the look, empty ones too. */
export function applyTableLooks(
  cells: CellTable,
  looks: Iterable<TableLook>,
  styles: CellStyles,
  lastRow: number,
): void {
  const large: Area[] = []
  for (const look of looks) {
    const { area } = look
    if (countCells(area) >= largeTable) {
      // No program lets tables lie over each other. Hundreds that do would take as many times as long.
      if (large.some(other => overlaps(area, other))) continue
      large.push(area)
    }
    applyTableLook(cells, look, styles, lastRow)
  }
}

function applyTableLook(
  cells: CellTable,
  look: TableLook,
  styles: CellStyles,
  lastRow: number,
): void {
  const { top, left, right } = look.area
  let { bottom } = look.area
  if (countCells(look.area) > mostCells) {
    bottom = Math.min(bottom, Number(Object.keys(cells).at(-1) ?? -1))
    if (countCells({ ...look.area, bottom }) > mostCells) return
  }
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
