import type { Size } from '#common/size.ts'
import { sheetLimits } from '../../model/cells/sheet-limits.ts'
import { Message } from '../../model/workbook/message.ts'
import type { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import { getFieldLimit } from '../../pivot/calc/table-limits.ts'
import type { PivotSource, PivotTableJson } from '../../pivot/pivot-json.ts'
import { SheetConstants } from '../../shared/constants.ts'

/** Cells of the source */
export const maxSourceSize = SheetConstants.PIVOT_TABLE_MAX_SOURCE_SIZE
const {
  PIVOT_TABLE_MAX_ROW_COL_ITEM_COUNT: maxItemCount,
  PIVOT_TABLE_MAX_CELL_COUNT: maxCellCount,
} = SheetConstants

/** The limits that the table exceeds. What is beyond them is lost when it is converted. */
export function checkConversion(table: PivotTableJson, cache: PivotCache): Message[] {
  const { row = [], col = [], data = [] } = table.fields ?? {}
  const { rowItems = [], colItems = [], location } = table
  const size = measureSource(cache)
  // With several values, the rows or columns have an entry for these, which is no field.
  const fieldCount = row.length + col.length - (data.length > 1 ? 1 : 0)
  const messages: Message[] = []
  if (countCells(size) > maxSourceSize) messages.push(Message.PIVOT_TABLE_CONVERT_TOO_MANY_RECORD)
  // The header is no record.
  if (fieldCount > getFieldLimit(size.height - 1)) {
    messages.push(Message.PIVOT_TABLE_CONVERT_TOO_MANY_FIELD)
  }
  if (Math.max(rowItems.length, colItems.length) > maxItemCount) {
    messages.push(Message.PIVOT_TABLE_CONVERT_TOO_MANY_ITEM)
  }
  if (location.range && countCells(measure(location.range)) > maxCellCount) {
    messages.push(Message.PIVOT_TABLE_CONVERT_TOO_MANY_CELL)
  }
  return messages
}

function measure({ from, to }: PivotSource['range']): Size {
  return { height: to.row - from.row + 1, width: to.col - from.col + 1 }
}

export const countCells = ({ height, width }: Size) => height * width

/** A source of whole columns, or without an end (-1), is as large as its header and its records. */
export function measureSource({ source: { range }, records }: PivotCache): Size {
  const { row, col } = range.to
  const isOpen = row < 0 || col < 0 || row >= sheetLimits.rows - 1
  return isOpen ? { height: records.count + 1, width: records.columns.length } : measure(range)
}
