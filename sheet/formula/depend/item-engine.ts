import { type EvaluationResult, FormulaEngine } from '../evaluate/formula-engine.ts'
import { EvaluationDepthError } from '../evaluate/limits.ts'
import { ref as refError } from '../syntax/error-values.ts'
import type { FormulaItem } from './formula-item.ts'

const tooDeep = new EvaluationDepthError()
const circularResult: EvaluationResult = { error: refError, result: null }

/**
 * Evaluates the formulas of cells, however long the chain in which they wait for one another. Reading a
 * cell evaluates its formula inside that of the reader, which only goes so deep. The first formula that
 * finds no room ends all that wait for it, is evaluated by itself, and then they are tried again.
 */
export class ItemEngine extends FormulaEngine {
  #isRunning = false
  #missing: FormulaItem | undefined

  /** Stores the results with the items. */
  evaluateItem(item: FormulaItem): void {
    if (this.#isRunning) {
      this.#evaluateInside(item)
      return
    }
    this.#isRunning = true
    try {
      this.#evaluateAll(item)
    } finally {
      this.#isRunning = false
      this.#missing = undefined
    }
  }

  #evaluateInside(item: FormulaItem): void {
    const result = this.#exec(item)
    if (!result.delayCalc) {
      item.setResult(result)
      return
    }
    this.#missing ??= item
    item.reset()
    throw tooDeep
  }

  #evaluateAll(first: FormulaItem): void {
    const waiting = new Set([first])
    /** They wait for themselves, around circles too long to be seen at once. */
    const circular = new Set<FormulaItem>()
    const order = [first]
    for (let item = order.at(-1); item; item = order.at(-1)) {
      this.#missing = undefined
      // A circular one has its value, but what it reads must get one too.
      const result = item.needUpdate || circular.has(item) ? this.#exec(item) : undefined
      const missing = result?.delayCalc ? (this.#missing as FormulaItem | undefined) : undefined
      if (missing) {
        item.reset()
        if (waiting.has(missing)) circular.add(missing)
        else order.push(missing)
        waiting.add(missing)
        for (const one of circular) one.setResult(circularResult)
        continue
      }
      if (result) item.setResult(circular.has(item) ? circularResult : result)
      waiting.delete(item)
      order.pop()
    }
  }

  #exec(item: FormulaItem): EvaluationResult {
    return this.exec(item.formula, { sheetId: item.sheet.sheetId, item })
  }
}
