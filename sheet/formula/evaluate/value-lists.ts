import type { CivilDate } from '#common/number-format/civil-date.ts'
import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../syntax/error-values.ts'
import type { Whole } from './argument.ts'
import { parseNumber, toDateValue } from './converters.ts'
import type { EvalContext } from './eval-context.ts'

/** All values one after the other, those of ranges row by row. */
export function flatten<Value>(values: readonly Whole<Value>[]): Value[] {
  const list: Value[] = []
  append(values, list)
  return list
}

function append<Value>(values: readonly unknown[], list: Value[]): void {
  // A loop over numbers needs no iterator, of which columns would take one for each cell.
  for (let at = 0; at < values.length; at++) {
    const one = values[at]
    if (Array.isArray(one)) append(one, list)
    else list.push(one as Value)
  }
}

/** One value is a matrix of itself. */
export function asMatrix<Value>(value: Whole<Value>): readonly (readonly Value[])[] {
  return Array.isArray(value) ? value : [[value as Value]]
}

/** The converted values, or the first failure. */
export function mapValues<Value, Result>(
  values: readonly Value[],
  convert: (value: Value) => Result | ErrorValue,
): Result[] | ErrorValue {
  const list: Result[] = []
  for (const one of values) {
    const converted = convert(one)
    if (isError(converted)) return converted
    list.push(converted)
  }
  return list
}

/** #VALUE! when there are none. */
export function parseNumberList(values: readonly unknown[]): number[] | ErrorValue {
  return values.length === 0 ? errors.value : mapValues(values, parseNumber)
}

/** Rounded down. Empty cells are no numbers here. */
export function parseNonNegativeIntegers(values: readonly Whole<unknown>[]): number[] | ErrorValue {
  const numbers = mapValues(flatten(values), parseNumber)
  if (isError(numbers)) return numbers
  return numbers.some(one => one < 0) ? errors.num : numbers.map(Math.floor)
}

/** What is no number, nor a text of one, counts as 0. */
export function numbersOrZero(values: readonly unknown[]): number[] {
  return values.map(value => {
    if (typeof value === 'boolean') return Number(value)
    const number = parseNumber(value)
    return isError(number) ? 0 : number
  })
}

export function toDateList(
  values: readonly unknown[],
  context: EvalContext,
): CivilDate[] | ErrorValue {
  return mapValues(values, one => toDateValue(one, context))
}
