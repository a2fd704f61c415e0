import { secondsPerDay } from '../days.ts'
import type { DateWords } from './date-words.ts'
import { padDecimal } from './decimal-digits.ts'
import type { FormatToken, TokenKind } from './format-tokens.ts'
import { nameIslamicMonth, toIslamicDate } from './islamic-date.ts'
import { toJapaneseYear } from './japanese-year.ts'
import type { SerialDateParts } from './serial-date.ts'

type DateWriter = (run: string, date: SerialDateParts, words: DateWords) => string

/** Years of the Buddhist calendar before the first one of the usual calendar */
const yearsOfBuddha = 543
/** The year before the first one of the republic, by which Taiwan counts */
const yearBeforeRepublic = 1911

/** By the kind of token that shows them. */
type DateWriters = { readonly [Kind in TokenKind]?: DateWriter }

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

/** Years that count from the beginning of a reign, and its name. */
const japaneseWriters: DateWriters = {
  e: (run, { year, month, day }) =>
    padDecimal(toJapaneseYear(year, month, day).year, Math.min(run.length, 2)),
  g: (run, { year, month, day }) =>
    toJapaneseYear(year, month, day).names[Math.min(run.length, 3) - 1]!,
}

/**
 * Calendars other than the usual one, by the language tags that ask for them. A format can also have a language's number,
 * in hexadecimal: 411 is Japanese, 404 the Chinese of Taiwan. The first that fits counts.
 */
const calendars: readonly (readonly [tag: RegExp, writers: DateWriters])[] = [
  [
    // The first year of a reign has a sign of its own.
    /^ja-.*-x-gannen$/i,
    {
      ...japaneseWriters,
      e: (run, date, words) => japaneseWriters.e!(run, date, words).replace(/^0?1$/, '元'),
    },
  ],
  [/411$|^ja-/i, japaneseWriters],
  [
    /404$|^zh-TW\b/i,
    {
      e: (_, { year }) => String(year > yearBeforeRepublic ? year - yearBeforeRepublic : year),
      g: () => '民國',
    },
  ],
  [
    /-u-(?:.*-)?ca-islamic\b/i,
    {
      y: (run, date) => writeYear(run, toIslamicDate(date).year),
      e: (_, date) => String(toIslamicDate(date).year),
      m: (run, date) =>
        run.length < 3 ? padDecimal(toIslamicDate(date).month, run.length) : nameIslamicMonth(date),
      d: (run, date, words) =>
        run.length < 3
          ? padDecimal(toIslamicDate(date).day, run.length)
          : writeDay(run, date, words),
    },
  ],
]

/** Of the language that a format asks for; undefined for the usual calendar. */
export function calendarOf(tag: string | null): DateWriters | undefined {
  return tag === null ? undefined : calendars.find(([form]) => form.test(tag))?.[1]
}

/** Gives nothing for a token that shows no part of a date. */
export function getDateWriter(
  token: FormatToken,
  calendar: DateWriters | undefined,
): DateWriter | undefined {
  return calendar?.[token.kind] ?? writers[token.kind]
}

function writeYear(run: string, year: number): string {
  return run.length > 2 ? padDecimal(year % 10_000, 4) : padDecimal(year % 100, 2)
}

function writeMonth(run: string, { month }: SerialDateParts, { MONTHS }: DateWords) {
  if (run.length < 3) return padDecimal(month, run.length)
  const [initial, abbreviation, name] = MONTHS[month - 1]!
  if (run.length === 3) return abbreviation
  return run.length === 5 ? initial : name
}

function writeDay(run: string, { day, weekday }: SerialDateParts, { DAYS }: DateWords) {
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

/** seconds */
const elapsedUnits = [
  ['h', 3600],
  ['m', 60],
  ['s', 1],
] as const

/**
 * The time passed since serial 0, counted in one unit: "[h]" goes on beyond 24. Beside a larger unit, as in
 * "[h]:[mm]", it is what that one leaves. `blocks` are all of the section.
 */
export function writeElapsed(
  block: string,
  date: SerialDateParts,
  blocks: readonly string[],
): string {
  const letters = block.slice(1, -1)
  const unit = elapsedUnits.findIndex(([letter]) => letter === letters[0])
  if (unit < 0 || !/^(.)\1?$/.test(letters)) throw new Error(`bad abstime format: ${block}`)
  const larger = elapsedUnits
    .slice(0, unit)
    .findLast(([letter]) => blocks.some(one => one[1] === letter))
  const passed = secondsPerDay * date.days + date.seconds
  const counted = larger ? passed % larger[1] : passed
  return padDecimal(Math.floor(counted / elapsedUnits[unit]![1]), letters.length)
}
