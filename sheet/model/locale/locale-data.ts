import {
  type DayName,
  localeKeyMap,
  type MonthName,
  type NumberFormatLocale,
} from '#common/number-format/number-format-locale.ts'

/** What a workbook says of its locale; everything may be missing. */
export type LocaleInfo = Readonly<Record<string, unknown>>

/** Names, symbols and patterns of a workbook's locale. */
export interface LocaleData {
  readonly months: readonly MonthName[]
  /** Sunday first */
  readonly days: readonly DayName[]
  readonly dec_sym: string
  readonly group_sym: string
  readonly currency_sym?: string
  /** "D", "M" and "Y" stand for the day, the month and the year. */
  readonly date_patterns: readonly string[]
  readonly long_time: string
  readonly short_time: string
  /** What the locale calls AM and PM */
  readonly long_day_period: readonly [morning: string, afternoon: string]
  readonly short_day_period: readonly [morning: string, afternoon: string]
  readonly short_date: string
  /** what stands between hours and minutes */
  readonly time_sym: string
  readonly datetime: string
  readonly duration: string
  /** texts of pivot tables */
  readonly pivot_table?: Readonly<Record<string, string>>
  readonly [key: string]: unknown
}

/** Patterns that every locale understands. */
const commonDatePatterns = ['Y-M-D', 'Y/M/D']

/** The formatter's names and symbols, the defaults for the rest, and over them what the workbook says. */
export function createLocaleData(info: LocaleInfo, formatter: NumberFormatLocale): LocaleData {
  const names = Object.entries(localeKeyMap).map(([key, field]) => [key, formatter[field]])
  const data = {
    date_patterns: ['M/D/Y', 'M/D'],
    long_time: 'hh:mm:ss AM/PM',
    short_time: 'hh:mm AM/PM',
    short_date: 'M/d/YYYY',
    ...Object.fromEntries(names),
    ...info,
  } as LocaleData
  const time_sym = data.time_sym ?? findTimeSymbol(data.short_time)
  const derived: LocaleInfo = {
    time_sym,
    datetime: `${data.short_date} ${['hh', 'mm', 'ss'].join(time_sym)}`,
    duration: ['[hh]', 'mm', 'ss'].join(time_sym),
  }
  const date_patterns = [...new Set([...data.date_patterns, ...commonDatePatterns])]
  return { ...derived, ...data, date_patterns }
}

/** Time formats of the locale, and those without AM and PM. */
export function getTimeFormats(data: LocaleData): readonly string[] {
  const { long_time, short_time, time_sym } = data
  const plain = [['hh', 'mm', 'ss'].join(time_sym), ['hh', 'mm'].join(time_sym)]
  return [...new Set([long_time, short_time, ...plain])]
}

/** What follows the hours, which some write as "HH". Without the "^" a long text would be searched from each of its letters. */
function findTimeSymbol(shortTime: string): string {
  return /^.*h(.)/is.exec(shortTime)?.[1] ?? ':'
}
