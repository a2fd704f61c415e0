import type { LocaleInfo } from '#sheet/model/locale/locale-data.ts'
import { defaultLocaleInfo } from './default-locale.ts'

export interface WorkbookLocale {
  /** a language, or language_REGION */
  readonly locale: string
  readonly locale_info: LocaleInfo
}

/** Some Sunday. */
const firstDay = Date.UTC(2023, 0, 1)
const dateLetters: Readonly<Record<string, string>> = { year: 'Y', month: 'M', day: 'D' }

/** How people write numbers and dates in a language: files without one of their own are shown that way. */
export function localeOf(language: string): WorkbookLocale {
  const numberParts = new Intl.NumberFormat(language).formatToParts(1234567.8)
  const symbolOf = (type: string): string | undefined =>
    numberParts.find(part => part.type === type)?.value
  const nameOf = (time: number, options: Intl.DateTimeFormatOptions): string =>
    new Intl.DateTimeFormat(language, { ...options, timeZone: 'UTC' }).format(time)

  const days = Array.from({ length: 7 }, (_, day) =>
    (['short', 'long'] as const).map(weekday => nameOf(firstDay + day * 86_400_000, { weekday })),
  )
  const months = Array.from({ length: 12 }, (_, month) =>
    (['narrow', 'short', 'long'] as const).map(name =>
      nameOf(Date.UTC(2023, month, 1), { month: name }),
    ),
  )
  const dateParts = new Intl.DateTimeFormat(language, {
    calendar: 'gregory',
    timeZone: 'UTC',
  }).formatToParts(firstDay)
  return {
    locale: language.replace('-', '_'),
    locale_info: {
      ...defaultLocaleInfo,
      dec_sym: symbolOf('decimal') ?? '.',
      group_sym: symbolOf('group') ?? ',',
      days,
      months,
      date_patterns: [dateParts.map(({ type, value }) => dateLetters[type] ?? value).join('')],
      // Of "01" both digits are written.
      short_date: dateParts
        .map(({ type, value }) => dateLetters[type]?.repeat(value.length) ?? value)
        .join('')
        .replaceAll('D', 'd'),
    },
  }
}
