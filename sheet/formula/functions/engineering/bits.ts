import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { integer, number } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'

/** Numbers of more bits are refused, as they are by other spreadsheet programs. */
const mostBits = 48
/** Likewise for how far bits are shifted */
const longestShift = 53

export const bitFunctions: FunctionFamily = {
  BITAND: defineBitwise((a, b) => a & b),
  BITOR: defineBitwise((a, b) => a | b),
  BITXOR: defineBitwise((a, b) => a ^ b),
  BITLSHIFT: defineFunction({ args: [number, integer], call: shiftBits }),
  BITRSHIFT: defineFunction({
    args: [number, integer],
    call: (value, count) => shiftBits(value, -count),
  }),
}

/** The operators of plain numbers see 32 bits only. */
function defineBitwise(combine: (a: bigint, b: bigint) => bigint): FormulaFunction {
  return defineFunction({
    args: [number, number],
    call: (a, b) =>
      isBitPattern(a) && isBitPattern(b) ? Number(combine(BigInt(a), BigInt(b))) : errors.num,
  })
}

/** To the left, or to the right where the count is negative. */
function shiftBits(value: number, count: number): number | ErrorValue {
  if (!isBitPattern(value) || Math.abs(count) > longestShift) return errors.num
  return Math.floor(value * 2 ** count)
}

function isBitPattern(value: number): boolean {
  return Number.isInteger(value) && value >= 0 && value < 2 ** mostBits
}
