import type { EvalValue } from './eval-value.ts'
import { maxEvaluationDepth } from './limits.ts'

/** Values that a formula itself names, as LET does, by names in lower case. Those of the calls around hold, too. */
export interface LocalNames {
  readonly values: ReadonlyMap<string, EvalValue>
  readonly outer: LocalNames | undefined
}

/** Which names hold at the place that an evaluation has come to. */
export class NameScope {
  /** The formulas of defined names that are being evaluated, each inside the one before */
  readonly #expanded: string[] = []
  #locals: LocalNames | undefined

  get locals(): LocalNames | undefined {
    return this.#locals
  }

  findLocal(name: string): EvalValue | undefined {
    const key = name.toLowerCase()
    let scope = this.#locals
    while (scope && !scope.values.has(key)) scope = scope.outer
    return scope?.values.get(key)
  }

  /** Evaluates with other local names. LET adds their values one by one while it does, as each may use those before. */
  withLocals<Result>(locals: LocalNames | undefined, evaluate: () => Result): Result {
    const before = this.#locals
    this.#locals = locals
    const result = evaluate()
    this.#locals = before
    return result
  }

  /** Evaluates the formula of a defined name, unless it is inside itself: then the answer is undefined. */
  expand<Result>(formula: string, evaluate: () => Result): Result | undefined {
    const expanded = this.#expanded
    if (expanded.includes(formula) || expanded.length >= maxEvaluationDepth) return undefined
    expanded.push(formula)
    // It doesn't see the names that the formula around it gives to values.
    const result = this.withLocals(undefined, evaluate)
    expanded.pop()
    return result
  }
}
