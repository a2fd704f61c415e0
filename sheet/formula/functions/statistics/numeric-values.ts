import { div0, type ErrorValue } from '../../../syntax/error-values.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import { flatten, numbersOrZero } from '../../evaluate/value-lists.ts'
import type { Areas } from '../define-list.ts'

/** The numbers alone. */
export function pickNumbers(areas: Areas): number[] {
  return flatten(areas).filter(value => typeof value === 'number')
}

/** The numbers, and the texts that spell one. */
export function pickNumeric(areas: Areas): number[] {
  return flatten(areas)
    .map(parseNumber)
    .filter(value => typeof value === 'number')
}

/** A number for each value that shows something: 1 for TRUE, and 0 for FALSE and for words. */
export function readFilled(areas: Areas): number[] {
  return numbersOrZero(flatten(areas).filter(value => value !== null && value !== ''))
}

export function sum(numbers: readonly number[]): number {
  return numbers.reduce((total, one) => total + one, 0)
}

export function getMean(numbers: readonly number[]): number | ErrorValue {
  return numbers.length > 0 ? sum(numbers) / numbers.length : div0
}

/** 0 when there are none. */
export function getLargest(numbers: readonly number[]): number {
  return numbers.reduce((a, b) => Math.max(a, b), numbers[0] ?? 0)
}

/** 0 when there are none. */
export function getSmallest(numbers: readonly number[]): number {
  return numbers.reduce((a, b) => Math.min(a, b), numbers[0] ?? 0)
}

export function sortAscending(numbers: readonly number[]): number[] {
  // Several times as fast as a list with a comparison, of which a million numbers take half a second.
  return Array.from(Float64Array.from(numbers).sort())
}
