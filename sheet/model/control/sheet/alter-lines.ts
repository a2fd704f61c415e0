import type { Sheet } from '../../cells/sheet.ts'
import { sheetLimits } from '../../cells/sheet-limits.ts'
import type { Axis } from '../../range/coord.ts'
import type { RestoreData } from './restore-data.ts'

/** How new rows or columns come about. */
export interface NewLines {
  readonly index: number
  readonly amount?: number | null | undefined
  /** The line whose look they take on. */
  readonly reference?: number | undefined
  /** They only make room for a value that was written beyond the sheet's end. */
  readonly isImplicit: boolean
  readonly restored?: RestoreData | null | undefined
}

/** Gives how many came. */
export function createLines(
  sheet: Sheet,
  axis: Axis,
  { index, amount, reference, isImplicit, restored }: NewLines,
): number {
  const lineCount = countLines(sheet, axis)
  const at = index < 0 || index > lineCount ? lineCount : index
  const limit = axis === 'row' ? sheetLimits.rows : sheetLimits.cols
  const count = Math.min(amount || 1, limit - lineCount)
  if (count <= 0) return 0
  const name = axis === 'row' ? 'Row' : 'Col'
  const args = [at, count, reference, isImplicit, restored]
  sheet.runHooks(`beforeCreate${name}`, ...args)
  if (axis === 'row') sheet.createRow(at, count, reference)
  else sheet.createCol(at, count, reference)
  sheet.getHyperlinkModel().createRowCol(axis, at, count)
  sheet.getWorkbook().getPivotTableManager()?.onAlterGrid(sheet.sheetId, axis, at, count)
  sheet.runHooks(`afterCreate${name}`, ...args)
  return count
}

/** Gives how many went. A sheet keeps at least one row and one column. */
export function removeLines(
  sheet: Sheet,
  axis: Axis,
  index: number,
  amount: number | null | undefined,
): number {
  const lineCount = countLines(sheet, axis)
  const wanted = amount || 1
  if (index < 0 || index >= lineCount || wanted < 0) return 0
  if (index === 0 && wanted >= lineCount) return 0
  const count = Math.min(wanted, lineCount - index)
  const name = axis === 'row' ? 'Row' : 'Col'
  sheet.runHooks(`beforeRemove${name}`, index, count)
  if (axis === 'row') sheet.removeRow(index, count)
  else sheet.removeCol(index, count)
  sheet.getHyperlinkModel().removeRowCol(axis, index, count)
  sheet.getWorkbook().getPivotTableManager()?.onAlterGrid(sheet.sheetId, axis, index, -count)
  sheet.runHooks(`afterRemove${name}`, index, count)
  return count
}

function countLines(sheet: Sheet, axis: Axis): number {
  return axis === 'row' ? sheet.countRows() : sheet.countCols()
}
