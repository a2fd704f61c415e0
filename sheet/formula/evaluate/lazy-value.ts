import type { Size } from '#common/size.ts'
import type { LazyArgument } from '../../syntax/formula-handler.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue, ExprType } from './eval-value.ts'
import type { ReadingOptions } from './reading-options.ts'

/**
 * An argument that is evaluated when somebody asks for it, and once at most. Its own `kind` says nothing of the argument: ask
 * that of `settle()`.
 */
export class LazyValue extends EvalValue {
  readonly #argument: LazyArgument<EvalValue>
  #settled: EvalValue | undefined

  constructor(argument: LazyArgument<EvalValue>) {
    super(ExprType.VALUE, undefined)
    this.#argument = argument
  }

  /** The text of the argument where that is a name and nothing else, as in LET(x, 1, x) */
  get name(): string | undefined {
    return this.#argument.name
  }

  override settle(): EvalValue {
    this.#settled ??= this.evaluateAnew()
    return this.#settled
  }

  /** Evaluates the argument once more, as names in it may have other values by now. */
  evaluateAnew(): EvalValue {
    // An argument that is handed on as it is may be such a value itself.
    return this.#argument.evaluate().settle()
  }

  override resolve(context: EvalContext, options?: ReadingOptions): unknown {
    return this.settle().resolve(context, options)
  }

  override resolveDimension(context: EvalContext): Size {
    return this.settle().resolveDimension(context)
  }
}
