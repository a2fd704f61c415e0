import { DateParser } from '../../../model/locale/date-parser.ts'
import { getTimeFormats } from '../../../model/locale/locale-data.ts'
import { oncePerLocale } from '../../../model/locale/once-per-locale.ts'
import type { ParsedDateTime } from '../../../model/locale/parsed-date-time.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { readDate } from '../../evaluate/read-date.ts'

/** Dates in the texts of a file are written as in its author's country, wherever they are read. */
export function readFileDate(text: string, context: EvalContext): ParsedDateTime | null {
  const locale = context.getLocale()
  // Where the month is a word, as in "31-Jan-24", the day comes first everywhere.
  const isDayFirst = context.workbook.fileFormulas?.isDayFirst || /\p{L}{3}/u.test(text)
  const getParser = isDayFirst ? getDayFirst : getMonthFirst
  return getParser(locale).parse(text) ?? readDate(text, locale)
}

const getDayFirst = createDateParser('D/M/Y', 'D-M-Y')
const getMonthFirst = createDateParser('M/D/Y', 'M-D-Y')

/** Points stand between days and months in this order everywhere. */
function createDateParser(...patterns: readonly string[]) {
  return oncePerLocale(locale => {
    const data = locale.getData()
    return new DateParser(data, [...patterns, 'D.M.Y', 'Y-M-D', 'Y/M/D'], getTimeFormats(data))
  })
}
