/*
 * Turns a cell's value into the text shown without a format. Numbers that are short already stay
 * as they are; others are rounded to fit, then lose trailing zeros and get their exponent in the
 * form of a sheet. The decimal symbol is put in last, as the steps before rely on a dot.
 */
import { stripTrailingZeros } from './decimal-digits.ts'

/** Writes a value as a cell does that has no format: at most 11 characters besides a minus sign. */
export function formatGeneral(value: unknown, decimalSymbol: string): string {
  if (typeof value === 'string') return value
  if (typeof value === 'boolean') return value ? 'TRUE' : 'FALSE'
  if (typeof value !== 'number') {
    throw new Error(`unsupported value in General format: ${value}`)
  }
  const text = writeGeneral(value)
  return decimalSymbol === '.' ? text : text.replace('.', () => decimalSymbol)
}

function writeGeneral(value: number): string {
  // Most of what a sheet holds is short enough as it is.
  const shortest = String(value)
  const limit = value < 0 ? 12 : 11
  if (shortest.length <= limit && !shortest.includes('e')) return shortest
  return stripTrailingZeros(shortenExponent(round(value, limit)))
}

function round(value: number, limit: number): string {
  const exponent = Math.floor(Math.log(Math.abs(value)) * Math.LOG10E)
  // Leaves nine decimals: 0.0001234567 has exponent -4, so six digits give 0.000123457, which is
  // 11 characters.
  if (exponent >= -4 && exponent <= -1) return value.toPrecision(10 + exponent)
  if (exponent === 10) return value.toFixed(10).slice(0, 12)
  if (Math.abs(exponent) > 9) {
    // From 1e21 on `toFixed` writes an exponent itself, so "1e+21" is short enough to stay.
    const plain = value.toFixed(11).replace(/(\.\d*[1-9])0+$/, '$1')
    return plain.length > limit ? value.toPrecision(6) : plain
  }
  const plain = stripTrailingZeros(value.toFixed(12))
  if (plain.length <= limit) return plain
  const shorter = value.toPrecision(10)
  // 12.3456789012 fits as 12.34567890, but 0.0000123456789 doesn't and becomes 1.23457e-5.
  return shorter.length <= limit ? shorter : value.toExponential(5)
}

/** "1.50000e+7" is "1.5E+07". */
function shortenExponent(text: string): string {
  const [mantissa, exponent] = text.split('e')
  if (exponent === undefined) return text
  const [sign, digits] = [exponent[0], exponent.slice(1)]
  return `${stripTrailingZeros(mantissa!)}E${sign}${digits.padStart(2, '0')}`
}
