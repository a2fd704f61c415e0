import { languageNumbers } from '#common/language-numbers.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'

/** Calendars with years of their own. Their language has them, and a byte above its number asks for some. */
const calendars: ReadonlyMap<string, number> = new Map([
  ['buddhist', 0x07041e],
  ['gengou', 0x0411],
  ['hijri', 0x060401],
  ['ROC', 0x0404],
])

/** The digit one of each script, in the order of the numbers that format codes have for them, from 2 on. */
const ones = '١۱१১੧૧୧௧౧೧൧๑໑༡၁'

/** The digit one in the numerals of East Asia, by the number in "[DBNum1]" and so on. */
const easternOnes = ['一', '壹壱', '１', '일']

/** Dates and digits may be those of a language that isn't the reader's. */
export function writeLanguage(style: XmlElement): string {
  const { name, attributes } = style
  const one = attributes['number:transliteration-format'] || ' '
  const digits = ones.indexOf(one) + 2
  const numerals = easternOnes.findIndex(signs => signs.includes(one)) + 1
  const hasWords = name === 'number:date-style' || childElement(style, 'number:am-pm')
  if (!hasWords && digits < 2 && numerals === 0) return ''
  const calendar = elements(style)
    .map(part => calendars.get(part.attributes['number:calendar'] ?? ''))
    .find(Boolean)
  const number = calendar ?? languageNumber(style, numerals > 0 ? 'transliteration-' : '')
  if (number === 0) return ''
  const language = `[$-${((digits < 2 ? 0 : digits * 2 ** 24) + number).toString(16)}]`
  return numerals > 0 ? `[DBNum${numerals}]${language}` : language
}

/** A format of numerals names their language even where it is the one of the whole document. */
function languageNumber({ attributes }: XmlElement, prefix: '' | 'transliteration-'): number {
  const name = attributes[`number:${prefix}language`] ?? easternReader()
  const country = attributes[`number:${prefix}country`]
  const language = languageNumbers.indexOf(name.split('-', 1)[0]!)
  if (language <= 0) return 0
  const isSimplified = name === 'zh-CN' || (name === 'zh' && country === 'CN')
  return (isSimplified ? 0x800 : 0x400) + language
}

/**
 * Dates that name no language have the reader's words. In East Asia, codes without a language mean English ones.
 * Empty for readers elsewhere.
 */
function easternReader(): string {
  const { locale } = new Intl.NumberFormat().resolvedOptions()
  return /^(?:ja|ko|zh)\b/.test(locale) ? locale : ''
}
