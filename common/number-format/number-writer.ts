import { trimEnd } from 'es-toolkit'
import { BoundedCache } from '#common/bounded-cache.ts'
import { writeDecimals } from './decimal-digits.ts'
import { formatExponent } from './exponent-writer.ts'
import { compileFraction } from './fraction-writer.ts'
import { shiftDecimalPoint } from './shift-decimal-point.ts'

/** Writes a number that isn't negative, with "." as point and "," between groups. */
type NumberWriter = (value: number) => string

/** Patterns recur in every cell of a column, and reading one costs more than writing a number. */
const writers = new BoundedCache<string, NumberWriter>(2000)

/**
 * Lays a number out on placeholders such as "#,##0.00", "# ??/??" or "0.00E+00". The result keeps the
 * pattern's shape: literals stay in place, and each placeholder behind the point gives one character
 * at most. A second point, as in "0..##", says that the first one goes where nothing stands behind it.
 */
export function writeNumber(pattern: string, value: number): string {
  let writer = writers.get(pattern)
  if (!writer) {
    writer = compile(withoutBackslashes(pattern))
    writers.set(pattern, writer)
  }
  return writer(value)
}

/** They only say that the next character stands for itself. */
export function withoutBackslashes(pattern: string): string {
  return pattern.replace(/\\(?!\\)/g, '')
}

export function forgetPatterns(): void {
  writers.clear()
}

function compile(pattern: string): NumberWriter {
  if (/E[+-]/.test(pattern)) return value => formatExponent(pattern, value)
  return compileFraction(pattern, compileDecimal) ?? compileDecimal(pattern)
}

function compileDecimal(pattern: string): NumberWriter {
  const [, integer = '', point, fraction = ''] = /^([^.]*)(\.\.?)?(.*)$/s.exec(pattern)!
  // Behind the last placeholder, each comma divides by a thousand.
  const thousands = countScalingCommas(integer) + countScalingCommas(fraction)
  const shift = 2 * (pattern.split('%').length - 1) - 3 * thousands
  const grouped = /[0#?],+[0#?]/.test(integer)
  const integerPlaces = fillInside(integer.replaceAll(',', ''))
  const fractionPlaces = fraction.replaceAll(',', '')
  const decimals = fractionPlaces.replace(/[^0#?]/g, '').length
  const allZeros = /^0*$/.test(fractionPlaces)
  return value => {
    const scaled = shift === 0 ? value : shiftDecimalPoint(value, shift)
    const written = writeDecimals(scaled, decimals)
    const end = decimals === 0 ? written.length : written.length - decimals - 1
    const whole = written.slice(0, end)
    const text = writeInteger(integerPlaces, whole === '0' ? '' : whole, grouped)
    if (!point) return text
    const digits = written.slice(end + 1)
    const rest = allZeros ? digits : writeBehindPoint(fractionPlaces, digits)
    return point === '..' && !/^\d/.test(rest) ? text + rest : `${text}.${rest}`
  }
}

/** Commas right behind the last placeholder. */
function countScalingCommas(pattern: string): number {
  const last = Math.max(...['0', '#', '?'].map(place => pattern.lastIndexOf(place)))
  return last < 0 ? 0 : /^,*/.exec(pattern.slice(last + 1))![0].length
}

/** Right of a "0", every placeholder shows a digit. */
function fillInside(pattern: string): string {
  const first = pattern.indexOf('0')
  return first < 0 ? pattern : pattern.slice(0, first) + pattern.slice(first).replace(/[#?]/g, '0')
}

function writeInteger(places: string, digits: string, grouped: boolean): string {
  const firstPlace = places.search(/[0#?]/)
  if (firstPlace < 0) return places + digits
  let text = ''
  let left = digits.length
  let written = 0
  for (let at = places.length - 1; at >= 0; at--) {
    const place = places[at]!
    if (at < firstPlace || !isPlaceholder(place)) {
      text = place + text
      continue
    }
    // The first placeholder takes all digits that are left.
    do {
      const digit = left > 0 ? digits[--left]! : fillers[place]!
      if (digit === '') break
      const separator = digit === ' ' ? ' ' : ','
      text = digit + (grouped && written > 0 && written % 3 === 0 ? separator : '') + text
      written++
    } while (at === firstPlace && left > 0)
  }
  return text
}

/** What stands where there is no digit. */
const fillers: Readonly<Record<string, string>> = { '0': '0', '#': '', '?': ' ' }

function isPlaceholder(char: string): boolean {
  return char === '0' || char === '#' || char === '?'
}

function writeBehindPoint(places: string, digits: string): string {
  const significant = trimEnd(digits, '0').length
  const required = places.slice(0, places.lastIndexOf('0') + 1).replace(/[^0#?]/g, '').length
  const shown = Math.max(significant, required)
  let at = 0
  return places.replace(/[0#?]/g, place => {
    const digit = digits[at]!
    return at++ < shown ? digit : fillers[place]!
  })
}
