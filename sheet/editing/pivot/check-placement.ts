/*
 * Tells whether a pivot table may fill some ranges of a sheet. `checkPlacement` looks at the cell
 * quota, the parts of other tables and the cells that would be newly covered, and adds a message
 * for each that stands in the way, so several can come back at once. Nothing is changed here.
 */
import { Message } from '../../model/workbook/message.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { PivotTable } from '../../pivot/table/pivot-table.ts'
import { subtractRange } from '../../range/range-sets.ts'
import type { SheetRange } from '../../range/sheet-range.ts'

/** Whether a table has cells in the ranges, other than those of `excludedIds` */
export function isRangesOverlapTables(
  tables: readonly PivotTable[],
  sheetId: string,
  ranges: readonly SheetRange[],
  excludedIds: readonly (string | null)[] = [],
): boolean {
  return tables.some(({ id, location }) => {
    if (location.sheetId !== sheetId || excludedIds.includes(id)) return false
    return location.getPartRanges().some(part => ranges.some(range => range.overlaps(part)))
  })
}

/** Why a table can't fill the ranges of the sheet. Empty where it can. */
export function checkPlacement(
  workbook: Workbook,
  tables: readonly PivotTable[],
  tableId: string | null,
  sheetId: string,
  ranges: readonly SheetRange[],
): Message[] {
  const sheet = workbook.getSheetById(sheetId)
  if (!sheet) throw new Error('Sheet not found')
  const corners = ranges.map(range => range.getBottomRightCorner())
  // The 0 stands for no ranges, where the maximum alone would be -Infinity. Rows count from 0, so
  // a corner in row 14 needs 15 rows.
  const rows = Math.max(0, ...corners.map(({ row }) => row + 1))
  const cols = Math.max(0, ...corners.map(({ col }) => col + 1))
  const messages: Message[] = []
  if (!workbook.isDimensionAvailable(sheetId, rows, cols)) messages.push(Message.EXCEED_CELL_QUOTA)
  if (isRangesOverlapTables(tables, sheetId, ranges, [tableId])) {
    messages.push(Message.PIVOT_TABLE_BLOCK_BY_OTHER)
  }
  const table = tables.find(({ id }) => id === tableId)
  const own = table?.location.sheetId === sheetId ? table.location.getPartRanges() : []
  // The table may overwrite its own cells, so these are cut out first: own rows 10 to 13 leave 14
  // and 15 of a range over 10 to 15. On another sheet nothing is cut out.
  const added = own.reduce((left, part) => subtractRange(left, part).newRanges, [...ranges])
  if (!added.every(range => sheet.isEmptyRange(range))) {
    messages.push(Message.PIVOT_TABLE_OVERWRITE_CELL)
  }
  return messages
}
