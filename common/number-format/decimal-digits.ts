import { toEffective } from './effective-number.ts'
import { shiftDecimalPoint } from './shift-decimal-point.ts'

/** A decimal number as written: `digits` × 10^`exponent`. */
interface DecimalDigits {
  readonly negative: boolean
  /** without leading zeros; empty for zero */
  readonly digits: string
  readonly exponent: number
}

const decimalForm = /^([+-]?)(\d*)(?:\.(\d*))?(?:e([+-]?\d+))?$/i

/** From here on, a float has no fraction that could be rounded. */
const noFractionFrom = 2 ** 53

function readDecimal(text: string): DecimalDigits | null {
  const [, sign, integer = '', fraction = '', exponent = 0] = decimalForm.exec(text) ?? []
  if (sign === undefined || integer + fraction === '') return null
  return {
    negative: sign === '-',
    digits: (integer + fraction).replace(/^0+/, ''),
    exponent: Number(exponent) - fraction.length,
  }
}

/**
 * Keeps the first `count` digits, or all where there are no more. Halves go away from zero. A carry through nines makes a
 * zero more: 9996 to three digits is 1000 × 10.
 */
function roundDigits(decimal: DecimalDigits, count: number): DecimalDigits {
  const { negative, digits } = decimal
  const dropped = digits.length - count
  if (dropped <= 0) return decimal
  const kept = digits.slice(0, count)
  return {
    negative,
    digits: digits[count]! >= '5' ? String(BigInt(kept) + 1n) : kept,
    exponent: decimal.exponent + dropped,
  }
}

/**
 * The number that a text with "." names, rounded to 15 digits as written, not as its float happens to
 * lie. Not a number where the text is none.
 */
export function getValidNumber(text: string): number {
  const decimal = readDecimal(text)
  if (!decimal) return Number.NaN
  const { negative, digits, exponent } = roundDigits(decimal, 15)
  return Number(`${negative ? '-' : ''}${digits || '0'}e${exponent}`)
}

/** The shortest text that reads back as the same number, written without exponent. */
export function decimalText(value: number): string {
  const text = String(value)
  if (!text.includes('e')) return text
  const { negative, digits, exponent } = readDecimal(text)!
  const plain =
    exponent < 0 ? `0.${digits.padStart(-exponent, '0')}` : digits + '0'.repeat(exponent)
  return negative ? `-${plain}` : plain
}

/**
 * Rounds the decimal text, so that 1.005 to two places is 1.01. Halves go away from zero. Of fractions, the digits
 * behind the 15th are left from calculations; whole numbers may be those of accounts and cards.
 */
function roundDecimal(exact: number, places: number): string {
  const value = Number.isInteger(exact) ? exact : toEffective(exact)
  const shifted = shiftDecimalPoint(Math.abs(value), places)
  if (!(shifted < noFractionFrom)) return decimalText(value)
  const rounded = shiftDecimalPoint(Math.round(shifted), -places)
  return decimalText(value < 0 ? -rounded : rounded)
}

/** As `roundDecimal`, with exactly so many places behind the point. */
export function writeDecimals(value: number, places: number): string {
  const scaled = value * 10 ** places
  // The platform's rounding is many times faster, and right except next to a half. Floats below 1e9 are exact to 1e-6.
  const isPlain = places <= 15 && scaled < 1e9 && Math.abs((scaled % 1) - 0.5) > 1e-6
  if (isPlain && value >= 0) return value.toFixed(places)
  const [integer, fraction = ''] = roundDecimal(value, places).split('.')
  return places === 0 ? integer! : `${integer}.${fraction.padEnd(places, '0')}`
}

/** Fills with zeros in front, even of a minus sign. */
export function padDecimal(value: number, width: number): string {
  return decimalText(value).padStart(width, '0')
}

/** "2.500" is "2.5", "3.000" is "3". */
export function stripTrailingZeros(text: string): string {
  return text.replace(/\.0*$/, '').replace(/(\.\d*[1-9])0+$/, '$1')
}
