import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../syntax/error-values.ts'
import type { Argument } from './argument.ts'
import { broadcast } from './broadcast.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue } from './eval-value.ts'
import { fillUp } from './fill-up.ts'
import type { FormulaFunction } from './formula-function.ts'
import { fitsText } from './limits.ts'
import { findRepeated, measureList } from './matrix.ts'
import { RefValue } from './ref-value.ts'

type Arguments = readonly Argument<unknown>[]

/** The value of a call. Errors are values too: the first one among the arguments is the result. */
export function callFunction(
  target: FormulaFunction,
  args: readonly EvalValue[],
  context: EvalContext,
): EvalValue {
  const isCallable = acceptsCount(target, args.length)
  // Other programs may take it, as some do IF with a condition alone.
  if (!isCallable) context.evaluation.isBeyondEngine = true
  let result: unknown = isCallable ? evaluateCall(target, args, context) : errors.na
  if (target.hint === 'none') context.item?.resetNfIdHint()
  else if (target.hint !== undefined) context.item?.setNfIdHint(target.hint, true)
  if (target.result) result = target.result(result, context)
  return toEvalValue(result)
}

/** Arguments that were left out between commas count. */
export function acceptsCount({ args, repeat }: FormulaFunction, count: number): boolean {
  const further = count - args.length
  if (further > 0) return repeat.length > 0 && further % repeat.length === 0
  return further === 0 || args[count]!.isOptional
}

/** How the arguments of a call are taken, by position. Calls may have fewer, and wrong ones more. */
export function getArguments({ args, repeat }: FormulaFunction, count: number): Arguments {
  if (count <= args.length || repeat.length === 0) return args
  const list = [...args]
  while (list.length < count) list.push(...repeat)
  return list
}

function evaluateCall(
  target: FormulaFunction,
  args: readonly EvalValue[],
  context: EvalContext,
): unknown {
  const takes = getArguments(target, args.length)
  const values: unknown[] = new Array(args.length)
  let hasSeveral = false
  for (let at = 0; at < args.length; at++) {
    const argument = takes[at]!
    const { scope, isOptional } = argument
    if (scope === 'reference' || scope === 'branch') {
      const isLeftOut = scope === 'reference' && isOptional && args[at]!.value === undefined
      values[at] = isLeftOut ? undefined : args[at]
      if (scope === 'reference' && isReferenceList(args[at]!)) hasSeveral = true
      continue
    }
    let value = readArgument(argument, args[at]!, context)
    if (argument.keepsSize && Array.isArray(value)) value = fillUp(args[at]!, value, context)
    if (scope !== 'whole' && Array.isArray(value)) {
      value = unwrapSingle(value)
      if (Array.isArray(value)) {
        if (scope === 'single') value = errors.value
        else hasSeveral = true
      }
    }
    values[at] = value
  }
  return hasSeveral
    ? callForEach(target, takes, args, values, context)
    : callOnce(target, takes, values, context)
}

function callForEach(
  target: FormulaFunction,
  takes: Arguments,
  args: readonly EvalValue[],
  values: readonly unknown[],
  context: EvalContext,
): unknown {
  const shared = [...values]
  const { keepNull } = context
  const taken = [...takes]
  const positions: number[] = []
  const elements: unknown[] = []
  let callSteps = 1
  for (let at = 0; at < args.length; at++) {
    const argument = takes[at]!
    if (argument.scope === 'whole') {
      const { height, width } = measureList(shared[at])
      callSteps += height * width
      // It is the same in each call, so it is converted here, once, and searched for errors.
      const converted = convertWhole(argument, shared[at], context)
      shared[at] = converted
      // With `takesErrors`, `callOnce` doesn't search it again. Where it has become an error, that must still end the call.
      const takesErrors = argument.takesErrors || !isError(converted)
      taken[at] = { ...argument, convert: null, takesErrors }
    } else if (argument.scope === 'element') {
      positions.push(at)
      elements.push(values[at])
    } else if (argument.scope === 'reference' && isReferenceList(args[at]!)) {
      positions.push(at)
      elements.push((args[at]!.value as unknown[][]).map(row => row.map(toReference)))
    } else if (argument.scope === 'branch') {
      positions.push(at)
      const branch = args[at]!.settle()
      const value = branch.resolve(context, { keepNull }) ?? null
      elements.push(Array.isArray(value) ? fillUp(branch, value, context) : value)
    }
  }
  const callWith = (picked: readonly unknown[]) => {
    const call = [...shared]
    for (let at = 0; at < positions.length; at++) call[positions[at]!] = picked[at]
    return callOnce(target, taken, call, context)
  }
  const isSearch = takes.some(({ scope }) => scope === 'reference' || scope === 'whole')
  const call = isSearch ? rememberCalls(elements, callWith) : callWith
  return broadcast(elements, context.budget, callSteps, call)
}

