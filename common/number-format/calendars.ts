import { type DateWriters, writeDay, writeYear } from './date-text.ts'
import { padDecimal } from './decimal-digits.ts'
import { nameIslamicMonth, toIslamicDate } from './islamic-date.ts'
import { toJapaneseYear } from './japanese-year.ts'

/** The year before the first one of the republic, by which Taiwan counts */
const yearBeforeRepublic = 1911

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
      // Years before the first one have no number here, and keep that of the usual calendar.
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
