/*
 * Defines the functions that round numbers to digits or to multiples of a step. Nearly all of them
 * reduce to two moves, toward zero or away from it, with a positive step. The upward and downward
 * functions choose the move by the sign of the value and by a mode, which some take as an argument
 * and others derive from the sign of the step.
 */
import { toEffective } from '#common/number-format/effective-number.ts'
import * as errors from '../../../syntax/error-values.ts'
import { integer, number, optional } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import {
  getStep,
  getTolerance,
  roundAwayFromZero,
  roundToDigits,
  roundTowardZero,
} from './tolerance-rounding.ts'

export const roundingFunctions: FunctionFamily = {
  INT: defineFunction({ args: [number], call: Math.floor }),
  TRUNC: defineFunction({
    args: [number, optional(integer)],
    // TRUNC(1987.65,-2) has a step of 100: the value holds 19 whole steps, which makes 1900.
    call: (value, digits = 0) => roundTowardZero(value, getStep(digits)),
  }),

  ROUND: defineFunction({ args: [number, integer], call: roundToDigits }),
  ROUNDDOWN: defineFunction({
    args: [number, integer],
    call: (value, digits) => roundTowardZero(value, getStep(digits)),
  }),
  ROUNDUP: defineFunction({
    args: [number, integer],
    call: (value, digits) => roundAwayFromZero(value, getStep(digits)),
  }),
  MROUND: defineFunction({
    args: [number, number],
    // The product is negative just when the signs differ. A multiple of 0 passes and gives 0.
    call: (value, multiple) =>
      value * multiple < 0 ? errors.num : roundToMultiple(value, multiple),
  }),
  EVEN: defineFunction({ args: [number], call: value => roundAwayFromZero(value, 2) }),
  ODD: defineFunction({
    args: [number],
    call(value) {
      // Works without the sign, so that rounding goes away from zero: -2 has the count 2, which is
      // even, and becomes -3. For 0 the result is 1.
      const count = Math.ceil(Math.abs(value))
      const odd = count % 2 === 0 ? count + 1 : count
      return value < 0 ? -odd : odd
    },
  }),

  CEILING: defineFunction({
    args: [number, number],
    // A negative step sends negative values away from zero: CEILING(-2.5,-2) is -4, but
    // CEILING(-2.5,2) is -2. Positive values go up either way.
    call: (value, step) => ceil(value, step, step < 0 ? 1 : 0),
  }),
  'CEILING.MATH': defineFunction({
    args: [number, optional(number), optional(number)],
    call: ceil,
  }),
  'CEILING.PRECISE': defineStepping(ceil),
  'ISO.CEILING': defineStepping(ceil),

  FLOOR: defineFunction({
    args: [number, number],
    // FLOOR(2.5,-2) is refused, while two negative numbers are rounded toward zero.
    call: (value, step) =>
      step < 0 && value > 0 ? errors.num : floor(value, step, step < 0 ? 1 : 0),
  }),
  'FLOOR.MATH': defineFunction({
    args: [number, optional(number), optional(number)],
    call: floor,
  }),
  'FLOOR.PRECISE': defineStepping(floor),
}

function defineStepping(round: (value: number, step?: number) => number): FormulaFunction {
  return defineFunction({
    args: [number, optional(number)],
    // Passes on no mode, so it stays 0 and negative values are rounded by their order on the
    // number line: FLOOR.PRECISE(-3.2) is -4. A step left out becomes 1.
    call: (value, step) => round(value, step),
  })
}

/** Rounds up; with a mode other than 0, negative values go down, away from zero. */
function ceil(value: number, step = 1, mode = 0): number {
  // Dividing by a step of 0 would give an infinite quotient, and a value other than 0 would come
  // back unrounded.
  if (step === 0) return 0
  const round = value < 0 && mode === 0 ? roundTowardZero : roundAwayFromZero
  // The helpers need a positive step; what its sign means has been settled by the mode.
  return round(value, Math.abs(step))
}

/** Rounds down; with a mode other than 0, negative values go up, toward zero. */
function floor(value: number, step = 1, mode = 0): number {
  if (step === 0) return 0
  const round = value < 0 && mode === 0 ? roundAwayFromZero : roundTowardZero
  return round(value, Math.abs(step))
}

/** Halves go away from zero. */
function roundToMultiple(value: number, multiple: number): number {
  if (multiple === 0) return 0
  // Adding half a multiple turns rounding down into rounding to the nearest: for MROUND(-5,-2), -6
  // / -2 is 3, and 3 * -2 is -6.
  const quotient = toEffective(value + multiple / 2) / multiple
  // Both have the same sign, so the quotient isn't negative.
  return toEffective(multiple * Math.floor(quotient + getTolerance(quotient)))
}
