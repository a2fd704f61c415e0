import { clamp } from 'es-toolkit'
import { isRecord } from '#office/model/values/records.ts'
import { isNumber, isString, type Unchecked } from './values.ts'

/** How a chart writes its numbers out, where it says something of it. */
export interface NumberShape {
  /** at least and at most */
  readonly decimals: readonly [number, number]
  /** Thousands stand apart. */
  readonly isGrouped?: boolean
  /** 100 for percentages, 0.001 for thousands */
  readonly factor?: number
  /** Numbers are written as powers of ten, these with at least so many digits. */
  readonly exponent?: number
  /** the texts before and after the digits; null shows nothing */
  readonly positive: Around
  /** else like positive ones, with a minus */
  readonly negative?: Around
  readonly zero?: Around
}

type Around = readonly [before: string, after: string] | null

/** Browsers write no more. It also bounds how many formats are kept. */
const mostDecimals = 20

/** By their settings: making one takes far longer than writing a number, and charts have thousands of labels. */
const formats = new Map<string, Intl.NumberFormat>()

function formatOf(least: number, most: number, useGrouping: boolean): Intl.NumberFormat {
  const key = `${least} ${most} ${useGrouping}`
  const kept = formats.get(key)
  if (kept) return kept
  const decimals = { minimumFractionDigits: least, maximumFractionDigits: most }
  const format = new Intl.NumberFormat('en-US', { ...decimals, useGrouping })
  formats.set(key, format)
  return format
}

/** Undefined where there is no such shape, or nothing to write in it. */
export function writeNumber(value: unknown, shape: unknown): string | undefined {
  if (!isNumber(value) || !isRecord(shape)) return undefined
  const { decimals, isGrouped, factor, exponent, ...around }: Unchecked<NumberShape> = shape
  const { positive, negative, zero } = around
  const [least = 0, most = 0] = (Array.isArray(decimals) ? decimals : []).map(toDecimals)
  const shown = value * (isNumber(factor) ? factor : 1)
  const format = formatOf(Math.min(least, most), most, Boolean(isGrouped))
  const digits = isNumber(exponent)
    ? writePower(Math.abs(shown), format, toDecimals(exponent))
    : format.format(Math.abs(shown))
  if (shown === 0 && zero !== undefined) return surround(digits, zero)
  const isNegative = shown < 0 && /[1-9]/.test(digits)
  if (isNegative && negative !== undefined) return surround(digits, negative)
  return (isNegative ? '-' : '') + surround(digits, positive)
}

function writePower(value: number, format: Intl.NumberFormat, digits: number): string {
  const exact = value && Math.floor(Math.log10(value))
  // Rounded, the digits before the power may become ten.
  const power = Number(format.format(value / 10 ** exact)) >= 10 ? exact + 1 : exact
  const written = String(Math.abs(power)).padStart(digits, '0')
  return `${format.format(value / 10 ** power)}E${power < 0 ? '-' : '+'}${written}`
}

const toDecimals = (count: unknown) =>
  isNumber(count) ? clamp(Math.round(count), 0, mostDecimals) : 0

function surround(digits: string, around: unknown): string {
  if (around === null) return ''
  if (!Array.isArray(around)) return digits
  const [before, after] = around.map(text => (isString(text) ? text : ''))
  return (before ?? '') + digits + (after ?? '')
}
