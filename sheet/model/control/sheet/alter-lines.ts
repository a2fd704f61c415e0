import type { Axis } from '../../../range/coord.ts'
import type { Sheet } from '../../cells/sheet.ts'
import { sheetLimits } from '../../cells/sheet-limits.ts'
import { getLineHook } from '../../plugin/line-hooks.ts'
import type { RestoreData } from '../../plugin/restore-data.ts'

/** How new rows or columns come about. */
export interface NewLines {
  /** New lines come to the end where the sheet has no line of this number. */
  readonly index: number
  /** How many lines come: one where it is missing, or 0 */
  readonly amount?: number | null | undefined
  /** The line whose look they take on. */
  readonly reference?: number | undefined
  /** The lines only make room for a value that was written beyond the sheet's end. */
  readonly isImplicit?: boolean
  readonly restored?: RestoreData | null
}

/** Gives how many came. */
export function createLines(
  sheet: Sheet,
  axis: Axis,
  { index, amount, reference, isImplicit = false, restored }: NewLines,
): number {
  const lineCount = sheet.countLines(axis)
  const at = index < 0 || index > lineCount ? lineCount : index
  const limit = axis === 'row' ? sheetLimits.rows : sheetLimits.cols
  const count = Math.min(amount || 1, limit - lineCount)
  if (count <= 0) return 0
  const args = [at, count, reference, isImplicit, restored] as const
  sheet.runHooks(getLineHook('beforeCreate', axis), ...args)
  if (axis === 'row') sheet.createRow(at, count, reference)
  else sheet.createCol(at, count, reference)
  sheet.getHyperlinkModel().createRowCol(axis, at, count)
  sheet.getWorkbook().getPivotTableManager().onAlterGrid?.(sheet.sheetId, axis, at, count)
  sheet.runHooks(getLineHook('afterCreate', axis), ...args)
  return count
}

/** Gives how many went. A sheet keeps at least one row and one column. */
export function removeLines(
  sheet: Sheet,
  axis: Axis,
  index: number,
  amount: number | null | undefined,
): number {
  const lineCount = sheet.countLines(axis)
  const wanted = amount || 1
  if (index < 0 || index >= lineCount || wanted < 0) return 0
  if (index === 0 && wanted >= lineCount) return 0
  const count = Math.min(wanted, lineCount - index)
  sheet.runHooks(getLineHook('beforeRemove', axis), index, count)
  if (axis === 'row') sheet.removeRow(index, count)
  else sheet.removeCol(index, count)
  sheet.getHyperlinkModel().removeRowCol(axis, index, count)
  sheet.getWorkbook().getPivotTableManager().onAlterGrid?.(sheet.sheetId, axis, index, -count)
  sheet.runHooks(getLineHook('afterRemove', axis), index, count)
  return count
}
