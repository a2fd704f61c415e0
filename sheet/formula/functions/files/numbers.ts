import { div0, num } from '../../../syntax/error-values.ts'
import { number } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { roundingFunctions } from '../math/rounding.ts'

const { call: roundUp } = roundingFunctions.CEILING!
const { call: roundDown } = roundingFunctions.FLOOR!

/** Functions that give an error where those of workbooks made here give some number */
export const fileNumbers: FunctionFamily = {
  /** From 0 to pi, also for what is below 0. */
  ACOT: defineFunction({ args: [number], call: value => Math.PI / 2 - Math.atan(value) }),
  CEILING: defineFunction({
    args: [number, number],
    call(value, step) {
      return value > 0 && step < 0 ? num : roundUp.apply(this, [value, step])
    },
  }),
  FLOOR: defineFunction({
    args: [number, number],
    call(value, step) {
      return step === 0 && value !== 0 ? div0 : roundDown.apply(this, [value, step])
    },
  }),
  ISEVEN: defineParity(0),
  ISODD: defineParity(1),
}

function defineParity(rest: 0 | 1): FormulaFunction {
  return defineFunction({
    args: [number],
    call: value => Math.trunc(Math.abs(value)) % 2 === rest,
  })
}
