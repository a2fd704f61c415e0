import type { DateWords } from './date-words.ts'
import { padDecimal } from './decimal-digits.ts'
import type { FormatToken, TokenKind } from './format-tokens.ts'
import type { SerialDateParts } from './serial-date.ts'

type DateWriter = (run: string, date: SerialDateParts, words: DateWords) => string

/** Years of the Buddhist calendar before the first one of the usual calendar */
const yearsOfBuddha = 543

/** By the kind of token that shows them. */
export type DateWriters = { readonly [Kind in TokenKind]?: DateWriter }

const writers: DateWriters = {
  y: (run, date) => writeYear(run, date.year),
  b: (run, date) => writeYear(run, date.year + yearsOfBuddha),
  e: (_, date) => String(date.year),
  m: writeMonth,
  d: writeDay,
  h: (run, date) => writeClockPart('hour', run, 1 + ((date.hours + 11) % 12)),
  H: (run, date) => writeClockPart('hour', run, date.hours),
  M: (run, date) => writeClockPart('minute', run, date.minutes),
  s: writeSeconds,
  A: (run, date, { AMPM, SHORT_AMPM }) =>
    (run === 'A/P' ? SHORT_AMPM : AMPM)[date.hours < 12 ? 0 : 1],
}

/** Gives nothing for a token that shows no part of a date. */
export function getDateWriter(
  token: FormatToken,
  calendar: DateWriters | undefined,
): DateWriter | undefined {
  return calendar?.[token.kind] ?? writers[token.kind]
}

export function writeYear(run: string, year: number): string {
  return run.length > 2 ? padDecimal(year % 10_000, 4) : padDecimal(year % 100, 2)
}

function writeMonth(run: string, { month }: SerialDateParts, { MONTHS }: DateWords) {
  if (run.length < 3) return padDecimal(month, run.length)
  const [initial, abbreviation, name] = MONTHS[month - 1]!
  if (run.length === 3) return abbreviation
  return run.length === 5 ? initial : name
}

export function writeDay(run: string, { day, weekday }: SerialDateParts, { DAYS }: DateWords) {
  if (run.length < 3) return padDecimal(day, run.length)
  return DAYS[weekday]![run.length === 3 ? 0 : 1]
}

/** An hour or a minute. `unit` is for the error's message. */
function writeClockPart(unit: string, run: string, value: number): string {
  if (run.length > 2) throw new Error(`bad ${unit} format: ${run}`)
  return padDecimal(value, run.length)
}

/** The fraction has a run of its own, which begins with the point. */
function writeSeconds(run: string, { seconds, fraction }: SerialDateParts): string {
  if (/^ss?$/.test(run)) return padDecimal(seconds % 60, run.length)
  if (!/^\.0+$/.test(run)) throw new Error(`bad second format: ${run}`)
  const digits = padDecimal(Math.round(fraction * 1000), 3)
  return `.${digits.padEnd(run.length - 1, '0').slice(0, run.length - 1)}`
}
