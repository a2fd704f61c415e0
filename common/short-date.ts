import { officeCalendar } from './office-calendar.ts'

const letters: Readonly<Record<string, string>> = { year: 'y', month: 'm', day: 'd' }

/** Some day whose month and day have one digit. */
const someDay = Date.UTC(2023, 0, 1)

const known = new Map<string | undefined, string>()

/**
 * How people write days in a language, as a number format: "d.m.yyyy". By default as the browser does. The first time
 * takes as long as a frame.
 */
export function shortDateOf(language?: string): string {
  const format = known.get(language) ?? findShortDate(language)
  known.set(language, format)
  return format
}

function findShortDate(language: string | undefined): string {
  return new Intl.DateTimeFormat(language, { ...officeCalendar, timeZone: 'UTC' })
    .formatToParts(someDay)
    .map(({ type, value }) => letters[type]?.repeat(value.length) ?? quoteLetters(value))
    .join('')
}

/** Some languages write a word or a direction mark between the numbers. */
export function quoteLetters(between: string): string {
  return between.replace(/[^\s\-/.,]+/g, '"$&"')
}
