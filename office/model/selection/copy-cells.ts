import type { Node } from '../nodes/node.ts'
import type { TableCellMap } from '../tables/table-cell-map.ts'
import type { TableNode } from '../tables/table-node.ts'

/** The cells as a table of their own, with empty ones where the rectangle around them has some that don't belong to them. */
export function copyCells(table: TableNode, cells: TableCellMap<true>): Node {
  const { top, bottom, left, right } = cells.getRect()
  const cellType = table.schema.nodeType('table_cell')
  const copyRow = (row: Node, rowIndex: number) =>
    row
      .getContent()
      .slice(left, right + 1)
      .map((cell, i) =>
        cells.getAt(rowIndex, left + i) ? cell : cellType.createFilled(cell.attrs),
      )
  const rows = table
    .getContent()
    .slice(top, bottom + 1)
    .map((row, i) => row.copy(copyRow(row, top + i)))
  const columns = table.getAttrValue<readonly unknown[]>('colgroup')
  const colgroup = columns?.slice(left, right + 1)
  return table.copy(rows, colgroup && { colgroup })
}
