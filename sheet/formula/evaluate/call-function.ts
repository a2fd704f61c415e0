import * as errors from '../../syntax/error-values.ts'
import type { Argument, Arguments } from './argument.ts'
import { callForEach, isReferenceList } from './call-for-each.ts'
import { callOnce } from './call-once.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue } from './eval-value.ts'
import { fillUp } from './fill-up.ts'
import type { FormulaFunction } from './formula-function.ts'
import { RefValue } from './ref-value.ts'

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

/** Repeats those that may come again, as far as the call has more. */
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

function toEvalValue(result: unknown): EvalValue {
  if (!(result instanceof EvalValue)) return EvalValue.fromValue(result ?? null)
  const value = result.settle()
  // The function found this reference by itself, so the formula's text doesn't tell which cells the formula reads.
  if (value instanceof RefValue) value.setImplicit()
  if (value.value === undefined) value.value = null
  return value
}
