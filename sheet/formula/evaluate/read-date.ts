import { DateParser, getDateParser } from '../../model/locale/date-parser.ts'
import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { oncePerLocale } from '../../model/locale/once-per-locale.ts'
import type { ParsedDateTime } from '../../model/locale/parsed-date-time.ts'

/** With the month's name, a date means the same day in every order. */
const namedPatterns = ['D-M-Y', 'M-D-Y', 'D-M', 'M-D']
const getNamedParser = oncePerLocale(locale => new DateParser(locale.getData(), namedPatterns, []))

/** Characters. Longer texts aren't taken apart in search of a month's name. */
export const longestDate = 40

/** A date or time as the locale writes it, or a date like "01-Jan-2024", "March 5, 2024" and "Jan 2024". */
export function readDate(text: string, locale: LocaleHelper): ParsedDateTime | null {
  const known = getDateParser(locale).parse(text)
  if (known || text.length > longestDate || !/\p{L}/u.test(text) || !/\d/.test(text)) return known
  const words = text.trim().split(/[\s,./-]+/)
  if (words.length === 2 && /^\d{4}$/.test(words[1]!)) words.unshift('1')
  return getNamedParser(locale).parseDate(words.join('-'))
}
