import { subtractRange } from '../../model/range/range-sets.ts'
import type { SheetRange } from '../../model/range/sheet-range.ts'
import { Message } from '../../model/workbook/message.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { PivotTable } from '../../pivot/table/pivot-table.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'

export function overlapsTables(
  tables: Iterable<PivotTable>,
  sheetId: string,
  ranges: readonly SheetRange[],
  excludedTableIds: readonly (string | null)[] = [],
): boolean {
  for (const { id, location } of tables) {
    if (location.sheetId !== sheetId || excludedTableIds.includes(id)) continue
    const parts = location.getPartRanges()
    if (parts.some(part => ranges.some(range => range.overlaps(part)))) return true
  }
  return false
}

/** What stands against a table's having the ranges on the sheet */
export function checkPlacement(
  workbook: Workbook,
  tables: readonly PivotTable[],
  tableId: string | null,
  sheetId: string,
  ranges: readonly SheetRange[],
): Message[] {
  if (!workbook.getSheetById(sheetId)) throw new Error('Sheet not found')
  const corners = ranges.map(range => range.getBottomRightCorner())
  const rows = Math.max(0, ...corners.map(({ row }) => row + 1))
  const cols = Math.max(0, ...corners.map(({ col }) => col + 1))
  const messages: Message[] = []
  if (!workbook.isDimensionAvailable(sheetId, rows, cols)) messages.push(Message.EXCEED_CELL_QUOTA)
  if (overlapsTables(tables, sheetId, ranges, [tableId])) {
    messages.push(Message.PIVOT_TABLE_BLOCK_BY_OTHER)
  }
  const table = tables.find(({ id }) => id === tableId)
  const own = table?.location.sheetId === sheetId ? table.location.getPartRanges() : []
  const added = own.reduce((left, part) => subtractRange(left, part).newRanges, [...ranges])
  if (containsValues(workbook, sheetId, added)) messages.push(Message.PIVOT_TABLE_OVERWRITE_CELL)
  return messages
}

export function containsValues(
  workbook: Workbook,
  sheetId: string,
  ranges: readonly SheetRange[],
): boolean {
  const sheet = workbook.getSheetById(sheetId)
  if (!sheet) return false
  const hasValue = (row: number, col: number) => !isEmptyValue(sheet.getCellModel(row, col)?.value)
  return ranges.some(range => {
    const { from, to } = range.clone().normalize()
    const [lastRow, lastCol] = [sheet.countRows() - 1, sheet.countCols() - 1]
    for (let row = from.row; row <= Math.min(to.row, lastRow); row++) {
      for (let col = from.col; col <= Math.min(to.col, lastCol); col++) {
        if (hasValue(row, col)) return true
      }
    }
    return false
  })
}
