import { NumberFormatLocale } from '#common/number-format/number-format-locale.ts'

const english = new NumberFormatLocale()

/** American names, symbols and formats, for what neither a workbook nor the browser's language says. */
export const defaultLocaleInfo = {
  currency: 'USD',
  currency_format: '[$$]#,##0.00',
  currency_name: 'US Dollar',
  currency_sym: '$',
  date_patterns: ['M/D/Y', 'M/D'],
  days: english.DAYS,
  dec_sym: '.',
  group_sym: ',',
  /** American English, as Windows numbers languages */
  lcid: 1033,
  long_day_period: ['AM', 'PM'],
  long_time: 'hh:mm:ss AM/PM',
  months: english.MONTHS,
  short_date: 'M/d/YYYY',
  short_day_period: ['a', 'p'],
  short_time: 'hh:mm AM/PM',
} as const
