import type { EvaluationResult, FormulaEngine } from '../evaluate/formula-engine.ts'
import { EvaluationDepthError } from '../evaluate/limits.ts'
import { ref as refError } from '../syntax/error-values.ts'
import type { FormulaItem } from './formula-item.ts'

const tooDeep = new EvaluationDepthError()

/**
 * Evaluates formulas that wait for others, however long the chain. Reading a cell evaluates its formula
 * inside that of the reader, which only goes so deep. The first formula that finds no room then ends all
 * that wait for it, is evaluated from the start, and they are tried again.
 */
export class FormulaChain {
  readonly #engine: FormulaEngine
  #isRunning = false
  #missing: FormulaItem | undefined

  constructor(engine: FormulaEngine) {
    this.#engine = engine
  }

  /** Hands over the result, except where only a new try from elsewhere could give one. */
  evaluate(item: FormulaItem, finish: (item: FormulaItem, result: EvaluationResult) => void): void {
    if (!this.#isRunning) {
      this.#isRunning = true
      try {
        this.#evaluateAll(item, finish)
      } finally {
        this.#isRunning = false
        this.#missing = undefined
      }
      return
    }
    if (this.#engine.context.isTooDeep()) this.#missing = item
    else {
      const result = this.#exec(item)
      if (!result.delayCalc) {
        finish(item, result)
        return
      }
      this.#missing ??= item
      item.reset()
    }
    throw tooDeep
  }

  #evaluateAll(
    first: FormulaItem,
    finish: (item: FormulaItem, result: EvaluationResult) => void,
  ): void {
    const waiting = new Set([first])
    const order = [first]
    for (let item = order.at(-1); item; item = order.at(-1)) {
      this.#missing = undefined
      const result = item.needUpdate ? this.#exec(item) : undefined
      const missing = this.#missing as FormulaItem | undefined
      if (result?.delayCalc && missing && !waiting.has(missing)) {
        item.reset()
        waiting.add(missing)
        order.push(missing)
        continue
      }
      if (result?.delayCalc && missing) {
        // It waits for itself, around a circle too long to be seen at once.
        finish(missing, { error: refError, result: null })
        continue
      }
      if (result) finish(item, result)
      waiting.delete(item)
      order.pop()
    }
  }

  #exec(item: FormulaItem): EvaluationResult {
    return this.#engine.exec(item.formula, { sheetId: item.sheet.sheetId, item })
  }
}
