/*
 * Defines the spreadsheet functions for factorials, combinations, common divisors and multiples,
 * and division with remainder. Those that take any count of integers go through one wrapper, which
 * turns the arguments into a flat list or returns the error found there. The calculations on that
 * list work pairwise, carrying a running result from value to value.
 */
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { anything, integer, number, whole } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { parseNonNegativeIntegers } from '../../evaluate/value-lists.ts'
import { countCombinations, getFactorial } from './combinations.ts'

export const numberTheoryFunctions: FunctionFamily = {
  FACT: defineFunction({ args: [integer], call: getFactorial }),
  FACTDOUBLE: defineFunction({
    args: [integer],
    call(value) {
      if (value < 0) return errors.num
      let product = 1
      // FACTDOUBLE(7) multiplies 7, 5 and 3 to 105. Once the product overflows to Infinity,
      // further factors can't change it, so the loop ends early.
      for (let one = value; one > 1 && Number.isFinite(product); one -= 2) product *= one
      return product
    },
  }),
  COMBIN: defineFunction({ args: [integer, integer], call: countCombinations }),
  COMBINA: defineFunction({
    args: [integer, integer],
    // COMBINA(4,3) becomes 6 over 3, which is 20. For two zeros the formula would ask for -1 over
    // -1, hence the case of its own.
    call: (all, picked) =>
      all === 0 && picked === 0 ? 1 : countCombinations(all + picked - 1, all - 1),
  }),
  MULTINOMIAL: defineForIntegers(countArrangements),

  GCD: defineForIntegers(values => values.reduce(getCommonDivisor, 0)),
  LCM: defineForIntegers(values => (values.length === 0 ? 0 : values.reduce(getCommonMultiple))),

  MOD: defineFunction({
    args: [number, number],
    // Math.floor gives the result the sign of the divisor: MOD(-3,2) is -3 - 2 * -2 = 1, where the
    // % operator would give -1.
    call: (value, divisor) =>
      divisor === 0 ? errors.div0 : value - divisor * Math.floor(value / divisor),
  }),
  QUOTIENT: defineFunction({
    args: [number, number],
    call: (value, divisor) => (divisor === 0 ? errors.div0 : Math.trunc(value / divisor)),
  }),
}

function defineForIntegers(
  calculate: (values: readonly number[]) => number | ErrorValue,
): FormulaFunction {
  return defineFunction({
    args: [whole(anything)],
    repeat: [whole(anything)],
    call(...areas) {
      // Either a list or an error, which becomes the result.
      const values = parseNonNegativeIntegers(areas)
      return Array.isArray(values) ? calculate(values) : values
    },
  })
}

function getCommonDivisor(one: number, other: number): number {
  let [larger, smaller] = [one, other]
  // If the first number is the smaller one, the first pass just swaps them: 12 and 18 become 18
  // and 12, then 12 and 6, then 6 and 0. With 0 as the first number the other comes out, so GCD
  // can start from 0.
  while (smaller > 0) [larger, smaller] = [smaller, larger % smaller]
  return larger
}

function getCommonMultiple(one: number, other: number): number {
  // Dividing first keeps the intermediate result small. The check for 0 also prevents 0 / 0 when
  // both are 0.
  return other === 0 ? 0 : (one / getCommonDivisor(one, other)) * other
}

/** In how many orders things can be laid in a row; each value counts those that are alike. */
function countArrangements(values: readonly number[]): number | ErrorValue {
  let total = 0
  let count = 1
  for (const one of values) {
    total += one
    // For 2, 3 and 4 the ways are 1 (2 of 2), 10 (3 of 5) and 126 (4 of 9), in all 1260.
    const ways = countCombinations(total, one)
    if (typeof ways !== 'number') return ways
    count *= ways
  }
  return count
}
