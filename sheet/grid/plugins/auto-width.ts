import { FilterDropdownButton, ValidationDropdownButton } from '../../cell/dropdown-buttons.ts'
import { pivotIndentWidth } from '../../cell/pivot-indent.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { layoutCell } from '../../paint/layout-cell.ts'
import { inset } from '../../paint/place-text.ts'
import { SheetRange } from '../../range/sheet-range.ts'

/** px on both sides of a text, with the line beside its cell */
const textMargin = 2 * inset + 1
/** px on one side of it, where a button stands on the other */
const buttonMargin = inset + 1

/** px at zoom 1 that the texts of the column need, or those of some of its rows. Undefined without texts. */
export function measureAutoWidth(
  sheet: Sheet,
  col: number,
  firstRow = 0,
  lastRow = sheet.countRows() - 1,
): number | undefined {
  // Pivot tables indent the labels of cells only when these are asked for.
  const column = new SheetRange(firstRow, col, lastRow, col)
  sheet.getWorkbook().getPivotTableManager().calcRenderRanges(sheet.sheetId, [column])
  let widest: number | undefined
  for (let row = firstRow; row <= lastRow; row++) {
    // A text that is spread over several columns says nothing of one.
    const merged = sheet.getMergePlugin()?.getMergedRange(row, col)
    if (merged && (merged.getWidth() > 1 || merged.from.row !== row)) continue
    const hasFilter = sheet.getFilterPlugin()?.hasDropdown(row, col) ?? false
    const text = layoutCell(sheet, row, col, { isBold: hasFilter })
    if (!text) continue
    const width = Math.ceil(text.block.getWidth()) + roomAround(sheet, row, col, hasFilter)
    widest = Math.max(widest ?? 0, width)
  }
  return widest
}

function roomAround(sheet: Sheet, row: number, col: number, hasFilter: boolean): number {
  if (hasFilter) return buttonMargin + FilterDropdownButton.getPadding()
  if (sheet.getValidationPlugin()?.hasDropdown(row, col)) {
    return buttonMargin + ValidationDropdownButton.getPadding()
  }
  const pivot = sheet.getCellProperty(row, col, 'pivot')
  if (!pivot) return textMargin
  const button = pivot.filterBtn === 'None' ? 0 : FilterDropdownButton.getPadding()
  return textMargin + pivotIndentWidth(pivot) + button
}
