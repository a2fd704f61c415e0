import { toEffective } from '#common/number-format/effective-number.ts'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import { getLocaleConverter } from '../model/locale/locale-converter.ts'
import type { LocaleHelper } from '../model/locale/locale-helper.ts'
import { isRichText } from '../model/style/rich-text.ts'
import type { RichTextValue } from '../model/style/rich-text-value.ts'
import { isEmptyValue } from '../shared/empty-value.ts'
import { isPercentFormat } from '../shared/format-code.ts'
import { valueToString } from '../shared/value-text.ts'

/**
 * What somebody edits in a cell: its value as they would type it, not as the cell shows it. A given value
 * takes the place of the stored one. Only the cell's own format counts, not that of its row or column.
 */
export function cellValueToEditorText(
  sheet: Sheet,
  row: number,
  col: number,
  given?: unknown,
): string | RichTextValue {
  const cell = sheet.getCellModel(row, col)
  const value = given ?? cell?.value
  if (isEmptyValue(value)) return ''
  const style = cell?.getCellStyle()
  const isQuoted = style?.quotePrefix
  if (isRichText(value)) return isQuoted ? value.clone().insertFirst("'") : value.clone()
  if (isQuoted) return `'${valueToString(value)}`
  return writeTypedText(sheet.getWorkbook().getLocale(), value, style?.getNumberFormat().fc)
}

/** The value as it is typed where the cell has this format. */
export function writeTypedText(
  locale: LocaleHelper,
  value: unknown,
  formatCode: string | null | undefined,
): string {
  const data = locale.getData()
  const render = (code: string) => valueToString(locale.getSSF().render(code, value))
  if (formatCode) {
    if (NumberFormatter.isDate(formatCode)) return render(data.short_date)
    if (NumberFormatter.isDuration(formatCode)) return render(data.duration)
    const isDayTime = typeof value === 'number' && value < 1
    if (isDayTime && NumberFormatter.isTime(formatCode)) return render(data.long_time)
    if (NumberFormatter.isDateTime(formatCode)) return render(data.datetime)
    if (typeof value !== 'boolean' && isPercentFormat(formatCode)) return render(formatCode)
  }
  const exact = typeof value === 'number' ? toEffective(value) : value
  return valueToString(getLocaleConverter(locale).localize(exact))
}
