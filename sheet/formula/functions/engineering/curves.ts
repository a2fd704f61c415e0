/*
 * Defines the step functions, the error function and the Bessel functions of worksheets. The step
 * functions are calculated in place, the others by imported numeric functions. defineBessel puts
 * the same limits, budget and check of the result around all four Bessel functions.
 */
import { toEffective } from '#common/number-format/effective-number.ts'
import * as errors from '../../../syntax/error-values.ts'
import { integer, number, optional } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { maxLoopTurns } from '../../evaluate/limits.ts'
import { getErf, getErfc } from '../statistics/gamma-functions.ts'
import { getBesselI, getBesselJ, getBesselK, getBesselY } from './bessel-functions.ts'

/** Steps, the error function and Bessel functions. */
export const curveFunctions: FunctionFamily = {
  DELTA: defineFunction({
    args: [number, optional(number)],
    // An omitted second number is 0, so DELTA(5) compares 5 with 0.
    call: (one, other = 0) => Number(one === other),
  }),
  GESTEP: defineFunction({
    args: [number, optional(number)],
    call: (value, step = 0) => Number(value >= step),
  }),

  ERF: defineFunction({
    args: [number, optional(number)],
    // An upper limit of 0 counts as none.
    call: (lower, upper = 0) => (upper === 0 ? getErf(lower) : getErf(upper) - getErf(lower)),
  }),
  'ERF.PRECISE': defineFunction({ args: [number], call: getErf }),
  ERFC: defineFunction({ args: [number], call: getErfc }),
  'ERFC.PRECISE': defineFunction({ args: [number], call: getErfc }),

  BESSELI: defineBessel(getBesselI),
  BESSELJ: defineBessel(getBesselJ),
  BESSELK: defineBessel(getBesselK),
  BESSELY: defineBessel(getBesselY),
}

function defineBessel(calculate: (x: number, order: number) => number): FormulaFunction {
  return defineFunction({
    args: [number, integer],
    call(x, order) {
      // Bessel functions take a turn for each order, and for each unit of x.
      if (order < 0 || Math.max(order, Math.abs(x)) > maxLoopTurns) return errors.num
      // The work is charged before it is done, and calls refused above cost nothing:
      // BESSELJ(1.9,2) spends 3.9.
      this.budget.spend(order + Math.abs(x))
      const height = calculate(x, order)
      // getBesselY and getBesselK return NaN for x of 0 or below, which becomes #NUM! here.
      return Number.isFinite(height) ? toEffective(height) : errors.num
    },
  })
}
