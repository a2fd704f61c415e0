/*
 * Defines functions of single numbers that treat edge cases in their own way. CEILING, FLOOR, LOG
 * and RANDBETWEEN check their arguments and then pass them to the general functions, with the
 * context as `this`. The others compute their results here, from shared helpers or plain
 * arithmetic.
 */
import * as errors from '../../../syntax/error-values.ts'
import { integer, number, optional } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { getFactorial, largestFactorial } from '../math/combinations.ts'
import { generatingFunctions } from '../math/generated-values.ts'
import { powerFunctions } from '../math/powers.ts'
import { roundingFunctions } from '../math/rounding.ts'
import { getErf } from '../statistics/gamma-functions.ts'

const { call: roundUp } = roundingFunctions.CEILING!
const { call: roundDown } = roundingFunctions.FLOOR!
const { call: draw } = generatingFunctions.RANDBETWEEN!
const { call: getLogarithm } = powerFunctions.LOG!

/** Functions of single numbers */
export const fileNumbers: FunctionFamily = {
  /** From 0 to pi, also for what is below 0. */
  ACOT: defineFunction({ args: [number], call: value => Math.PI / 2 - Math.atan(value) }),
  CEILING: defineFunction({
    args: [number, number],
    call(value, step) {
      return value > 0 && step < 0 ? errors.num : roundUp.apply(this, [value, step])
    },
  }),
  FLOOR: defineFunction({
    args: [number, number],
    call(value, step) {
      // FLOOR(5,0) is #DIV/0!, while FLOOR(0,0) goes on to the general function.
      return step === 0 && value !== 0 ? errors.div0 : roundDown.apply(this, [value, step])
    },
  }),
  LOG: defineFunction({
    args: [number, optional(number)],
    call(value, base) {
      // The logarithm of 1 is 0, which would be the divisor. Values that aren't above 0 are left
      // to the general function.
      return base === 1 && value > 0 ? errors.div0 : getLogarithm.apply(this, [value, base])
    },
  }),
  /** The area from one limit to the other, also where that is 0 */
  ERF: defineFunction({
    args: [number, optional(number)],
    call: (lower, upper) => (upper === undefined ? getErf(lower) : getErf(upper) - getErf(lower)),
  }),
  FACT: defineFunction({
    args: [integer],
    call: value => (value > largestFactorial ? errors.num : getFactorial(value)),
  }),
  /** Halves are rounded as the quotient has them: 6.05 is nearer to 6 than to 6.1, as 60.49999999999999 tenths. */
  MROUND: defineFunction({
    args: [number, number],
    call(value, multiple) {
      if (multiple === 0) return 0
      // Once the signs agree, the quotient isn't below 0, so halves go away from 0: -7 and -2 give
      // 3.5, then 4, then -8.
      return value * multiple < 0 ? errors.num : Math.round(value / multiple) * multiple
    },
  }),
  /** One of the whole numbers from one to the other */
  RANDBETWEEN: defineFunction({
    args: [number, number],
    call(bottom, top) {
      // Limits move inwards to whole numbers. Between 1.2 and 1.8 there is none: 2 > 1 gives
      // #NUM!.
      const [first, last] = [Math.ceil(bottom), Math.floor(top)]
      return first > last ? errors.num : draw.apply(this, [first, last])
    },
  }),
  ISEVEN: defineParity(0),
  ISODD: defineParity(1),
}

function defineParity(rest: 0 | 1): FormulaFunction {
  return defineFunction({
    args: [number],
    // The sign must go first, as -3 % 2 is -1 in JavaScript and would equal neither rest. Decimals
    // are cut off, so -3.7 counts as 3.
    call: value => Math.trunc(Math.abs(value)) % 2 === rest,
  })
}
