import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'

/** Factorials as far as they were asked for */
const factorials = [1, 1]
/** The factorial of 171 is beyond what a number can hold. */
export const largestFactorial = 170

/** #NUM! below 0. By convention, a factorial that no number can hold gives #N/A instead. */
export function getFactorial(value: number): number | ErrorValue {
  if (value < 0) return errors.num
  // Written so that NaN fails too.
  if (!(value <= largestFactorial)) return errors.na
  while (factorials.length <= value) factorials.push(factorials.at(-1)! * factorials.length)
  return factorials[value]!
}

/** In how many ways some can be picked from all. */
export function countCombinations(all: number, picked: number): number | ErrorValue {
  if (all < 0 || picked < 0 || picked > all) return errors.num
  const fewer = Math.min(picked, all - picked)
  let count = 1
  // Each turn doubles the count at least, so that it ends or is infinite soon.
  for (let one = 1; one <= fewer && Number.isFinite(count); one++) {
    count = (count * (all - fewer + one)) / one
  }
  return Math.round(count)
}
