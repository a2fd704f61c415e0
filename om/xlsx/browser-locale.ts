import { msPerDay } from '#common/days.ts'
import { findShortNames } from '#common/number-format/short-names.ts'
import { officeCalendar } from '#common/office-calendar.ts'
import { shortDateOf } from '#common/short-date.ts'
import type { LocaleInfo } from '#sheet/model/locale/locale-data.ts'
import { defaultLocaleInfo } from './default-locale.ts'

export interface WorkbookLocale {
  /** a language, or language_REGION */
  readonly locale: string
  readonly locale_info: LocaleInfo
}

const intlOptions = { ...officeCalendar, timeZone: 'UTC' } as const

const someSunday = Date.UTC(2023, 0, 1)
const dateLetters: Readonly<Record<string, string>> = { year: 'Y', month: 'M', day: 'D' }

let browserLocale: WorkbookLocale | undefined

/** The first call takes as long as drawing a frame. */
export function getBrowserLocale(): WorkbookLocale {
  browserLocale ??= localeOf(new Intl.NumberFormat().resolvedOptions().locale)
  return browserLocale
}

/**
 * How people write numbers and dates in a language: files without one of their own are shown that way. Currency and
 * times stay American.
 */
export function localeOf(language: string): WorkbookLocale {
  const numberParts = new Intl.NumberFormat(language, intlOptions).formatToParts(1234567.8)
  const symbolOf = (type: string): string | undefined =>
    numberParts.find(part => part.type === type)?.value
  // In East Asia "mmm" and "ddd" are English: other codes stand for names there.
  const hasOwnNames = !/^(?:ja|ko|zh)\b/.test(language)
  return {
    locale: localeCode(language),
    locale_info: {
      ...defaultLocaleInfo,
      dec_sym: symbolOf('decimal') ?? '.',
      group_sym: symbolOf('group') ?? ',',
      // As in 12,34,567.
      group_pairs: numberParts.filter(({ type }) => type === 'integer')[1]?.value.length === 2,
      ...(hasOwnNames && listNames(language)),
      date_patterns: listDatePatterns(language),
      short_date: shortDateOf(language),
    },
  }
}

/** Dates as the language writes them, and as people type them: without blanks, words and marks of direction. */
function listDatePatterns(language: string): string[] {
  const parts = new Intl.DateTimeFormat(language, intlOptions).formatToParts(someSunday)
  const written = parts.map(({ type, value }) => dateLetters[type] ?? value).join('')
  const [separator = '/'] = /[^DMY\s\p{Cf}]/u.exec(written) ?? []
  const typed = parts.flatMap(({ type }) => dateLetters[type] ?? []).join(separator)
  return [...new Set([written, typed])]
}

/** Browsers may also name the script, as in "zh-Hans-CN", and settings of the device. */
function localeCode(tag: string): string {
  const { language, region } = new Intl.Locale(tag)
  return region ? `${language}_${region}` : language
}

function listNames(language: string): Pick<LocaleInfo, 'days' | 'months'> {
  // In these languages browsers end short names in a point, and spreadsheet programs don't: "mar/24".
  const isPlain = /^(?:da|es|nb|nl|nn|no|pt|ru|sv)\b/.test(language)
  const writeWith = (format: Intl.DateTimeFormatOptions) => {
    const names = new Intl.DateTimeFormat(language, { ...format, ...intlOptions })
    return (time: number) => (isPlain ? names.format(time).replace(/\.$/, '') : names.format(time))
  }
  const shortDay = writeWith({ weekday: 'short' })
  const wholeDay = writeWith({ weekday: 'long' })
  const initial = writeWith({ month: 'narrow' })
  const shortMonth = writeWith({ month: 'short' })
  const wholeMonth = writeWith({ month: 'long' })
  const short = findShortNames(language)
  return {
    days: Array.from({ length: 7 }, (_, day) => {
      const time = someSunday + day * msPerDay
      return [short.days?.[day] ?? shortDay(time), wholeDay(time)]
    }),
    months: Array.from({ length: 12 }, (_, month) => {
      const time = Date.UTC(2023, month, 1)
      return [initial(time), short.months?.[month] ?? shortMonth(time), wholeMonth(time)]
    }),
  }
}
