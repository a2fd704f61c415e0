/*
 * Defines the bitwise, step, error and Bessel functions of worksheets as one table. Small builders
 * make the entries that differ only in their calculation, and both shifts share shiftBits.
 * Arguments out of range give #NUM! before anything is calculated.
 */
import { besseli, besselj, besselk, bessely } from 'bessel'
import { toEffective } from '../../shared/effective-number.ts'
import { integer, number, optional } from '../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../evaluate/formula-function.ts'
import { maxLoopTurns } from '../evaluate/limits.ts'
import { type ErrorValue, num } from '../syntax/error-values.ts'
import { statistics } from './statistics-library.ts'

const { erf } = statistics

export const engineeringFunctions: FunctionFamily = {
  BITAND: defineBitwise((a, b) => a & b),
  BITOR: defineBitwise((a, b) => a | b),
  BITXOR: defineBitwise((a, b) => a ^ b),
  BITLSHIFT: defineFunction({ args: [number, integer], call: shiftBits }),
  BITRSHIFT: defineFunction({
    args: [number, integer],
    // A shift to the right is one to the left by the negated count.
    call: (value, count) => shiftBits(value, -count),
  }),

  DELTA: defineFunction({
    args: [number, optional(number)],
    call: (one, other = 0) => Number(one === other),
  }),
  GESTEP: defineFunction({
    args: [number, optional(number)],
    call: (value, step = 0) => Number(value >= step),
  }),

  ERF: defineFunction({
    args: [number, optional(number)],
    // An upper limit of 0 counts as none.
    call: (lower, upper = 0) => (upper === 0 ? erf(lower) : erf(upper) - erf(lower)),
  }),
  'ERF.PRECISE': defineFunction({ args: [number], call: x => erf(x) }),
  ERFC: defineFunction({ args: [number], call: x => 1 - erf(x) }),
  'ERFC.PRECISE': defineFunction({ args: [number], call: x => 1 - erf(x) }),

  BESSELI: defineBessel(besseli),
  BESSELJ: defineBessel(besselj),
  BESSELK: defineBessel(besselk),
  BESSELY: defineBessel(bessely),
}

/** The operators of plain numbers see 32 bits only. */
function defineBitwise(combine: (a: bigint, b: bigint) => bigint): FormulaFunction {
  return defineFunction({
    args: [number, number],
    // The check has to come before BigInt, which throws on a fraction. Results stay below 2^48, so
    // turning them back into numbers is exact.
    call: (a, b) =>
      isBitPattern(a) && isBitPattern(b) ? Number(combine(BigInt(a), BigInt(b))) : num,
  })
}

/** To the left, or to the right where the count is negative. */
function shiftBits(value: number, count: number): number | ErrorValue {
  if (!isBitPattern(value) || Math.abs(count) > 53) return num
  // Multiplying works beyond the 32 bits of the << operator. The floor drops the bits shifted out:
  // 345 by -2 is 86.25, which gives 86.
  return Math.floor(value * 2 ** count)
}

function isBitPattern(value: number): boolean {
  // Whole numbers from 0 to 2^48 - 1 pass; NaN and the infinities fail the first test.
  return Number.isInteger(value) && value >= 0 && value < 2 ** 48
}

function defineBessel(calculate: (x: number, order: number) => number): FormulaFunction {
  return defineFunction({
    args: [number, integer],
    call(x, order) {
      // The library takes a turn for each order.
      if (order < 0 || order > maxLoopTurns) return num
      // Runs only once the order is known to be between 0 and maxLoopTurns, which bounds the
      // library's loop.
      const height = calculate(x, order)
      // NaN or an infinite result becomes #NUM! and doesn't reach the cell as a number.
      return Number.isFinite(height) ? toEffective(height) : num
    },
  })
}
