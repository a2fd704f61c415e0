import { parseNumber } from '../../evaluate/converters.ts'
import { flatten, numbersOrZero } from '../../evaluate/value-lists.ts'
import { div0, type ErrorValue } from '../../syntax/error-values.ts'

/** The numbers among the values, and the texts that spell one. */
export function pickNumeric(areas: readonly unknown[]): number[] {
  const numbers: number[] = []
  for (const value of flatten<unknown>(areas as never)) {
    const number = parseNumber(value)
    if (typeof number === 'number') numbers.push(number)
  }
  return numbers
}

export function pickNumbers(areas: readonly unknown[]): number[] {
  return flatten<unknown>(areas as never).filter(value => typeof value === 'number')
}

/** Texts and FALSE are 0; what shows nothing doesn't count. */
export function readFilled(areas: readonly unknown[]): number[] {
  const filled = flatten<unknown>(areas as never).filter(value => value !== null && value !== '')
  return numbersOrZero(filled)
}

export function getMean(numbers: readonly number[]): number | ErrorValue {
  return numbers.length > 0 ? sum(numbers) / numbers.length : div0
}

export function sum(values: readonly number[]): number {
  return values.reduce((total, one) => total + one, 0)
}

export function sortAscending(values: readonly number[]): number[] {
  return [...values].sort((a, b) => a - b)
}
