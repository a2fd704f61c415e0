import { languageNumbers } from '#common/language-numbers.ts'
import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { findLongParts } from './usual-digits.ts'

/** Formats that name others for some values; more come from damaged files. */
const deepest = 4

/** Of one kind, such as decimals: no number has more. */
const mostDigits = 20

/** The kinds of elements that describe numbers, dates and texts. */
const families = [
  'number:number-style',
  'number:currency-style',
  'number:percentage-style',
  'number:date-style',
  'number:time-style',
  'number:boolean-style',
  'number:text-style',
]

/** What the parts of a format hold for where they say nothing of it, by how many others there are. */
const usualConditions = [
  [],
  ['value()>=0'],
  ['value()>0', 'value()<0'],
  ['value()>0', 'value()<0', 'value()=0'],
]

const isTime = /^number:(?:date|time)-style$/

/** Writes a number format as a code such as "#,##0.00". Empty for General. */
export function writeFormatCode(name: string | undefined, styles: OdfStyles, depth = 0): string {
  const style = families.map(family => styles.find(family, name)).find(Boolean)
  if (!style || depth > deepest) return ''
  const own = elements(style)
    .map(part => writePart(part, style, styles))
    .join('')
  // Other formats stand for some of the values.
  const others = childrenNamed(style, 'style:map').slice(0, 3)
  const conditions = others.map(({ attributes }) => attributes['style:condition'] ?? '')
  const usual = usualConditions[others.length]!
  const areUsual = conditions.every((condition, index) => condition === usual[index])
  const codes = others.map(({ attributes }, index) => {
    const code = writeFormatCode(attributes['style:apply-style-name'], styles, depth + 1)
    return areUsual ? code : writeCondition(conditions[index]!) + code
  })
  return [...codes, own && writeLanguage(style) + own].join(';')
}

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
function writeLanguage(style: XmlElement): string {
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

function writeCondition(condition: string): string {
  return `[${condition.replace('value()', '').replace('!=', '<>')}]`
}

function writePart(part: XmlElement, style: XmlElement, styles: OdfStyles): string {
  const { name, attributes } = part
  const isLong = attributes['number:style'] === 'long' || isUsuallyLong(name, style)
  switch (name) {
    case 'style:text-properties':
      return colorNames.get(attributes['fo:color']?.toLowerCase() ?? '') ?? ''
    case 'number:number':
      return writeNumber(part)
    case 'number:scientific-number': {
      const missing = countOf(part, 'exponent-interval', 1) - countOf(part, 'min-integer-digits', 1)
      const exponent = '0'.repeat(countOf(part, 'min-exponent-digits', 2))
      const sign = read(part, 'forced-exponent-sign') === 'false' ? '-' : '+'
      return `${'#'.repeat(Math.max(0, missing))}${writeNumber(part)}E${sign}${exponent}`
    }
    case 'number:fraction':
      return writeFraction(part)
    case 'number:text':
    // Older programs write what stands beside a fill character by names of their own.
    case 'loext:text':
      return quote(ownText(part), style)
    case 'number:currency-symbol':
      return quote(ownText(part) || usualSymbol(attributes['number:country'], styles), style)
    case 'number:fill-character':
    case 'loext:fill-character':
      return `*${ownText(part).slice(0, 1) || ' '}`
    case 'number:text-content':
      return '@'
    case 'number:boolean':
      return ''
    case 'number:day':
      return isLong ? 'dd' : 'd'
    case 'number:month':
      return (attributes['number:textual'] === 'true' ? 'mmm' : 'm') + (isLong ? 'm' : '')
    case 'number:era':
      return isLong ? 'ggg' : 'g'
    case 'number:year':
      if (/^(?:gengou|ROC)$/.test(attributes['number:calendar'] ?? '')) return isLong ? 'ee' : 'e'
      return isLong ? 'yyyy' : 'yy'
    case 'number:day-of-week':
      return isLong ? 'dddd' : 'ddd'
    case 'number:hours':
      return writeElapsed(isLong ? 'hh' : 'h', style, [])
    case 'number:minutes':
      return writeElapsed(isLong ? 'mm' : 'm', style, ['hours'])
    case 'number:seconds': {
      const decimals = countOf(part, 'decimal-places', 0)
      const seconds = writeElapsed(isLong ? 'ss' : 's', style, ['hours', 'minutes'])
      return seconds + (decimals > 0 ? `.${'0'.repeat(decimals)}` : '')
    }
    case 'number:am-pm':
      return 'AM/PM'
    default:
      return ''
  }
}

/** Dates that are left to their language say nothing of their digits. Beside a time, days and months have two. */
function isUsuallyLong(part: string, style: XmlElement): boolean {
  const { attributes } = style
  if (attributes['number:format-source'] !== 'language') return false
  const longParts = childElement(style, 'number:hours')
    ? ['day', 'month']
    : findLongParts(attributes['number:language'], attributes['number:country'])
  return longParts.some(long => part === `number:${long}`)
}

/** What countries write beside their prices. */
const currencySymbols: readonly (readonly [symbol: string, countries: string])[] = [
  ['$', 'US CA AU NZ MX AR CL CO HK SG TW'],
  ['£', 'GB'],
  ['¥', 'JP CN'],
  ['₹', 'IN'],
  ['₩', 'KR'],
  ['₽', 'RU'],
  ['₺', 'TR'],
  ['₪', 'IL'],
  ['₴', 'UA'],
  ['฿', 'TH'],
  ['₫', 'VN'],
  ['R$', 'BR'],
  ['R', 'ZA'],
  ['CHF', 'CH LI'],
  ['kr', 'SE NO DK IS'],
  ['zł', 'PL'],
  ['Kč', 'CZ'],
  ['Ft', 'HU'],
  ['€', 'AT BE BG CY DE EE ES FI FR GR HR IE IT LT LU LV MT NL PT SI SK'],
]

/** A format may leave its currency to the country of the document. */
function usualSymbol(country: string | undefined, styles: OdfStyles): string {
  const own = country ?? styles.propertiesOf('table-cell', undefined).get('fo:country')
  return currencySymbols.find(([, countries]) => own && countries.includes(own))?.[0] ?? ''
}

/** The colours that format codes have a name for. */
const colorNames: ReadonlyMap<string, string> = new Map([
  ['#000000', '[Black]'],
  ['#0000ff', '[Blue]'],
  ['#00ffff', '[Cyan]'],
  ['#00ff00', '[Green]'],
  ['#ff00ff', '[Magenta]'],
  ['#ff0000', '[Red]'],
  ['#ffffff', '[White]'],
  ['#ffff00', '[Yellow]'],
])

/** Times may go on after a day. The largest unit counts them then. */
function writeElapsed(unit: string, style: XmlElement, larger: readonly string[]): string {
  const isLargest = !larger.some(name => childElement(style, `number:${name}`))
  const goesOn = style.attributes['number:truncate-on-overflow'] === 'false'
  return isLargest && goesOn ? `[${unit}]` : unit
}

function writeNumber(part: XmlElement): string {
  // Prices may have the least number of decimals alone.
  const least = countOf(part, 'min-decimal-places', 0)
  const decimals = countOf(part, 'decimal-places', least)
  // Without a number of decimals, all that there are show.
  const isGiven = part.attributes['number:decimal-places'] !== undefined || least > 0
  if (!isGiven && !isGrouped(part)) return 'General'
  // What stands for decimals that are all 0: nothing, or a sign such as "--", in whose place these show.
  const replacement = part.attributes['number:decimal-replacement']
  const usual = replacement === '' ? 0 : decimals
  const fixed = replacement?.trim()
    ? decimals
    : Math.min(countOf(part, 'min-decimal-places', usual), decimals)
  const scale = Math.round(Math.log10(Number(part.attributes['number:display-factor'] ?? 1)) / 3)
  return (
    writeWhole(part) +
    (decimals > 0
      ? `${fixed > 0 ? '.' : '..'}${'0'.repeat(fixed)}${'#'.repeat(decimals - fixed)}`
      : '') +
    ','.repeat(Math.min(Math.max(scale || 0, 0), 4))
  )
}

/** The digits before the point, with the texts that stand between them. */
function writeWhole(part: XmlElement): string {
  const digits = countOf(part, 'min-integer-digits', 1)
  const texts = childrenNamed(part, 'number:embedded-text')
    .slice(0, mostDigits)
    .map(text => ({
      /** digits after it */
      position: Math.min(Number(text.attributes['number:position']) || 0, mostDigits),
      text: `"${ownText(text).replaceAll('"', '')}"`,
    }))
  const length = Math.max(digits, isGrouped(part) ? 4 : 1, ...texts.map(text => text.position + 1))
  let whole = ''
  for (let position = 0; position < length; position++) {
    if (isGrouped(part) && position === 3) whole = `,${whole}`
    for (const { text } of texts.filter(each => each.position === position)) whole = text + whole
    whole = (position < digits ? '0' : '#') + whole
  }
  return whole
}

function writeFraction(part: XmlElement): string {
  const { attributes } = part
  const fixed = Number.parseInt(attributes['number:denominator-value'] ?? '', 10)
  const denominator = fixed || '?'.repeat(countOf(part, 'min-denominator-digits', 1))
  const hasWhole = attributes['number:min-integer-digits'] !== undefined
  const numerator = '?'.repeat(countOf(part, 'min-numerator-digits', 1))
  return `${hasWhole ? `${writeWhole(part)} ` : ''}${numerator}/${denominator}`
}

function isGrouped({ attributes }: XmlElement): boolean {
  return attributes['number:grouping'] === 'true'
}

function countOf(part: XmlElement, name: string, usual: number): number {
  return Math.min(Math.max(Number(read(part, name) ?? usual) || 0, 0), mostDigits)
}

/** What became a part of the format late had a name of the program's own before. */
const read = ({ attributes }: XmlElement, name: string) =>
  attributes[`number:${name}`] ?? attributes[`loext:${name}`]

/** In a percentage, the sign is part of the format. Between numbers, points and the like mean something. */
function quote(text: string, { name }: XmlElement): string {
  if (text === '') return ''
  const sign = name === 'number:percentage-style' ? text.indexOf('%') : -1
  if (sign >= 0) return `${literal(text.slice(0, sign))}%${literal(text.slice(sign + 1))}`
  if (/^[ ()-]+$/.test(text)) return text
  // A mere "/" would be the sign that a country has between the numbers of its dates.
  if (isTime.test(name) && /^[ :/.,()-]+$/.test(text)) return text.replaceAll('/', '\\/')
  return literal(text)
}

function literal(text: string): string {
  return text && `"${text.replaceAll('"', '')}"`
}
