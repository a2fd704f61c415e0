import { type CivilDate, getCivilNow } from '#common/number-format/civil-date.ts'
import { DateParser } from '../../../model/locale/date-parser.ts'
import { getTimeFormats } from '../../../model/locale/locale-data.ts'
import type { LocaleHelper } from '../../../model/locale/locale-helper.ts'
import { oncePerLocale } from '../../../model/locale/once-per-locale.ts'
import type { ParsedDateTime } from '../../../model/locale/parsed-date-time.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { longestDate, readDate } from '../../evaluate/read-date.ts'

/** Dates in the texts of a file are written as in its author's country, wherever they are read. */
export function readFileDate(text: string, context: EvalContext): ParsedDateTime | null {
  const locale = context.getLocale()
  // Where the month is a word, as in "31-Jan-24", the day comes first everywhere.
  const isDayFirst = context.workbook.fileFormulas?.isDayFirst || /\p{L}{3}/u.test(text)
  const getParser = isDayFirst ? getDayFirstParser : getMonthFirstParser
  const spaced = text.length > longestDate ? text : spellWithSeparators(text)
  const parser = getParser(locale)
  const found =
    parser.parse(spaced) ?? readNamedMoment(spaced, parser, locale) ?? readDate(spaced, locale)
  return found && isInCalendar(found, spaced) ? toNearCentury(found, spaced) : null
}

/** Such as "1990年3月7日", "1990年3月" and "3월 7일" */
const eastAsianDate = /^\s*(?:(\d{4})\s*[年년]\s*)?(\d{1,2})\s*[月월](?:\s*(\d{1,2})\s*[日号일])?/u

function spellWithSeparators(text: string): string {
  const thisYear = getCivilNow().getUTCFullYear()
  return (
    text
      .replace(
        eastAsianDate,
        (_, year = thisYear, month: string, day = 1) => `${year}-${month}-${day}`,
      )
      // Formulas such as =MONTH(1&"May") make "1May" to get the number of a month.
      .replace(wordBesideDigit, ' ')
  )
}

/** Years of two digits are those from 1930 to 2029. */
function toNearCentury(found: ParsedDateTime, text: string): ParsedDateTime {
  const { v } = found
  const year = v.getUTCFullYear()
  if (year < 2030 || text.includes(String(year))) return found
  return { ...found, v: new Date(new Date(v).setUTCFullYear(year - 100)) as CivilDate }
}

/** Such as "Jan 15, 2024 3:00 PM" */
const namedMoment = /^(.*\p{L}.* \d{4}),? +(\d{1,2}:.*)$/u

function readNamedMoment(
  text: string,
  parser: DateParser,
  locale: LocaleHelper,
): ParsedDateTime | null {
  const [, day, time] = (text.length <= longestDate && namedMoment.exec(text)) || []
  const date = day ? readDate(day, locale) : null
  const passed = time ? parser.parseTime(time) : null
  return date && passed && parser.mergeDateTime(date, passed)
}

/** 30 February would be read as 2 March, which the text doesn't name. */
function isInCalendar({ v, t: isTimeAlone }: ParsedDateTime, text: string): boolean {
  if (isTimeAlone) return true
  const numbers = (text.match(/\d+/g) ?? []).map(Number)
  const namesMonth = /\p{L}{3}/u.test(text) || numbers.includes(v.getUTCMonth() + 1)
  if (namesMonth && numbers.includes(v.getUTCDate())) return true
  // Only the days from 29 to 31 are missing in some months.
  return !numbers.some(one => one > 28 && one < 32)
}

const wordBesideDigit = /(?<=\d)(?=\p{L}{3})|(?<=\p{L}{3})(?=\d)/gu

const getDayFirstParser = createDateParser('D/M/Y', 'D-M-Y', 'D/M')
const getMonthFirstParser = createDateParser('M/D/Y', 'M-D-Y', 'M/D')

/** With points between them, as in "5.3.2024", the day comes before the month everywhere. */
function createDateParser(...patterns: readonly string[]) {
  return oncePerLocale(locale => {
    const data = locale.getData()
    return new DateParser(
      data,
      [...patterns, 'D.M.Y', 'Y-M-D', 'Y/M/D'],
      [...getTimeFormats(data), 'h AM/PM'],
    )
  })
}
