import type { CivilDate } from '#common/number-format/civil-date.ts'
import { deserialize, serialize } from '#common/number-format/serial-date.ts'
import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../syntax/error-values.ts'
import { toNumber } from '../../syntax/plain-values.ts'
import type { EvalContext } from './eval-context.ts'
import { toText } from './to-text.ts'

/** Gives an error value for what it can't convert. */
export type Converter = (value: unknown, context: EvalContext) => unknown

export function toNumberValue(value: unknown, context: EvalContext): number | ErrorValue {
  if (typeof value === 'number') return value
  if (value === true) return 1
  if (value === '' || value === false || value === null || value === undefined) return 0
  if (typeof value === 'string') {
    const moment = context.readDate(value)
    if (moment) return serialize(moment.v)
  }
  return parseNumber(value)
}

export function toInteger(value: unknown, context: EvalContext): number | ErrorValue {
  const number = toNumberValue(value, context)
  return typeof number === 'number' ? Math.floor(number) : number
}

export function toBoolean(value: unknown): boolean | ErrorValue {
  if (value === null || value === undefined) return false
  if (typeof value === 'boolean' || isError(value)) return value
  if (typeof value === 'number') return value !== 0
  if (typeof value === 'string') {
    const word = value.toUpperCase()
    if (word === 'TRUE' || word === 'FALSE') return word === 'TRUE'
  }
  return errors.value
}

export function toComplexText(value: unknown): string | ErrorValue {
  return typeof value === 'boolean' ? errors.value : toText(value)
}

export function toNumberOrSelf(value: unknown, context: EvalContext): unknown {
  const number = toNumberValue(value, context)
  return number === errors.value ? value : number
}

/** The moment of a serial number, or of a text that the locale reads as a date or time. */
export function toDateValue(value: unknown, context: EvalContext): CivilDate | ErrorValue {
  if (typeof value === 'number') return deserialize(value)
  if (typeof value !== 'string') return errors.value
  return context.readDate(value)?.v ?? errors.value
}

/** TRUE and FALSE become 1 and 0, and texts that spell a number become that. Other texts stay. */
export function countConstant(constant: unknown): unknown {
  if (typeof constant === 'boolean') return Number(constant)
  if (typeof constant !== 'string' || constant === '') return constant
  const number = parseDecimal(constant)
  return isError(number) ? constant : number
}

/** Numbers and texts that spell one, which may be a percentage. */
export function parseNumber(value: unknown): number | ErrorValue {
  if (typeof value === 'number') return value
  if (typeof value !== 'string' || value === '') return errors.value
  if (!value.endsWith('%')) return parseDecimal(value)
  const percents = parseDecimal(value.slice(0, -1))
  return typeof percents === 'number' ? percents * 0.01 : percents
}

/** Of "0x10", which passes as a number, the decimal start counts: 0. */
function parseDecimal(text: string): number | ErrorValue {
  if (Number.isNaN(toNumber(text))) return errors.value
  const number = Number.parseFloat(text)
  return Number.isNaN(number) ? errors.value : number
}
