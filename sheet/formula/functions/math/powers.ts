/*
 * Defines roots, powers, logarithms and a few basic functions, mostly by handing the argument to
 * Math. Where Math would answer with NaN or -Infinity for input outside the domain, such as LN(0),
 * the functions here return an error value instead.
 */
import { toEffective } from '#common/number-format/effective-number.ts'
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { number, optional } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'

export const powerFunctions: FunctionFamily = {
  ABS: defineFunction({ args: [number], call: Math.abs }),
  SIGN: defineFunction({ args: [number], call: Math.sign }),
  PI: defineFunction({ args: [], call: () => Math.PI }),

  EXP: defineFunction({ args: [number], call: Math.exp }),
  LN: defineFunction({ args: [number], call: value => (value > 0 ? Math.log(value) : errors.num) }),
  LOG: defineFunction({ args: [number, optional(number)], call: getLogarithm }),
  LOG10: defineFunction({ args: [number], call: value => getLogarithm(value) }),

  POWER: defineFunction({ args: [number, number], call: raise }),
  SQRT: defineFunction({
    args: [number],
    call: value => (value < 0 ? errors.num : Math.sqrt(value)),
  }),
  SQRTPI: defineFunction({
    args: [number],
    // The sign is checked before pi comes in, as a positive factor doesn't change it.
    call: value => (value < 0 ? errors.num : Math.sqrt(value * Math.PI)),
  }),
}

/** Rounded, since INT(LOG(1000)) is 3 and the quotient a little less. */
function getLogarithm(value: number, base = 10): number | ErrorValue {
  // LOG(5,0) is refused here; otherwise the division by -Infinity would quietly give -0.
  if (value <= 0 || base <= 0) return errors.num
  return toEffective(Math.log(value) / Math.log(base))
}

/** Nobody can say what 0 to the power of 0 is. */
export function raise(base: number, exponent: number): number | ErrorValue {
  // JavaScript takes 0 ** 0 for 1 and 0 ** -1 for Infinity, so both need to be caught before the
  // power is calculated.
  if (base === 0 && exponent <= 0) return exponent === 0 ? errors.num : errors.div0
  const power = base ** exponent
  // A negative base with a fractional exponent gives NaN, as in POWER(-8,1/3). A power too great
  // for a number isn't NaN and is returned as Infinity.
  return Number.isNaN(power) ? errors.num : power
}
