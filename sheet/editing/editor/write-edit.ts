import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { isRichText } from '../../model/style/rich-text.ts'
import type { RichTextValue } from '../../model/style/rich-text-value.ts'
import type { Coord } from '../../range/coord.ts'
import type { WorkbookAction } from '../action/workbook-action.ts'
import { whenDone } from '../grid/when-done.ts'
import { detectUrl } from './detect-url.ts'

export type EditedValue = string | RichTextValue

export const toText = (value: EditedValue) => (isRichText(value) ? value.getText() : value)

/** Whether the cell shows a label of a pivot table that can be renamed by typing into it */
export function isPivotLabel(sheet: Sheet, { row, col }: Coord): boolean {
  return Boolean(sheet.getCellProperty(row, col, 'pivot')?.edit)
}

/** Puts what was typed into its cell. An address becomes a link, and a new label of a pivot table its own. */
export async function writeEdit(
  grid: GridInstance,
  action: WorkbookAction,
  sheet: Sheet,
  cell: Coord,
  value: EditedValue,
): Promise<void> {
  const { row, col } = cell
  const { sheetId } = sheet
  if (isPivotLabel(sheet, cell)) {
    const typed = toText(value)
    // A label that begins like a formula was shown with the apostrophe that keeps it a text.
    const isQuoted = sheet.getComputedCellStyle(row, col).getQuotePrefix()
    const text = isQuoted ? typed.replace(/^'/, '') : typed
    await grid.getPlugin('orliPivotTable')?.setPivotCellValue(row, col, text)
    return
  }
  const link = detectUrl(value)
  const edit = link
    ? action.applyLink(sheetId, row, col, link.display, link.location)
    : action.setValues(sheetId, [[row, col, value]], 'edit')
  await whenDone(grid, edit)
}
