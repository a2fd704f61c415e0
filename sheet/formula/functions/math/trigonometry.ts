/*
 * Defines the trigonometric and hyperbolic functions, their inverses and the conversion between
 * degrees and radians. Functions of one number share a wrapper that turns NaN into an error value,
 * so the formulas passed to it needn't check for that themselves. They do check where Math would
 * give an infinite result that is to be an error.
 */
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { number } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'

export const trigonometricFunctions: FunctionFamily = {
  SIN: defineCurve(Math.sin),
  COS: defineCurve(Math.cos),
  TAN: defineCurve(Math.tan),
  CSC: defineCurve(angle => 1 / Math.sin(angle)),
  SEC: defineCurve(angle => 1 / Math.cos(angle)),
  COT: defineCurve(angle => 1 / Math.tan(angle)),

  ASIN: defineCurve(Math.asin),
  ACOS: defineCurve(Math.acos),
  ATAN: defineCurve(Math.atan),
  ACOT: defineCurve(value => (value === 0 ? Math.PI / 2 : Math.atan(1 / value))),
  ATAN2: defineFunction({
    args: [number, number],
    // The formula gives x first, whereas Math.atan2 wants y first. Math.atan2 has an answer even
    // for two zeros, so that case is caught here.
    call: (x, y) => (x === 0 && y === 0 ? errors.div0 : Math.atan2(y, x)),
  }),

  SINH: defineCurve(Math.sinh),
  COSH: defineCurve(Math.cosh),
  TANH: defineCurve(Math.tanh),
  CSCH: defineCurve(value => 1 / Math.sinh(value)),
  SECH: defineCurve(value => 1 / Math.cosh(value)),
  COTH: defineCurve(value => 1 / Math.tanh(value)),

  ASINH: defineCurve(Math.asinh),
  ACOSH: defineCurve(Math.acosh),
  ATANH: defineCurve(value => (Math.abs(value) >= 1 ? errors.num : Math.atanh(value))),
  ACOTH: defineCurve(value => (Math.abs(value) <= 1 ? errors.num : Math.atanh(1 / value))),

  DEGREES: defineCurve(angle => (180 * angle) / Math.PI),
  RADIANS: defineCurve(angle => (angle * Math.PI) / 180),
}

/** No number comes out where the curve isn't defined. */
function defineCurve(getHeight: (at: number) => number | ErrorValue): FormulaFunction {
  return defineFunction({
    args: [number],
    call(at) {
      const height = getHeight(at)
      // An error value returned by the curve isn't NaN and passes unchanged. So does Infinity,
      // which is why ATANH refuses 1 and -1 before calling Math.atanh.
      return Number.isNaN(height) ? errors.num : height
    },
  })
}
