import type { Sheet } from '../../model/cells/sheet.ts'
import { isChangeEffective, type ValueChange } from '../../model/cells/value-change.ts'
import { isRichText } from '../../model/style/rich-text.ts'
import { Message } from '../../model/workbook/message.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import { isError } from '../../syntax/error-values.ts'
import type { ValidationRule } from './validation-rule.ts'

interface CheckedCells {
  readonly sheet: Sheet
  getCellValidation(row: number, col: number): ValidationRule | undefined
  getCellInvalid(row: number, col: number): boolean
}

/** Puts null in place of changes that a rejecting rule forbids, and says so once. */
export function refuseInvalidChanges(
  cells: CheckedCells,
  rows: (ValueChange | null)[],
  source: string | undefined,
): void {
  // What another person has entered already holds for everybody.
  if (source === 'remote') return
  let isRefused = false
  for (const [at, change] of rows.entries()) {
    if (!change) continue
    const [row, col, , now, , isQuoted] = change
    const rule = cells.getCellValidation(row, col)
    if (!rule?.isReject()) continue
    // The same wrong value again: there is nothing to undo, but somebody should know.
    if (!isChangeEffective(change)) {
      if (cells.getCellInvalid(row, col)) isRefused = true
    } else if (!rule.preValidate(row, col, readTyped(cells.sheet, now, Boolean(isQuoted)))) {
      rows[at] = null
      isRefused = true
    }
  }
  if (isRefused) cells.sheet.getWorkbook().getNotifier()?.onAlert(Message.INVALID_CHANGE)
}

/** What the cell would hold, which for a formula is its result. */
function readTyped(sheet: Sheet, value: unknown, isQuoted: boolean): unknown {
  if (isRichText(value)) return value.getText()
  if (!isFormulaText(value) || isQuoted) return value
  const workbook = sheet.getWorkbook()
  if (!workbook.canCompute()) return undefined
  const { error, result } = workbook
    .getFormulaParser()
    .exec(value.slice(1), { sheetId: sheet.sheetId })
  const first = error ?? getFirstValue(result)
  return isError(first) ? first.message : first
}
