import type { ErrorValue } from '../../syntax/error-values.ts'
import type { Argument, Plain, Whole } from '../evaluate/argument.ts'
import { defineFunction, type FormulaFunction } from '../evaluate/formula-function.ts'

/** What a function was given: values, ranges and arrays. */
export type Areas = readonly (Whole<Plain> | ErrorValue)[]

/**
 * A function that takes all its arguments, ranges and arrays among them, as one list. With the hint 'none' its result
 * doesn't take over the number format of what it reads: a count of dates is no date.
 */
export function defineList(
  argument: Argument<Areas[number]>,
  summarize: (areas: Areas) => number | ErrorValue,
  hint?: 'none',
): FormulaFunction {
  const call = (...areas: Areas) => summarize(areas)
  return defineFunction({ args: [argument], repeat: [argument], ...(hint && { hint }), call })
}
