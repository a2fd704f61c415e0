import { languageNumbers } from '#common/language-numbers.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'

/**
 * Calendars with years of their own, by the language whose formats have them. Where a language has several, the byte
 * above its number chooses: 0x07041e is calendar 7 of Thai (0x041e).
 */
const calendars: ReadonlyMap<string, number> = new Map([
  ['buddhist', 0x07041e],
  ['gengou', 0x0411],
  ['hijri', 0x060401],
  ['ROC', 0x0404],
])

/** The digit one of each script, in the order of the numbers that format codes have for scripts. */
const ones = '١۱१১੧૧୧௧౧೧൧๑໑༡၁'
const firstScript = 2

/** The digit one in the numerals of East Asia, by the number in "[DBNum1]" and so on. */
const easternOnes = ['一', '壹壱', '１', '일']

/**
 * The language that a format's dates and digits are in, as a code has it: "[$-407]", or "" for that of the reader. The
 * uppermost byte of the number is the script of its digits.
 */
export function writeLanguage(style: XmlElement): string {
  const { name, attributes } = style
  const one = attributes['number:transliteration-format'] || ' '
  const script = ones.includes(one) ? ones.indexOf(one) + firstScript : 0
  const numerals = easternOnes.findIndex(signs => signs.includes(one)) + 1
  const hasWords = name === 'number:date-style' || childElement(style, 'number:am-pm')
  if (!hasWords && script === 0 && numerals === 0) return ''
  const calendar = elements(style)
    .map(part => calendars.get(part.attributes['number:calendar'] ?? ''))
    .find(Boolean)
  const number = calendar ?? languageNumber(style, numerals > 0 ? 'transliteration-' : '')
  if (number === 0) return ''
  const language = `[$-${(script * 2 ** 24 + number).toString(16)}]`
  return numerals > 0 ? `[DBNum${numerals}]${language}` : language
}

/** The number of a format's language, or with the prefix of that of its numerals. 0 where neither is known. */
function languageNumber({ attributes }: XmlElement, prefix: '' | 'transliteration-'): number {
  const name = attributes[`number:${prefix}language`] ?? easternLocale()
  const country = attributes[`number:${prefix}country`]
  const language = languageNumbers.indexOf(name.split('-', 1)[0]!)
  if (language <= 0) return 0
  // The upper byte is the country: 4 is the first of each language, which for Chinese is Taiwan, and 8 is China.
  const isSimplified = name === 'zh-CN' || (name === 'zh' && country === 'CN')
  return (isSimplified ? 0x800 : 0x400) + language
}

/**
 * Dates that name no language have words in the reader's. Codes without a language give English ones to readers in East
 * Asia, so theirs is named. Empty for all others.
 */
function easternLocale(): string {
  const { locale } = new Intl.NumberFormat().resolvedOptions()
  return /^(?:ja|ko|zh)\b/.test(locale) ? locale : ''
}
