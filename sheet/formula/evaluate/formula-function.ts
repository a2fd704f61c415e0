import type { Argument } from './argument.ts'
import type { EvalContext } from './eval-context.ts'
import type { EvalValue, Matrix, Scalar } from './eval-value.ts'
import type { Size } from './matrix.ts'

/**
 * All that the engine knows of a function or operator. `defineFunction` makes one and checks the
 * implementation against the arguments.
 */
export interface FormulaFunction {
  /** Those that may be left out come last. */
  readonly args: readonly Argument<unknown>[]
  /** The group in which further arguments come, if any may. */
  readonly repeat: readonly Argument<unknown>[]
  readonly call: (this: EvalContext, ...values: unknown[]) => FunctionResult
  readonly result: ResultRule | undefined
  /** `evaluate`: the size depends on values, or the result may be a reference. */
  readonly size: 'evaluate' | SizeRule | undefined
}

export type FunctionResult = Scalar | Matrix | EvalValue

/** Runs once for a call, whatever came of it, even when the number of arguments was wrong. */
export type ResultRule = (result: unknown, context: EvalContext) => EvalValue | undefined

/** The size that the result will have, from arguments that are not evaluated. */
export type SizeRule = (args: readonly EvalValue[], context: EvalContext) => Size

export type FunctionFamily = Readonly<Record<string, FormulaFunction>>

type Arguments = readonly Argument<unknown>[]
type ValueOf<One> = One extends Argument<infer Value> ? Value : never
type ValuesOf<List extends Arguments> = { -readonly [At in keyof List]: ValueOf<List[At]> }

interface FunctionDefinition<Args extends Arguments, Group extends Arguments> {
  readonly args: Args
  readonly repeat?: Group
  readonly result?: ResultRule
  readonly size?: 'evaluate' | SizeRule
  call(this: EvalContext, ...values: [...ValuesOf<Args>, ...ValueOf<Group[number]>[]]): FunctionResult
}

export function defineFunction<const Args extends Arguments, const Group extends Arguments = []>({
  args,
  repeat,
  result,
  size,
  call,
}: FunctionDefinition<Args, Group>): FormulaFunction {
  return { args, repeat: repeat ?? [], result, size, call: call as FormulaFunction['call'] }
}
