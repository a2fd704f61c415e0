import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { CellStyles } from './read-rows.ts'
import type { GridCell, GridRow, TableGrid } from './table-grid.ts'
import { readTableLook } from './table-look.ts'
import type { CellStyle, TableStyle } from './table-style.ts'

/** What the style of a table says of each of its cells. */
export function cellStyles(
  { rows }: TableGrid,
  style: TableStyle,
  properties: XmlElement | undefined,
): CellStyles {
  const look = readTableLook(childElement(properties, 'w:tblLook'))
  const styles = new Map<GridCell, CellStyle>()
  for (const { slots } of rows) {
    // The first and the last cell of a row are so also where it begins or ends within the table.
    const left = Math.max(slots.findIndex(isTaken), 0)
    const right = slots.findLastIndex(isTaken)
    const whole = { top: 0, left, bottom: rows.length - 1, right }
    for (const cell of slots) {
      if (!cell) continue
      const columns = { left: cell.column, right: cell.column + cell.columns - 1 }
      const at = (row: number) => style.cellAt({ row, ...columns }, look, whole)
      const own = at(cell.row)
      const lowest = cell.rows > 1 ? at(cell.row + cell.rows - 1) : own
      styles.set(cell, lowest === own ? own : { ...own, bottom: lowest.bottom })
    }
  }
  return styles
}

const isTaken = (slot: GridRow['slots'][number]): boolean => slot !== undefined
