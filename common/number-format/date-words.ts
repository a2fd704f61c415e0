import { BoundedCache } from '#common/bounded-cache.ts'
import { languageNumbers } from '#common/language-numbers.ts'
import { type DayName, type MonthName, NumberFormatLocale } from './number-format-locale.ts'
import { findShortNames } from './short-names.ts'

/** The words that dates and times are written in. */
export type DateWords = Pick<NumberFormatLocale, 'DAYS' | 'MONTHS' | 'AMPM' | 'SHORT_AMPM'>

/** Countries with words of their own, by the whole number of a language: its upper bits tell the country. */
const regions: ReadonlyMap<number, string> = new Map([
  [0x0c07, 'de-AT'],
  [0x0814, 'nn'],
  [0x081a, 'sr-Latn'],
  [0x0c1a, 'sr'],
  [0x141a, 'bs'],
  [0x181a, 'sr-Latn'],
  [0x1c1a, 'sr'],
  [0x201a, 'bs-Cyrl'],
  [0x241a, 'sr-Latn'],
  [0x281a, 'sr'],
  [0x2c1a, 'sr-Latn'],
  [0x301a, 'sr'],
])
const usualHalves: DateWords['AMPM'] = ['AM', 'PM']
/** Other languages take the Latin words, or have none and count to 24. */
const ownHalves: ReadonlyMap<string, DateWords['AMPM']> = new Map([
  ['ar', ['ص', 'م']],
  ['cs', ['dop.', 'odp.']],
  ['el', ['π.μ.', 'μ.μ.']],
  ['fa', ['ق.ظ', 'ب.ظ']],
  ['hu', ['de.', 'du.']],
  ['ja', ['午前', '午後']],
  ['ko', ['오전', '오후']],
  ['vi', ['SA', 'CH']],
  ['zh', ['上午', '下午']],
])

const known = new BoundedCache<string, DateWords>(50)

/** Undefined where the tag stands for the settings of whoever reads it. */
function languageOf(tag: string): string | undefined {
  // The browser refuses names that are no languages, and files may have any.
  if (/^und-/i.test(tag)) return undefined
  if (tag.includes('-')) return /^[a-z]{2,3}(?:-[a-z]{4})?(?:-[a-z]{2})?(?![a-z\d])/i.exec(tag)?.[0]
  const id = Number.parseInt(tag, 16) & 0xffff
  return regions.get(id) ?? languageNumbers[id & 0x3ff]
}

/**
 * The words of the language that a format asks for, as "407" in "[$-407]" or "de-DE"; undefined where it leaves
 * them to the reader. Beside a day, the names of months have another form in some languages.
 */
export function dateWordsOf(tag: string, isBesideDay: boolean): DateWords | undefined {
  const language = languageOf(tag)
  if (!language) return undefined
  const hasInitials = /-x-initials$/.test(tag)
  const key = `${language} ${isBesideDay} ${hasInitials}`
  const found = known.get(key)
  if (found) return found
  // Most files ask for English. Months are "Sep" in all of its countries.
  const isEnglish = /^en\b/i.test(language)
  const words = isEnglish
    ? new NumberFormatLocale()
    : createWords(language, { isBesideDay, hasInitials })
  known.set(key, words)
  return words
}

interface WordForms {
  /** Months have the form that they have in a date. */
  readonly isBesideDay: boolean
  /** Short names of days are single letters, as above the columns of a calendar. */
  readonly hasInitials: boolean
}

function createWords(language: string, { isBesideDay, hasInitials }: WordForms): DateWords {
  const writer = (options: Intl.DateTimeFormatOptions) => {
    const format = new Intl.DateTimeFormat(`${language}-u-ca-gregory`, {
      timeZone: 'UTC',
      ...options,
    })
    return (month: number, day: number) => format.formatToParts(Date.UTC(2023, month, day))
  }
  const name = (parts: readonly Intl.DateTimeFormatPart[]) =>
    parts.map(({ value }) => value).join('')
  // Spreadsheet programs leave out the point behind a short name, but in French: "janv.".
  const short = (text: string) =>
    language.startsWith('fr') ? text : text.replace(/^([^.]*)\.$/, '$1')

  const names = findShortNames(language)
  const [day, shortDay] = [
    writer({ weekday: 'long' }),
    writer({ weekday: hasInitials ? 'narrow' : 'short' }),
  ]
  const [month, shortMonth] = [writer({ month: 'long' }), writer({ month: 'short' })]
  const monthOfDay = writer({ month: 'long', day: 'numeric' })
  const nameMonth = (index: number): MonthName => {
    const alone = name(month(index, 1))
    const besideDay = monthOfDay(index, 1).find(({ type }) => type === 'month')?.value ?? alone
    // The browser may have a number there, "2" in "2月1日", or a word more: "de febrer" in Catalan.
    const whole = isBesideDay && !/[\d ]/.test(besideDay) ? besideDay : alone
    return [alone[0]!, names.months?.[index] ?? short(name(shortMonth(index, 1))), whole]
  }
  const halves = ownHalves.get(language.split('-', 1)[0]!)
  return {
    // The first of January 2023 was a Sunday.
    DAYS: Array.from({ length: 7 }, (_, index): DayName => {
      const own = hasInitials ? undefined : names.days?.[index]
      return [own ?? short(name(shortDay(0, 1 + index))), name(day(0, 1 + index))]
    }),
    MONTHS: Array.from({ length: 12 }, (_, index) => nameMonth(index)),
    AMPM: halves ?? usualHalves,
    SHORT_AMPM: halves ?? ['A', 'P'],
  }
}
