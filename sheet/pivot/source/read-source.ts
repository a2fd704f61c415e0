/*
 * Reads the cells of a pivot source as typed values, or returns the message that says why it
 * can't. The bounds are worked out first, then size and merged cells are checked, and only then
 * are cells read, with headers checked on the way.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import { Message } from '../../model/workbook/message.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isError } from '../../syntax/error-values.ts'
import type { PivotSource, PivotValue } from '../pivot-json.ts'
import { missingValue } from '../values/pivot-value.ts'

/** The cells of a source with its headers in the first row, or the reason why there are none. */
export function readPivotSourceRecords(
  workbook: Workbook,
  sheetId: string,
  range: PivotSource['range'],
): PivotValue[][] | Message {
  const sheet = workbook.getSheetById(sheetId)
  if (!sheet) return Message.PIVOT_TABLE_NO_SHEET
  const [top, left, bottom, right] = findSourceCells(sheet, range)
  // A header needs at least one row below it: rows 0 to 1 will do, row 0 alone won't.
  if (bottom <= top || right < left) return Message.PIVOT_TABLE_ROW_NOT_ENOUGH
  if (sheet.getMergePlugin()?.getOverlap(new SheetRange(top, left, bottom, right)).length) {
    return Message.PIVOT_TABLE_CONTAIN_MERGE_CELL
  }
  const rows: PivotValue[][] = []
  for (let row = top; row <= bottom; row++) {
    const values: PivotValue[] = []
    for (let col = left; col <= right; col++) {
      const value = readValue(sheet, row, col)
      const isEmpty = value.value === null || value.value === ''
      // Only headers must be filled. Empty cells further down stay in the rows as they are.
      if (row === top && isEmpty) return Message.PIVOT_TABLE_MISSING_ROW_HEADER
      values.push(value)
    }
    rows.push(values)
  }
  return rows
}

/** A source may reach to the end of its sheet (-1) or, with whole columns, beyond it. */
export function findSourceCells(sheet: Sheet, { from, to }: PivotSource['range']): RangeJson {
  // With 20 rows in the sheet, a `to.row` of -1 becomes 19. Rows and columns are open-ended
  // independently.
  const last = {
    row: to.row < 0 ? sheet.countRows() - 1 : to.row,
    col: to.col < 0 ? sheet.countCols() - 1 : to.col,
  }
  return sheet.getRangeBound(from, last)
}

function readValue(sheet: Sheet, row: number, col: number): PivotValue {
  const value = sheet.getCellFormulaValue(row, col)
  // Comes before the switch, whose default would turn an error object into a missing value.
  if (isError(value)) return { type: 'error', value: value.message }
  switch (typeof value) {
    case 'number': {
      // A date is stored as a plain number, so only the cell's number format tells the two apart.
      const isDate = sheet.getComputedCellStyle(row, col).getNumberFormat().isDateTime()
      return { type: isDate ? 'datetime' : 'number', value }
    }
    case 'boolean':
      return { type: 'boolean', value }
    case 'string':
      return { type: 'string', value }
    default:
      return missingValue
  }
}
