import { childElement } from '../../xml/xml-element.ts'
import type { Border } from '../styles/borders.ts'
import type { Palette } from '../styles/palette.ts'
import type { GridCell, TableGrid } from './table-grid.ts'
import { type Borders, type CellStyle, readBorders } from './table-style.ts'

export interface CellBorders {
  top?: Border
  bottom?: Border
  left?: Border
  right?: Border
}

type Side = keyof CellBorders

/**
 * The borders of every cell. What a cell says itself wins over what its row and its table say, also
 * on the side of a neighbour that says nothing; of two that speak, the wider one is drawn.
 */
export function resolveBorders(
  grid: TableGrid,
  table: Borders,
  palette: Palette,
  styleOf: (cell: GridCell) => CellStyle,
): ReadonlyMap<GridCell, CellBorders> {
  const resolved = new Map<GridCell, CellBorders>()
  const spoken = new Map<GridCell, CellBorders>()
  for (const { slots, exceptions } of grid.rows) {
    const row = { ...table, ...readBorders(childElement(exceptions, 'w:tblBorders'), palette) }
    for (const cell of slots) {
      if (!cell) continue
      const own = readBorders(childElement(cell.properties, 'w:tcBorders'), palette)
      const lowest =
        cell.lowest === cell.properties
          ? own
          : readBorders(childElement(cell.lowest, 'w:tcBorders'), palette)
      const said = { top: own.top, left: own.left, right: own.right, bottom: lowest.bottom }
      const style = styleOf(cell)
      const isLast = cell.row + cell.rows === grid.rows.length
      const isRightmost = cell.column + cell.columns === grid.columns
      spoken.set(cell, said)
      resolved.set(cell, {
        top: said.top ?? style.top ?? (cell.row === 0 ? row.top : row.insideH),
        bottom: said.bottom ?? style.bottom ?? (isLast ? row.bottom : row.insideH),
        left: said.left ?? style.left ?? (cell.column === 0 ? row.left : row.insideV),
        right: said.right ?? style.right ?? (isRightmost ? row.right : row.insideV),
      })
    }
  }
  const settle = (a: GridCell, side: Side, b: GridCell | null | undefined, other: Side) => {
    if (!b) return
    const first = spoken.get(a)?.[side]
    const second = spoken.get(b)?.[other]
    if (first && !second) resolved.get(b)![other] = first
    else if (second && !first) resolved.get(a)![side] = second
  }
  for (const { slots } of grid.rows) {
    for (const cell of slots) {
      if (!cell) continue
      settle(cell, 'right', slots[cell.column + cell.columns], 'left')
      settle(cell, 'bottom', grid.rows[cell.row + cell.rows]?.slots[cell.column], 'top')
    }
  }
  return resolved
}
