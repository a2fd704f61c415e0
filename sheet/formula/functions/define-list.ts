import type { Argument } from '../evaluate/argument.ts'
import { defineFunction, type FormulaFunction } from '../evaluate/formula-function.ts'
import type { ErrorValue } from '../syntax/error-values.ts'

/** A function that takes all its arguments, ranges and arrays among them, as one list. */
export function defineList(
  argument: Argument<unknown>,
  summarize: (areas: readonly unknown[]) => number | ErrorValue,
  hint?: 'none',
): FormulaFunction {
  const call = (...areas: unknown[]) => summarize(areas)
  return defineFunction({ args: [argument], repeat: [argument], ...(hint && { hint }), call })
}
