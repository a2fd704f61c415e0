import { officeCalendar } from '../../office-calendar.ts'
import { dateLetters, quoteLetters } from '../../short-date.ts'

/** A Sunday, 5 AM: hours, days and months of one digit show whether zeros stand before them. */
const someTime = Date.UTC(2023, 0, 1, 5)

const letters: Readonly<Record<string, string>> = {
  ...dateLetters,
  hour: 'h',
  minute: 'm',
  second: 's',
}
const words: Readonly<Record<string, string>> = {
  month: 'mmmm',
  weekday: 'dddd',
  dayPeriod: 'AM/PM',
}

/** How people write out a day in a language, as a number format in its words. By default as the browser does. */
export function longDateOf(language?: string): string {
  return toNumberFormat(language, { dateStyle: 'full' })
}

/** How people write a time with its seconds in a language, as a number format. */
export function longTimeOf(language?: string): string {
  return toNumberFormat(language, { timeStyle: 'medium' })
}

function toNumberFormat(language: string | undefined, style: Intl.DateTimeFormatOptions): string {
  const writer = new Intl.DateTimeFormat(language, { ...style, ...officeCalendar, timeZone: 'UTC' })
  const { language: name, region } = new Intl.Locale(writer.resolvedOptions().locale).maximize()
  const signs = writer.formatToParts(someTime).map(({ type, value }) => {
    const letter = /^\d+$/.test(value) && letters[type]
    return letter ? letter.repeat(value.length) : (words[type] ?? quoteLetters(value))
  })
  return `[$-${name}-${region}]${signs.join('')}`
}
