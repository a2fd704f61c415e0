import { childrenNamed, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'

/** Formats that name others for some values; more come from damaged files. */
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

/** Writes a number format as a code such as "#,##0.00". Empty for General. */
export function writeFormatCode(name: string | undefined, styles: OdfStyles, depth = 0): string {
  const style = families.map(family => styles.find(family, name)).find(Boolean)
  if (!style || depth > deepest) return ''
  const own = elements(style)
    .map(part => writePart(part, style))
    .join('')
  // Other formats stand for some of the values: first for those above 0, then for those below.
  const others = childrenNamed(style, 'style:map')
    .slice(0, 3)
    .map(({ attributes }) =>
      writeFormatCode(attributes['style:apply-style-name'], styles, depth + 1),
    )
  return [...others, own].join(';')
}

function writePart(part: XmlElement, style: XmlElement): string {
  const { name, attributes } = part
  const isLong = attributes['number:style'] === 'long'
  switch (name) {
    case 'number:number':
      return writeNumber(part)
    case 'number:scientific-number':
      return `${writeNumber(part)}E+${'0'.repeat(countOf(part, 'min-exponent-digits', 2))}`
    case 'number:fraction': {
      const digits = countOf(part, 'min-denominator-digits', 1)
      return `# ${'?'.repeat(digits)}/${'?'.repeat(digits)}`
    }
    case 'number:text':
      return quote(ownText(part), style)
    case 'number:currency-symbol':
      return quote(ownText(part), style)
    case 'number:text-content':
      return '@'
    case 'number:boolean':
      return ''
    case 'number:day':
      return isLong ? 'dd' : 'd'
    case 'number:month':
      return (attributes['number:textual'] === 'true' ? 'mmm' : 'm') + (isLong ? 'm' : '')
    case 'number:year':
      return isLong ? 'yyyy' : 'yy'
    case 'number:day-of-week':
      return isLong ? 'dddd' : 'ddd'
    case 'number:hours':
      return writeHours(isLong, style)
    case 'number:minutes':
      return isLong ? 'mm' : 'm'
    case 'number:seconds': {
      const decimals = countOf(part, 'decimal-places', 0)
      return (isLong ? 'ss' : 's') + (decimals > 0 ? `.${'0'.repeat(decimals)}` : '')
    }
    case 'number:am-pm':
      return 'AM/PM'
    default:
      return ''
  }
}

/** Times that go on after a day. */
function writeHours(isLong: boolean, { attributes }: XmlElement): string {
  const hours = isLong ? 'hh' : 'h'
  return attributes['number:truncate-on-overflow'] === 'false' ? `[${hours}]` : hours
}

function writeNumber(part: XmlElement): string {
  const decimals = countOf(part, 'decimal-places', 0)
  const digits = countOf(part, 'min-integer-digits', 1)
  const isGrouped = part.attributes['number:grouping'] === 'true'
  const whole = isGrouped ? `#,##${'0'.repeat(digits) || '#'}` : '0'.repeat(digits) || '#'
  // Without a number of decimals, all that there are show.
  if (part.attributes['number:decimal-places'] === undefined && !isGrouped) return 'General'
  return decimals > 0 ? `${whole}.${'0'.repeat(decimals)}` : whole
}

function countOf({ attributes }: XmlElement, name: string, usual: number): number {
  return Math.min(Math.max(Number(attributes[`number:${name}`] ?? usual) || 0, 0), 20)
}

/** In a percentage, the sign is part of the format. */
function quote(text: string, { name }: XmlElement): string {
  if (text === '') return ''
  if (name === 'number:percentage-style' && text.trim() === '%') return '%'
  if (/^[ :/.,()-]+$/.test(text)) return text
  return `"${text.replaceAll('"', '')}"`
}
