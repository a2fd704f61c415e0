/*
 * Decides for ISDATE whether a value is a date. A text is one if the parser of the locale can read
 * it. A number depends on how it is shown: by the format of the cell referred to, or else by the
 * hint on the formula being evaluated.
 */
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { getDateParser } from '../../../model/locale/date-parser.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { EvalValue } from '../../evaluate/eval-value.ts'
import { isDateHint } from '../../evaluate/number-format-hint.ts'
import { RefValue } from '../../evaluate/ref-value.ts'

/** A number is a date when it is shown as one. */
export function isDateValue(value: EvalValue, context: EvalContext): boolean | ErrorValue {
  if (value.isRowRef() || value.isColRef()) return false
  const found = value.resolve(context)
  if (isError(found)) return found
  if (typeof found === 'string') return getDateParser(context.getLocale()).parse(found) !== null
  if (typeof found !== 'number') return false
  if (value instanceof RefValue) return isDateCell(value, context)
  return isDateHint(context.item?.nfId)
}

function isDateCell(ref: RefValue, context: EvalContext): boolean {
  const sheet = context.getInstance(ref)
  const cell = ref.getCells()[0]!
  if (!sheet) return false
  const { fc } = sheet.getComputedCellStyle(cell.row, cell.col).getNumberFormat()
  // A format of the cell decides alone, so 7 shown as 0.00 is no date. The hint counts just where
  // the cell has no format.
  if (fc) return NumberFormatter.isDate(fc)
  return isDateHint(sheet.formula!.getNumberFormatHint(cell.row, cell.col))
}