/** Different operands whose results are remembered. */
const mostRemembered = 10_000

/**
 * To look through the same cells for the same value again gives nothing new. Of a whole column, most values are
 * the empty one.
 */
function rememberCalls(
  elements: readonly unknown[],
  call: (picked: readonly unknown[]) => unknown,
): (picked: readonly unknown[]) => unknown {
  const varying = elements.findIndex(Array.isArray)
  if (elements.findLastIndex(Array.isArray) !== varying) return call
  const results = new Map<unknown, unknown>()
  return picked => {
    const operand = picked[varying]
    const known = results.get(operand)
    if (known !== undefined) return known
    const result = call(picked)
    if (results.size < mostRemembered) results.set(operand, result)
    return result
  }
}

/** Converts each value. Where one is an error, that takes the place of the whole, and is found without a search. */
function convertWhole(argument: Argument<unknown>, value: unknown, context: EvalContext): unknown {
  const error = argument.takesErrors ? undefined : findError(value)
  if (error) return error
  const converted = convertArgument(argument, value, context)
  return (argument.takesErrors ? undefined : findError(converted)) ?? converted
}

/** Changes the list of values. */
function callOnce(
  target: FormulaFunction,
  takes: Arguments,
  values: unknown[],
  context: EvalContext,
): unknown {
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

function readArgument(
  { readConstant, reading }: Argument<unknown>,
  value: EvalValue,
  context: EvalContext,
): unknown {
  if (readConstant && value.isValue()) return readConstant(value.value, context)
  return value.resolve(context, reading)
}

/** A range or an array of one value is that value. */
function unwrapSingle(rows: unknown[]): unknown {
  if (rows.length !== 1) return rows
  const row = rows[0]
  if (!Array.isArray(row)) return row
  return row.length === 1 ? row[0] : rows
}

function convertArgument(
  { convert, scope, isOptional }: Argument<unknown>,
  value: unknown,
  context: EvalContext,
): unknown {
  if (!convert || (isOptional && value === undefined)) return value
  if (scope !== 'whole') return convert(value, context)
  const { budget } = context
  return convertEach(value, one => {
    budget.pass()
    return convert(one, context)
  })
}

function convertEach(value: unknown, convert: (one: unknown) => unknown): unknown {
  if (!Array.isArray(value)) return value === null || value === undefined ? value : convert(value)
  const converted: unknown[] = new Array(value.length)
  const repeated = findRepeated(value)
  for (let at = 0; at <= repeated; at++) converted[at] = convertEach(value[at], convert)
  return converted.fill(converted[repeated], repeated + 1)
}

function findFirstError(takes: Arguments, values: readonly unknown[]): ErrorValue | undefined {
  for (let at = 0; at < values.length; at++) {
    const value = values[at]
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

/** Several texts name several ranges, as in INDIRECT({"Jan!A1:A9","Feb!A1:A9"}). */
function isReferenceList({ value }: EvalValue): boolean {
  const rows = Array.isArray(value) ? value : []
  const first: unknown = Array.isArray(rows[0]) ? rows[0][0] : undefined
  if (!(first instanceof EvalValue) && !isError(first)) return false
  return rows.some(row => row.some((one: unknown) => one instanceof EvalValue))
}

/** For an element of a reference list, which is an error where a text names nothing. */
function toReference(one: unknown): EvalValue {
  return one instanceof EvalValue ? one : EvalValue.fromValue(one)
}

function toEvalValue(result: unknown): EvalValue {
  if (!(result instanceof EvalValue)) return EvalValue.fromValue(result ?? null)
  const value = result.settle()
  // The function found this reference by itself, so the formula's text doesn't tell which cells the formula reads.
  if (value instanceof RefValue) value.setImplicit()
  if (value.value === undefined) value.value = null
  return value
}
