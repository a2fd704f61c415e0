import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CellInput } from './cell-input.ts'

/** ms until a date picker that has just opened lets the focus go */
const refocusDelay = 100

/**
 * Shows the host's date picker for a cell that holds dates. It takes the focus when it opens, but keys are still meant
 * for the text.
 */
export function offerDates(
  grid: GridInstance,
  sheet: Sheet,
  range: SheetRange,
  input: CellInput,
): void {
  const { row, col } = range.from
  if (!sheet.getComputedCellStyle(row, col).getNumberFormat().isDate()) return
  const { x, y, height } = grid.view.getRangeBound(range)
  grid.getUIBridge().editor.datePicker.show([x, y + height], input.textList.getPlainText())
  setTimeout(() => input.isActive && input.focus(true), refocusDelay)
}
