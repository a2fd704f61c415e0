import type { Node } from '#office/model/nodes/node.ts'
import { tableCellState, tableRowState } from '#office/schema/node-state.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'

const isolatedKey = 'pagination_table_cell_isolated'

/** The cell began in a row above the cut. It goes on in this row, over the rows that it still covers. */
export function setupIsolatedTableCell(cell: Element, row: Node): void {
  const element = new PmElement(cell)
  const { row_index = 0, view_rowspan = 1 } = tableCellState(element.getNode()!)
  const rowSpan = row_index + view_rowspan - (tableRowState(row).row_index ?? 0)
  ;(cell as HTMLTableCellElement).rowSpan = rowSpan
  element.setData(isolatedKey, true)
}

export function isIsolatedTableCell(cell: Element): boolean {
  return PmElement.fly(cell)!.getData(isolatedKey) === true
}
