export type DayName = readonly [abbreviation: string, name: string]
export type MonthName = readonly [initial: string, abbreviation: string, name: string]

const dayNames = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday']
const monthNames = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
]

/** The words and symbols that a formatter shows. */
export class NumberFormatLocale {
  /** Sunday first */
  DAYS: readonly DayName[] = dayNames.map(name => [name.slice(0, 3), name])
  MONTHS: readonly MonthName[] = monthNames.map(name => [name[0]!, name.slice(0, 3), name])
  DEC = '.'
  GROUP = ','
  /** In India, digits above a thousand stand in pairs: "12,34,567". */
  PAIRS = false
  AMPM: readonly [string, string] = ['AM', 'PM']
  SHORT_AMPM: readonly [string, string] = ['A', 'P']
  CURRENCY_SYM: string | undefined

  /** Takes a text with "." as point and "," between groups. */
  toLocaleNumber(written: string): string {
    const text = this.PAIRS ? written.replace(thousands, groupInPairs) : written
    if (this.DEC === '.' && this.GROUP === ',') return text
    // Found first: the group symbol may be a point itself.
    const point = text.indexOf('.')
    if (point < 0) return this.#localizeGroups(text)
    const [integer, fraction] = [text.slice(0, point), text.slice(point + 1)]
    return this.#localizeGroups(integer) + this.DEC + this.#localizeGroups(fraction)
  }

  #localizeGroups(text: string): string {
    return text.replaceAll(',', () => this.GROUP)
  }
}

const thousands = /^\d{1,3}(?:,\d{3})+(?!\d)/

function groupInPairs(whole: string): string {
  return whole.replaceAll(',', '').replace(/\B(?=(?:\d\d)*\d{3}$)/g, ',')
}

/** The member of a workbook's locale data that sets each field. */
export const localeKeyMap = {
  months: 'MONTHS',
  days: 'DAYS',
  dec_sym: 'DEC',
  group_sym: 'GROUP',
  group_pairs: 'PAIRS',
  long_day_period: 'AMPM',
  short_day_period: 'SHORT_AMPM',
  currency_sym: 'CURRENCY_SYM',
} as const satisfies Readonly<Record<string, keyof NumberFormatLocale>>
