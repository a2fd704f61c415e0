import {
  childElement,
  childrenNamed,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { usualSymbol } from './currency-symbols.ts'
import { writeLanguage } from './format-language.ts'
import { findLongParts } from './long-date-parts.ts'
import { countOf, writeFraction, writeNumber, writeScientific } from './number-pattern.ts'
import { quotedText } from './quoted-text.ts'

/** A format may name others for some values, and these may do so again. Only damaged files go deeper than this. */
const deepest = 4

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

/**
 * Which values the parts of a code such as "0;-0;0;@" are for where they name none, by how many parts stand before the
 * last one. That is for all other values.
 */
const usualConditions = [
  [],
  ['value()>=0'],
  ['value()>0', 'value()<0'],
  ['value()>0', 'value()<0', 'value()=0'],
]

const datesAndTimes = /^number:(?:date|time)-style$/

/** Writes a number format as a code such as "#,##0.00". Empty where there is no such format. */
export function writeFormatCode(name: string | undefined, styles: OdfStyles, depth = 0): string {
  const style = families.map(family => styles.find(family, name)).find(Boolean)
  if (!style || depth > deepest) return ''
  const own = elements(style)
    .map(part => writePart(part, style, styles))
    .join('')
  // Some values may have formats of their own, which stand first.
  const others = childrenNamed(style, 'style:map').slice(0, usualConditions.length - 1)
  const conditions = others.map(({ attributes }) => attributes['style:condition'] ?? '')
  const usual = usualConditions[others.length]!
  const areUsual = conditions.every((condition, index) => condition === usual[index])
  const codes = others.map(({ attributes }, index) => {
    const code = writeFormatCode(attributes['style:apply-style-name'], styles, depth + 1)
    return areUsual ? code : writeCondition(conditions[index]!) + code
  })
  return [...codes, own && writeLanguage(style) + own].join(';')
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
    case 'number:scientific-number':
      return writeScientific(part)
    case 'number:fraction':
      return writeFraction(part)
    case 'number:text':
    case 'loext:text': // in older files, beside a fill character
      return quote(ownText(part), style)
    case 'number:currency-symbol':
      return quote(ownText(part) || usualSymbol(attributes['number:country'], styles), style)
    case 'number:fill-character':
    case 'loext:fill-character':
      return `*${Array.from(ownText(part))[0] ?? ' '}`
    case 'number:text-content':
      return '@'
    case 'number:boolean':
      return '' // TRUE and FALSE are shown without a code.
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

/**
 * Whether a part of a date has two digits though it doesn't say so: formats may leave that to their language. Beside a
 * time, days and months always have two.
 */
function isUsuallyLong(part: string, style: XmlElement): boolean {
  const { attributes } = style
  if (attributes['number:format-source'] !== 'language') return false
  const longParts = childElement(style, 'number:hours')
    ? ['day', 'month']
    : findLongParts(attributes['number:language'], attributes['number:country'])
  return longParts.some(long => part === `number:${long}`)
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

/** Durations may go on beyond a day or an hour: the largest unit counts on then, as in "[h]:mm". */
function writeElapsed(unit: string, style: XmlElement, larger: readonly string[]): string {
  const isLargest = !larger.some(name => childElement(style, `number:${name}`))
  const goesOn = style.attributes['number:truncate-on-overflow'] === 'false'
  return isLargest && goesOn ? `[${unit}]` : unit
}

/** A text of the format, in quotes unless it is a sign that codes have without them, such as "%" or the "." of a date. */
function quote(text: string, { name }: XmlElement): string {
  if (text === '') return ''
  const sign = name === 'number:percentage-style' ? text.indexOf('%') : -1
  if (sign >= 0) return `${quotedText(text.slice(0, sign))}%${quotedText(text.slice(sign + 1))}`
  if (/^[ ()-]+$/.test(text)) return text
  // Without the backslash, "/" stands for whatever the reader's country has between the numbers of a date.
  if (datesAndTimes.test(name) && /^[ :/.,()-]+$/.test(text)) return text.replaceAll('/', '\\/')
  return quotedText(text)
}
