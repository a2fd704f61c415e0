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

const ofWorkbooks = { ...officeCalendar, timeZone: 'UTC' } as const

/** Some Sunday. */
const firstDay = Date.UTC(2023, 0, 1)
const dateLetters: Readonly<Record<string, string>> = { year: 'Y', month: 'M', day: 'D' }

let ofBrowser: WorkbookLocale | undefined

/** The first time takes as long as a frame. */
export function getBrowserLocale(): WorkbookLocale {
  ofBrowser ??= localeOf(new Intl.NumberFormat().resolvedOptions().locale)
  return ofBrowser
}

/** How people write numbers and dates in a language: files without one of their own are shown that way. */
export function localeOf(language: string): WorkbookLocale {
  const numberParts = new Intl.NumberFormat(language, ofWorkbooks).formatToParts(1234567.8)
  const symbolOf = (type: string): string | undefined =>
    numberParts.find(part => part.type === type)?.value
  const toFormats = (...formats: readonly Intl.DateTimeFormatOptions[]) =>
    formats.map(format => new Intl.DateTimeFormat(language, { ...format, ...ofWorkbooks }))
  const hasOwnNames = !/^(?:ja|ko|zh)\b/.test(language)
  // In these languages browsers end short names in a point, and spreadsheet programs don't: "mar/24".
  const isPlain = /^(?:da|es|nb|nl|nn|no|pt|ru|sv)\b/.test(language)
  const nameOf = (names: Intl.DateTimeFormat, time: number) =>
    isPlain ? names.format(time).replace(/\.$/, '') : names.format(time)
  const dayNames = toFormats({ weekday: 'short' }, { weekday: 'long' })
  const monthNames = toFormats({ month: 'narrow' }, { month: 'short' }, { month: 'long' })
  const short = findShortNames(language)
  const days = Array.from({ length: 7 }, (_, day) => {
    const [name, whole] = dayNames.map(names => nameOf(names, firstDay + day * msPerDay))
    return [short.days?.[day] ?? name!, whole!]
  })
  const months = Array.from({ length: 12 }, (_, month) => {
    const time = Date.UTC(2023, month, 1)
    const [initial, name, whole] = monthNames.map(names => nameOf(names, time))
    return [initial!, short.months?.[month] ?? name!, whole!]
  })
  const dateParts = new Intl.DateTimeFormat(language, ofWorkbooks).formatToParts(firstDay)
  return {
    locale: language.replace('-', '_'),
    locale_info: {
      ...defaultLocaleInfo,
      dec_sym: symbolOf('decimal') ?? '.',
      group_sym: symbolOf('group') ?? ',',
      // As in 12,34,567.
      group_pairs: numberParts.filter(({ type }) => type === 'integer')[1]?.value.length === 2,
      // In East Asia "mmm" and "ddd" are English: other codes stand for names there.
      ...(hasOwnNames && { days, months }),
      date_patterns: [dateParts.map(({ type, value }) => dateLetters[type] ?? value).join('')],
      short_date: shortDateOf(language),
    },
  }
}
