import type { Size } from '#common/size.ts'
import type { OperatorName } from '../../syntax/formula-handler.ts'
import type { Argument } from './argument.ts'
import type { EvalContext } from './eval-context.ts'
import type { EvalValue, Matrix, Scalar } from './eval-value.ts'
import type { FormatHint } from './number-format-hint.ts'

/**
 * All that the engine knows of a function or an operator: `defineFunction` makes it. The number of
 * arguments, how each is read, for which ones the function runs element by element, where errors end
 * the call, what is converted and how large the result will be all follow from `args` and `repeat`.
 */
export interface FormulaFunction {
  /** Arguments that may be left out come last. */
  readonly args: readonly Argument<unknown>[]
  /** The group in which further arguments come, where any may. */
  readonly repeat: readonly Argument<unknown>[]
  readonly call: (this: EvalContext, ...values: unknown[]) => FunctionResult
  readonly hint: FormatHint | 'none' | undefined
  readonly result: ResultRule | undefined
  readonly size: 'evaluate' | SizeRule | undefined
  /** So many arguments, from the first on, come to the `SizeRule` with their values. Others only have a size. */
  readonly valuedForSize: number
  /** Each `branch` is evaluated when the function asks for it. Otherwise all are before it runs. */
  readonly isLazy: boolean
  /**
   * Runs anew for each element of a list, also where that equals the one before. Random functions that don't run by
   * elements, such as RANDARRAY, need no such mark.
   */
  readonly isRandom: boolean
}

/** References stay such, so that others may read them or ask for their place. */
export type FunctionResult = Scalar | Matrix | EvalValue

/** Runs once for a call, whatever came of it, even when the number of arguments was wrong. */
export type ResultRule = (result: unknown, context: EvalContext) => unknown

/** How large the result will be. */
export type SizeRule = (args: readonly EvalValue[], context: EvalContext) => Size

/** All functions by their names in capitals. */
export type FunctionTable = ReadonlyMap<string, FormulaFunction>

/** Functions by their names in capitals. */
export type FunctionFamily = Readonly<Record<string, FormulaFunction>>

/** The operators of formulas, by the names that the parser gives them */
export type OperatorTable = Readonly<Record<OperatorName, FormulaFunction>>

type Arguments = readonly Argument<unknown>[]
type ValueOf<One> = One extends Argument<infer Value> ? Value : never
type ValuesOf<List extends Arguments> = { -readonly [At in keyof List]: ValueOf<List[At]> }

interface FunctionDefinition<Args extends Arguments, Group extends Arguments> {
  readonly args: Args
  readonly repeat?: Group
  /** How the result is shown where the cell has no format; `none` drops the format of cells read. */
  readonly hint?: FormatHint | 'none'
  readonly result?: ResultRule
  /** Only where arguments don't tell: `evaluate` when their values do, or the result is a reference. */
  readonly size?: 'evaluate' | SizeRule
  readonly valuedForSize?: number
  readonly isLazy?: boolean
  readonly isRandom?: boolean
  /** Arguments that were left out come as `optional` tells. `this` is what the formula runs in. */
  call(
    this: EvalContext,
    ...values: [...ValuesOf<Args>, ...ValueOf<Group[number]>[]]
  ): FunctionResult
}

export function defineFunction<
  const Args extends Arguments,
  const Group extends Arguments = readonly [],
>(definition: FunctionDefinition<Args, Group>): FormulaFunction {
  const { args, repeat = [], hint, result, size, valuedForSize = 0 } = definition
  const { isLazy = false, isRandom = false } = definition
  const call = definition.call as FormulaFunction['call']
  return { args, repeat, hint, result, size, valuedForSize, isLazy, isRandom, call }
}
