import { trimEnd } from 'es-toolkit'
import { positiveModulo } from '#common/positive-modulo.ts'
import { writeDecimals } from './decimal-digits.ts'

/** A second point means the same as for `writeNumber`: the first one goes where nothing stands behind it. */
const exponentForm = /^([#0?,]+)(?:(\.\.?)([#0?]*))?E([+-])([#0?]+)(.*)$/

/** More than these, the platform refuses to write. */
const mostDigits = 100

/**
 * Writes a number in scientific notation. The exponent is a multiple of the placeholders before the
 * point: "##0.0E+0" gives 12.3E+3 for 12345. Any other kind of pattern gives nothing but the sign.
 */
export function formatExponent(pattern: string, value: number): string {
  const [, integer, point, fraction = '', sign, exponent = '', rest] =
    exponentForm.exec(pattern) ?? []
  const minus = value < 0 ? '-' : ''
  if (integer === undefined) return minus
  const [mantissa, power] = splitNumber(Math.abs(value), integer.length, fraction.length)
  const trimmed = trimOptional(mantissa, fraction)
  const shown = point === '..' ? trimmed.replace(/\.$/, '') : trimmed
  return minus + shown + writePower(power, sign!, exponent) + rest
}

/** The mantissa with `places` digits behind the point, and its power of ten, a multiple of `step`. */
function splitNumber(value: number, step: number, places: number): [string, number] {
  if (value === 0) return [withPoint('0'.repeat(places + 1), 1), 0]
  const [quotient, powerText] = value.toExponential().split('e')
  const power = Number(powerText)
  const extra = getExtraDigits(power, step)
  const count = Math.min(extra + places, mostDigits)
  const digits = writeDecimals(Number(quotient), count)
  if (!digits.startsWith('10'))
    return [withPoint(digits.replace('.', ''), extra + 1), power - extra]
  // Rounded up to the next power: 9.99 became 10.0.
  const nextExtra = getExtraDigits(power + 1, step)
  const nextDigits = '1'.padEnd(nextExtra + places + 1, '0')
  return [withPoint(nextDigits, nextExtra + 1), power + 1 - nextExtra]
}

/** How many digits besides the first stand before the point. */
const getExtraDigits = (power: number, step: number): number => positiveModulo(power, step)

function withPoint(digits: string, at: number): string {
  return digits.length > at ? `${digits.slice(0, at)}.${digits.slice(at)}` : digits
}

/** Takes off the zeros that stand on "#" at the end of the fraction. */
function trimOptional(mantissa: string, fraction: string): string {
  const optional = fraction.length - trimEnd(fraction, '#').length
  const zeros = mantissa.length - trimEnd(mantissa, '0').length
  return mantissa.slice(0, mantissa.length - Math.min(optional, zeros))
}

/** Patterns with "E-" show a sign only where it is minus, and never fill with zeros. */
function writePower(power: number, sign: string, pattern: string): string {
  const digits = String(Math.abs(power))
  if (sign !== '+') return `E${power < 0 ? '-' : ''}${digits}`
  return `E${power < 0 ? '-' : '+'}${digits.padStart(pattern.length, '0')}`
}
