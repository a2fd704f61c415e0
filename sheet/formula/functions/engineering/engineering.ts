/*
 * Builds one table of the bitwise, step, error and Bessel functions. Bitwise arguments are checked
 * as 48-bit patterns, and Bessel calls are limited and charged to the evaluation budget before the
 * imported numeric function runs. Failures come back as #NUM!.
 */
import { toEffective } from '../../../shared/effective-number.ts'
import { integer, number, optional } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { maxLoopTurns } from '../../evaluate/limits.ts'
import { type ErrorValue, num } from '../../syntax/error-values.ts'
import { getErf, getErfc } from '../statistics/gamma-functions.ts'
import { getBesselI, getBesselJ, getBesselK, getBesselY } from './bessel-functions.ts'

export const engineeringFunctions: FunctionFamily = {
  BITAND: defineBitwise((a, b) => a & b),
  BITOR: defineBitwise((a, b) => a | b),
  BITXOR: defineBitwise((a, b) => a ^ b),
  BITLSHIFT: defineFunction({ args: [number, integer], call: shiftBits }),
  BITRSHIFT: defineFunction({
    args: [number, integer],
    // Negating the count lets shiftBits serve both directions.
    call: (value, count) => shiftBits(value, -count),
  }),

  DELTA: defineFunction({
    args: [number, optional(number)],
    call: (one, other = 0) => Number(one === other),
  }),
  GESTEP: defineFunction({
    args: [number, optional(number)],
    // Without a step the value is compared with 0, and reaching the step exactly already gives 1.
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

/** The operators of plain numbers see 32 bits only. */
function defineBitwise(combine: (a: bigint, b: bigint) => bigint): FormulaFunction {
  return defineFunction({
    args: [number, number],
    // BigInt throws on fractions, so both numbers are tested first and 1.5 gives #NUM!.
    call: (a, b) =>
      isBitPattern(a) && isBitPattern(b) ? Number(combine(BigInt(a), BigInt(b))) : num,
  })
}

/** To the left, or to the right where the count is negative. */
function shiftBits(value: number, count: number): number | ErrorValue {
  // The count may be from -53 to 53; 54 is refused in either direction.
  if (!isBitPattern(value) || Math.abs(count) > 53) return num
  // A power of 2 takes the place of the 32-bit shift operators: 86 by 2 is 344. To the right the
  // floor removes what falls below the last bit.
  return Math.floor(value * 2 ** count)
}

function isBitPattern(value: number): boolean {
  // The largest pattern is 2^48 - 1, well within the whole numbers that a number holds exactly.
  return Number.isInteger(value) && value >= 0 && value < 2 ** 48
}

function defineBessel(calculate: (x: number, order: number) => number): FormulaFunction {
  return defineFunction({
    args: [number, integer],
    call(x, order) {
      // They take a turn for each order, and for each unit of x.
      if (order < 0 || Math.max(order, Math.abs(x)) > maxLoopTurns) return num
      // Needs `this`, so call has to stay a method. The charge grows with both order and distance
      // from 0, whichever side x is on.
      this.budget.spend(order + Math.abs(x))
      const height = calculate(x, order)
      // Catches the NaN that BESSELK and BESSELY get for x of 0 or below, as well as values too
      // large for a number.
      return Number.isFinite(height) ? toEffective(height) : num
    },
  })
}
