import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import { flatten, numbersOrZero } from '../../evaluate/value-lists.ts'
import type { Areas } from '../define-list.ts'

/**
 * What rounding may leave of a deviation, or of a difference from 1, that is 0. It is the same for numbers of any size, so
 * that very small ones count as equal: sheets have been worked out like this, and keep their results.
 */
export const tolerance = 1e-15

/** The numbers alone. */
export function pickNumbers(areas: Areas): number[] {
  return flatten(areas).filter(value => typeof value === 'number')
}

/** The numbers, and the texts that spell one. */
export function pickNumberLike(areas: Areas): number[] {
  const numbers: number[] = []
  for (const value of flatten(areas)) {
    const number = parseNumber(value)
    if (typeof number === 'number') numbers.push(number)
  }
  return numbers
}

/** A number for each value that shows something: 1 for TRUE, and 0 for FALSE and for words. */
export function readFilled(areas: Areas): number[] {
  return numbersOrZero(flatten(areas).filter(value => value !== null && value !== ''))
}

export function sum(numbers: Iterable<number>): number {
  let total = 0
  for (const one of numbers) total += one
  return total
}

export function getMean(numbers: readonly number[] | Float64Array): number | ErrorValue {
  return numbers.length > 0 ? sum(numbers) / numbers.length : errors.div0
}

/** 0 when there are none. */
export function getLargest(numbers: readonly number[]): number {
  return numbers.reduce((a, b) => Math.max(a, b), numbers[0] ?? 0)
}

/** 0 when there are none. */
export function getSmallest(numbers: readonly number[]): number {
  return numbers.reduce((a, b) => Math.min(a, b), numbers[0] ?? 0)
}

/** Several times as fast as a list with a comparison, of which a million numbers take half a second. */
export function sortAscending(numbers: readonly number[]): Float64Array {
  return new Float64Array(numbers).sort()
}
