import * as errors from '../../syntax/error-values.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue, ExprType } from './eval-value.ts'
import type { LazyValue } from './lazy-value.ts'
import { maxLambdaDepth } from './limits.ts'
import type { LocalNames } from './name-scope.ts'

/** What a call costs beside what it does: functions may call themselves, and twice each time. */
const callSteps = 100

/** A function that the formula itself defines. No cell can show it. */
export class LambdaValue extends EvalValue {
  readonly #names: readonly string[]
  readonly #body: LazyValue
  /** The names that hold where it stands */
  readonly #outer: LocalNames | undefined

  /** The names of its arguments are in lower case. */
  constructor(names: readonly string[], body: LazyValue, outer: LocalNames | undefined) {
    // Cells show an error for it. It isn't of the kind ERROR, as errors end the calls that get them as arguments.
    super(ExprType.VALUE, errors.calc)
    this.#names = names
    this.#body = body
    this.#outer = outer
  }

  override copy(): LambdaValue {
    return this
  }

  call(args: readonly EvalValue[], context: EvalContext): EvalValue {
    if (args.length !== this.#names.length) return EvalValue.fromValue(errors.value)
    const { evaluation } = context
    if (evaluation.lazyDepth >= maxLambdaDepth) return EvalValue.fromValue(errors.num)
    evaluation.budget.spend(callSteps)
    const values = new Map(this.#names.map((name, at) => [name, args[at]!]))
    const locals = { values, outer: this.#outer }
    return evaluation.callLazily(() =>
      evaluation.names.withLocals(locals, () => this.#body.evaluateAnew()),
    )
  }
}
