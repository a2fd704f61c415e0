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

/** The same number with ever fewer decimals. Of very small ones nothing would be left. */
export function* roundGeneral(value: number, decimalSymbol: string): Generator<string> {
  const text = writeGeneral(value)
  const point = text.indexOf('.')
  if (point < 0 || text.includes('E') || Math.abs(value) < 1e-4) return
  for (let decimals = text.length - point - 2; decimals >= 0; decimals--) {
    const rounded = stripTrailingZeros(value.toFixed(decimals))
    yield rounded.replace('.', () => decimalSymbol)
  }
}

/** What stands for a number without room for its digits: "1.23E+09", "1.2E+09", "1E+09". */
export function* shortenToExponent(value: number, decimalSymbol: string): Generator<string> {
  for (let decimals = 4; decimals >= 0; decimals--) {
    yield shortenExponent(value.toExponential(decimals)).replace('.', () => decimalSymbol)
  }
  if (Math.abs(value) < 0.5) yield '0'
}

function writeGeneral(value: number): string {
  // Most of what a sheet holds is short enough as it is.
  const shortest = String(value)
  const limit = value < 0 ? 12 : 11
  if (shortest.length <= limit && !shortest.includes('e')) return shortest
  return stripTrailingZeros(shortenExponent(roundToFit(value, limit)))
}

/** As many digits as the characters leave that "0.", the point or an exponent take. `limit` includes the minus sign. */
function roundToFit(value: number, limit: number): string {
  const exponent = Math.floor(Math.log10(Math.abs(value)))
  // 0.123456789 and 0.000123457: nine digits, and one less for each zero behind the point.
  if (exponent >= -4 && exponent <= -1) return value.toPrecision(10 + exponent)
  // The 11 digits before the point fill the cell. They aren't rounded, only cut off there.
  if (exponent === 10) return value.toFixed(10).slice(0, 12)
  // 1.23457E+11 and 1.23457E-10. Only what rounds to 0.000000001 has room without an exponent.
  if (Math.abs(exponent) > 9) {
    const plain = value.toFixed(11).replace(/(\.\d*[1-9])0+$/, '$1')
    return plain.length > limit ? value.toPrecision(6) : plain
  }
  // 0.00000015, or else 1234567.891, or else 1.23457E-05.
  const plain = stripTrailingZeros(value.toFixed(12))
  if (plain.length <= limit) return plain
  const shorter = value.toPrecision(10)
  return shorter.length <= limit ? shorter : value.toExponential(5)
}

/** "1.50000e+7" is "1.5E+07". */
function shortenExponent(text: string): string {
  const [mantissa, exponent] = text.split('e')
  if (exponent === undefined) return text
  const [sign, digits] = [exponent[0], exponent.slice(1)]
  return `${stripTrailingZeros(mantissa!)}E${sign}${digits.padStart(2, '0')}`
}
