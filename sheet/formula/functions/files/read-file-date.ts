import { DateParser } from '../../../model/locale/date-parser.ts'
import { getTimeFormats } from '../../../model/locale/locale-data.ts'
import { oncePerLocale } from '../../../model/locale/once-per-locale.ts'
import type { ParsedDateTime } from '../../../model/locale/parsed-date-time.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { longestDate, readDate } from '../../evaluate/read-date.ts'

/** Dates in the texts of a file are written as in its author's country, wherever they are read. */
export function readFileDate(text: string, context: EvalContext): ParsedDateTime | null {
  const locale = context.getLocale()
  // Where the month is a word, as in "31-Jan-24", the day comes first everywhere.
  const isDayFirst = context.workbook.fileFormulas?.isDayFirst || /\p{L}{3}/u.test(text)
  const getParser = isDayFirst ? getDayFirst : getMonthFirst
  // Formulas make "1May" to have the number of a month.
  const spaced = text.length > longestDate ? text : text.replace(wordBesideDigit, ' ')
  return getParser(locale).parse(spaced) ?? readDate(spaced, locale)
}

const wordBesideDigit = /(?<=\d)(?=\p{L}{3})|(?<=\p{L}{3})(?=\d)/gu

const getDayFirst = createDateParser('D/M/Y', 'D-M-Y', 'D/M')
const getMonthFirst = createDateParser('M/D/Y', 'M-D-Y', 'M/D')

/** Points stand between days and months in this order everywhere. */
function createDateParser(...patterns: readonly string[]) {
  return oncePerLocale(locale => {
    const data = locale.getData()
    return new DateParser(data, [...patterns, 'D.M.Y', 'Y-M-D', 'Y/M/D'], getTimeFormats(data))
  })
}
