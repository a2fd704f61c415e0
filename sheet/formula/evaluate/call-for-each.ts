import { isError } from '../../syntax/error-values.ts'
import type { Argument, Arguments } from './argument.ts'
import { broadcast } from './broadcast.ts'
import { callOnce, convertWhole } from './call-once.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue } from './eval-value.ts'
import { fillUp } from './fill-up.ts'
import type { FormulaFunction } from './formula-function.ts'
import { measureList } from './matrix.ts'

/**
 * Calls a function that takes single values, where it was given several: once for each of them, and all results
 * together are the value. Where several arguments have several values, they are taken side by side.
 */
export function callForEach(
  target: FormulaFunction,
  takes: Arguments,
  args: readonly EvalValue[],
  values: readonly unknown[],
  context: EvalContext,
): unknown {
  const shared = [...values]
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
      continue
    }
    const several = readSeveral(argument, args[at]!, values[at], context)
    if (several === undefined) continue
    positions.push(at)
    elements.push(several)
  }
  const callWith = (picked: readonly unknown[]) => {
    const call = [...shared]
    for (let at = 0; at < positions.length; at++) call[positions[at]!] = picked[at]
    return callOnce(target, taken, call, context)
  }
  const isSearch = takes.some(({ scope }) => scope === 'reference' || scope === 'whole')
  const call = isSearch ? rememberCalls(elements, callWith) : callWith
  return broadcast(elements, context.budget, { callSteps, isRandom: target.isRandom }, call)
}

/** What an argument gives to the single calls; undefined where all of them get the same. */
function readSeveral(
  { scope }: Argument<unknown>,
  arg: EvalValue,
  value: unknown,
  context: EvalContext,
): unknown {
  if (scope === 'element') return value
  if (scope === 'reference' && isReferenceList(arg)) {
    return (arg.value as unknown[][]).map(row => row.map(toReference))
  }
  if (scope !== 'branch') return undefined
  const branch = arg.settle()
  const given = branch.resolve(context, { keepNull: context.keepNull }) ?? null
  return Array.isArray(given) ? fillUp(branch, given, context) : given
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

/** Several texts name several ranges, as in INDIRECT({"Jan!A1:A9","Feb!A1:A9"}). */
export function isReferenceList({ value }: EvalValue): boolean {
  const rows = Array.isArray(value) ? value : []
  const first: unknown = Array.isArray(rows[0]) ? rows[0][0] : undefined
  if (!(first instanceof EvalValue) && !isError(first)) return false
  return rows.some(row => row.some((one: unknown) => one instanceof EvalValue))
}

/** For an element of a reference list, which is an error where a text names nothing. */
function toReference(one: unknown): EvalValue {
  return one instanceof EvalValue ? one : EvalValue.fromValue(one)
}
