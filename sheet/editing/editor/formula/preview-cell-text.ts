/*
 * Computes a formula that is still being typed as if it stood in the cell, and renders the result
 * with the number format that the cell would use.
 */
import { asComputing } from '../../../formula/computing.ts'
import { FormulaItemBase } from '../../../formula/depend/formula-item-base.ts'
import { getNumberFormatByHint } from '../../../formula/evaluate/number-format-hint.ts'
import type { Sheet } from '../../../model/cells/sheet.ts'
import { getLocaleConverter } from '../../../model/locale/locale-converter.ts'
import type { Coord } from '../../../range/coord.ts'
import { isEmptyValue } from '../../../shared/empty-value.ts'
import { isGeneralFormat } from '../../../shared/format-code.ts'
import { valueToString } from '../../../shared/value-text.ts'
import { closeFormulaParens } from '../../../syntax/close-parens.ts'
import { isError } from '../../../syntax/error-values.ts'

/** What the cell would show of the formula. Null while that is unfinished, or no single value. */
export function previewCellText(sheet: Sheet, { row, col }: Coord, typed: string): string | null {
  const workbook = sheet.getWorkbook()
  const locale = workbook.getLocale()
  // Brackets are closed first, so that a formula such as "=SUM(1,2" already has a result to show.
  const formula = getLocaleConverter(locale).normalizeFormula(closeFormulaParens(typed))
  const item = new FormulaItemBase()
  const options = { sheetId: sheet.sheetId, item }
  // Runs without the leading "=". The item goes along in the options, and its `isLink` and `nfId`
  // are read only after this call.
  const { error, result } = asComputing(workbook).getFormulaParser().exec(formula.slice(1), options)
  if (error || isError(result) || isEmptyValue(result) || Array.isArray(result) || item.isLink()) {
    return null
  }
  const own = sheet.getComputedCellStyle(row, col).getNumberFormat().fc
  const hinted = getNumberFormatByHint(workbook, item.nfId ?? 0)
  // The cell's own format wins unless it is general; then the formula's hint decides, and without
  // one "General".
  const code = isGeneralFormat(own) ? hinted || 'General' : own!
  return valueToString(locale.getSSF().render(code, result))
}
