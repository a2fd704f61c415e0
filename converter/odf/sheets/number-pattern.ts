import { childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { quotedText } from './quoted-text.ts'

/** in each part of a number, such as its decimals */
const mostDigits = 20
/** How often a number may be divided by 1000 before it is shown: up to trillions. */
const mostThousands = 4

export function writeNumber(part: XmlElement): string {
  if (!namesDecimals(part) && !isGrouped(part)) return 'General'
  const factor = Number(part.attributes['number:display-factor'] ?? 1)
  const thousands = Math.round(Math.log10(factor) / 3)
  return (
    writeWhole(part) +
    writeDecimals(part) +
    ','.repeat(Math.min(Math.max(thousands || 0, 0), mostThousands))
  )
}

/** Without a number of decimals, a number shows all that it has. */
const namesDecimals = (part: XmlElement) =>
  part.attributes['number:decimal-places'] !== undefined ||
  countOf(part, 'min-decimal-places', 0) > 0

/** ".00##": two decimals, and up to two more where they aren't 0. */
function writeDecimals(part: XmlElement): string {
  // Formats of prices may give only the least number of decimals.
  const most = countOf(part, 'decimal-places', countOf(part, 'min-decimal-places', 0))
  if (most === 0) return ''
  const fixed = Math.min(countFixedDecimals(part, most), most)
  // In our codes, ".." is a point that isn't shown where no decimals follow it.
  return `${fixed > 0 ? '.' : '..'}${'0'.repeat(fixed)}${'#'.repeat(most - fixed)}`
}

/** How many decimals are shown even if they are 0. */
function countFixedDecimals(part: XmlElement, most: number): number {
  // What is shown instead of decimals that are all 0: nothing (""), or a sign such as "--". The engine has no such signs,
  // and shows the zeros.
  const replacement = part.attributes['number:decimal-replacement']
  if (replacement?.trim()) return most
  return countOf(part, 'min-decimal-places', replacement === '' ? 0 : most)
}

/** The digits before the point, with the texts that stand between them. */
function writeWhole(part: XmlElement): string {
  const digits = countOf(part, 'min-integer-digits', 1)
  const texts = childrenNamed(part, 'number:embedded-text')
    .slice(0, mostDigits)
    .map(text => ({
      /** digits after it */
      position: Math.min(Number(text.attributes['number:position']) || 0, mostDigits),
      text: quotedText(ownText(text)),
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

export function writeFraction(part: XmlElement): string {
  const { attributes } = part
  const fixed = Number.parseInt(attributes['number:denominator-value'] ?? '', 10)
  const denominator = fixed || '?'.repeat(countOf(part, 'min-denominator-digits', 1))
  const hasWhole = attributes['number:min-integer-digits'] !== undefined
  const numerator = '?'.repeat(countOf(part, 'min-numerator-digits', 1))
  return `${hasWhole ? `${writeWhole(part)} ` : ''}${numerator}/${denominator}`
}

/** For powers of ten that show all decimals: about as many as a cell without a format shows */
const allDecimals = `..${'#'.repeat(9)}`

/** "0.00E+00", or "##0.0E+0" where the exponent has steps of three */
export function writeScientific(part: XmlElement): string {
  const missing = countOf(part, 'exponent-interval', 1) - countOf(part, 'min-integer-digits', 1)
  const exponent = '0'.repeat(countOf(part, 'min-exponent-digits', 2))
  const sign = read(part, 'forced-exponent-sign') === 'false' ? '-' : '+'
  const decimals = namesDecimals(part) ? writeDecimals(part) : allDecimals
  return `${'#'.repeat(Math.max(0, missing))}${writeWhole(part)}${decimals}E${sign}${exponent}`
}

function isGrouped({ attributes }: XmlElement): boolean {
  return attributes['number:grouping'] === 'true'
}

export function countOf(part: XmlElement, name: string, usual: number): number {
  return Math.min(Math.max(Number(read(part, name) ?? usual) || 0, 0), mostDigits)
}

/** Attributes that joined the file format late have another prefix in older files. */
const read = ({ attributes }: XmlElement, name: string) =>
  attributes[`number:${name}`] ?? attributes[`loext:${name}`]
