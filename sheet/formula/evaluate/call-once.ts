/*
 * Runs a function a single time on values that are already read. Errors are searched for before
 * and after conversion, and the first one found replaces the call. `convertWhole` does the same
 * for one argument, so that callForEach can convert it ahead of many calls.
 */
import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../syntax/error-values.ts'
import type { Argument, Arguments } from './argument.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue } from './eval-value.ts'
import type { FormulaFunction } from './formula-function.ts'
import { fitsText } from './limits.ts'
import { findRepeated } from './matrix.ts'

/** Calls a function with values as it takes them, which are converted in the list itself. An error among them is the result. */
export function callOnce(
  target: FormulaFunction,
  takes: Arguments,
  values: unknown[],
  context: EvalContext,
): unknown {
  // Comes before any conversion, so an error that was given wins over one that converting would
  // cause: with "x" for a number and then #N/A, the result is #N/A, not #VALUE!.
  const error = findFirstError(takes, values)
  if (error) return error
  let isConverted = false
  for (let at = 0; at < values.length; at++) {
    const argument = takes[at]!
    if (!argument.convert) continue
    values[at] = convertArgument(argument, values[at], context)
    isConverted = true
  }
  const failure = isConverted ? findFirstError(takes, values) : undefined
  if (failure) return failure
  const result = target.call.apply(context, values)
  if (typeof result !== 'number') context.budget.keep(result)
  return typeof result === 'string' && !fitsText(result.length) ? errors.value : result
}

/** Converts each value. Where one is an error, that takes the place of the whole, and is found without a search. */
export function convertWhole(
  argument: Argument<unknown>,
  value: unknown,
  context: EvalContext,
): unknown {
  const error = argument.takesErrors ? undefined : findError(value)
  if (error) return error
  const converted = convertArgument(argument, value, context)
  // Converting may turn single cells into errors, so the result is searched again.
  return (argument.takesErrors ? undefined : findError(converted)) ?? converted
}

function convertArgument(
  { convert, scope, isOptional }: Argument<unknown>,
  value: unknown,
  context: EvalContext,
): unknown {
  // An optional argument left out stays undefined, where a converter such as `toNumberValue` would
  // make it 0.
  if (!convert || (isOptional && value === undefined)) return value
  if (scope !== 'whole') return convert(value, context)
  const { budget } = context
  return convertEach(value, one => {
    budget.pass()
    return convert(one, context)
  })
}

function convertEach(value: unknown, convert: (one: unknown) => unknown): unknown {
  // Empty cells in a whole argument stay empty and don't reach the converter.
  if (!Array.isArray(value)) return value === null || value === undefined ? value : convert(value)
  const converted: unknown[] = new Array(value.length)
  const repeated = findRepeated(value)
  for (let at = 0; at <= repeated; at++) converted[at] = convertEach(value[at], convert)
  // The items after `repeated` share one result, so with 2 of 1000 rows distinct, few are
  // converted. Repeated rows are then the same array, and changing one would change them all.
  return converted.fill(converted[repeated], repeated + 1)
}

function findFirstError(takes: Arguments, values: readonly unknown[]): ErrorValue | undefined {
  for (let at = 0; at < values.length; at++) {
    const value = values[at]
    // Errors are objects, so numbers and texts are passed over without a search.
    if (typeof value !== 'object' || value === null || takes[at]!.takesErrors) continue
    const error = findError(value)
    if (error) return error
  }
  return undefined
}

/** The first error in a value, row by row. A reference that names nothing is one, too. */
function findError(value: unknown): ErrorValue | undefined {
  if (isError(value)) return value
  if (value instanceof EvalValue) return value.isError() ? (value.value as ErrorValue) : undefined
  if (!Array.isArray(value)) return undefined
  const repeated = findRepeated(value)
  for (let at = 0; at <= repeated; at++) {
    const one: unknown = value[at]
    const error = typeof one === 'object' && one !== null ? findError(one) : undefined
    if (error) return error
  }
  return undefined
}
