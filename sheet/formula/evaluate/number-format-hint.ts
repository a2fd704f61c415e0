import type { EvalWorkbook } from './workbook-access.ts'

/**
 * How a formula's result is to be shown when its cell has no format of its own. Positive hints are ids
 * of the workbook's number formats; 0 is none.
 */
export const FormatHint = {
  DATETIME: -1,
  DATE: -2,
  TIME: -3,
  CURRENCY: -4,
  PERCENTAGE: -5,
} as const
export type FormatHint = (typeof FormatHint)[keyof typeof FormatHint]

/** Not for a day with a time: ISDATE(NOW()) is FALSE. */
export function isDateHint(hint: number | undefined): boolean {
  return hint === FormatHint.DATE
}

/** The keys of the locale's formats. Its currency format goes by two names. */
const localeKeys: ReadonlyMap<number, readonly string[]> = new Map([
  [FormatHint.DATETIME, ['datetime']],
  [FormatHint.DATE, ['short_date']],
  [FormatHint.TIME, ['long_time']],
  [FormatHint.CURRENCY, ['current_format', 'currency_format']],
])

/** The format code that a hint stands for; empty when there is none. */
export function getNumberFormatByHint(
  workbook: Pick<EvalWorkbook, 'getLocale' | 'getStyleManager'>,
  hint: number,
): string {
  if (hint === FormatHint.PERCENTAGE) return '0.00%'
  if (hint > 0) return workbook.getStyleManager().getNumberFormat(hint).fc ?? ''
  const data = workbook.getLocale().getData()
  const codes = localeKeys.get(hint)?.map(key => data[key])
  return codes?.find((code): code is string => typeof code === 'string') ?? ''
}
