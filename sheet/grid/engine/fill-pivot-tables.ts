import { WorkbookControl } from '../../model/control/workbook-control.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { fillUnfilledTables } from '../../pivot/calc/fill-unfilled-tables.ts'
import type { ShownPivotTables } from '../../pivot/shown/shown-pivot-tables.ts'
import { measureAutoWidth } from '../plugins/auto-width.ts'

/** Of longer tables, the first rows say how wide their columns are. */
const mostMeasured = 1000
/** px: longer texts are cut. */
const mostWidth = 400

/**
 * Fills the pivot tables that their file left empty, and widens columns that are too narrow for them. Answers whether
 * there were any.
 */
export function fillPivotTables(workbook: Workbook, tables: ShownPivotTables): boolean {
  workbook.allowChanges(one => new WorkbookControl(one))
  const filled = fillUnfilledTables(workbook, tables)
  for (const { sheetId, range } of filled) {
    const sheet = workbook.getSheetById(sheetId)
    if (!sheet || !range) continue
    const { from, to } = range
    const lastRow = Math.min(to.row, from.row + mostMeasured - 1)
    for (let col = from.col; col <= to.col; col++) {
      const needed = Math.min(mostWidth, measureAutoWidth(sheet, col, from.row, lastRow) ?? 0)
      const width = sheet.getColWidth(col)
      const isHidden = width === 0
      if (!isHidden && needed > width) sheet.controller.resizeColumn(col, col, needed)
    }
  }
  return filled.length > 0
}
