import { officeCalendar } from './office-calendar.ts'

/** What number formats have for the parts of a date, by the browser's names for them */
export const dateLetters: Readonly<Record<string, string>> = { year: 'y', month: 'm', day: 'd' }

/** Its month and its day have one digit, so that the browser's text shows where a zero is to stand before them. */
const someDay = Date.UTC(2023, 0, 1)

const known = new Map<string | undefined, string>()

/** For languages in which spreadsheet programs write days otherwise than browsers. */
const ofPrograms: ReadonlyMap<string, string> = new Map([
  ...['cs', 'de', 'nb', 'nn', 'no', 'pl'].map(language => [language, 'dd.mm.yyyy'] as const),
  ['da', 'dd-mm-yyyy'],
  ['en-IN', 'dd-mm-yyyy'],
  ['es', 'dd/mm/yyyy'],
  ['es-CL', 'dd-mm-yyyy'],
  ['es-PA', 'mm/dd/yyyy'],
  ['es-PR', 'mm/dd/yyyy'],
  ['es-US', 'm/d/yyyy'],
  ['it', 'dd/mm/yyyy'],
  ['ko', 'yyyy-mm-dd'],
])

/**
 * How people write days in a language, as a number format: "dd.mm.yyyy". By default in that of the browser. The first
 * time takes as long as a frame.
 */
export function shortDateOf(language?: string): string {
  const format = known.get(language) ?? findShortDate(language)
  known.set(language, format)
  return format
}

function findShortDate(language: string | undefined): string {
  const writer = new Intl.DateTimeFormat(language, { ...officeCalendar, timeZone: 'UTC' })
  const { locale } = writer.resolvedOptions()
  const format = ofPrograms.get(locale) ?? ofPrograms.get(locale.split('-', 1)[0]!)
  if (format) return format
  return writer
    .formatToParts(someDay)
    .map(({ type, value }) => dateLetters[type]?.repeat(value.length) ?? quoteLetters(value))
    .join('')
}

/** Some languages write a word or a direction mark between the numbers. */
export function quoteLetters(between: string): string {
  return between.replace(/[^\s\-/.,]+/g, '"$&"')
}
