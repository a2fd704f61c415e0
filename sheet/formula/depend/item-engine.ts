import * as errors from '../../syntax/error-values.ts'
import { EvaluationDepthError, EvaluationLateError } from '../evaluate/evaluation-errors.ts'
import { type EvaluationResult, FormulaEngine } from '../evaluate/formula-engine.ts'
import { type FormulaLanguage, operatorsAlone } from '../evaluate/formula-language.ts'
import type { EvalWorkbook } from '../evaluate/workbook-access.ts'
import { FormulaItem } from './formula-item.ts'
import { ResultStore } from './result-store.ts'
import { type NeededFormula, WaitingFormulas } from './waiting-formulas.ts'

/** Made once, when it is first needed: `tooLate` in work-clock.ts says why. */
let tooDeep: EvaluationDepthError | undefined
const circularResult: EvaluationResult = { error: errors.ref, result: null }

/**
 * Evaluates the formulas of cells, however long the chain in which they wait for one another. Reading a
 * cell evaluates its formula inside that of the reader, which only goes so deep. The first formula that
 * finds no room ends all that wait for it, is evaluated by itself, and then they are tried again.
 */
export class ItemEngine extends FormulaEngine {
  readonly results = new ResultStore()
  /** The formulas that were asked for since `holdBack`; undefined while formulas are evaluated */
  #heldBack: Set<FormulaItem> | undefined
  #isRunning = false
  /** What the formula that is being tried needs first. `#exec` leaves it here, as one failure object serves for all. */
  #needed: NeededFormula | undefined

  constructor(workbook: EvalWorkbook, language: FormulaLanguage = operatorsAlone) {
    super(workbook, language)
  }

  /** Whether the functions are there. Before, no formula can be worked out. */
  hasFunctions(): boolean {
    return this.context.functions.size > 0
  }

  /**
   * Has formulas show what their file stores, as sheets that they read may still be missing, or the
   * functions that they call.
   */
  holdBack(): void {
    this.#heldBack = new Set()
  }

  /** Evaluates again. Gives the formulas that were asked for in the meantime. */
  goOn(): FormulaItem[] {
    const items = [...(this.#heldBack ?? [])]
    this.#heldBack = undefined
    return items
  }

  /** Stores the result with the item, which stays as it is where the page can't wait for it. */
  evaluateItem(item: FormulaItem): void {
    if (this.#heldBack) {
      this.#heldBack.add(item)
      return
    }
    const { clock, depth } = this.context
    // The background will evaluate it, so frames don't try again. A formula or rule that reads it must wait, too.
    if (item.isWaiting && clock.isDrawing) {
      if (depth > 0) clock.putOff()
      return
    }
    if (this.#isRunning) {
      this.#evaluateInside(item)
      return
    }
    this.#isRunning = true
    try {
      this.#evaluateAll(item)
    } catch (failure) {
      if (!(failure instanceof EvaluationLateError)) throw failure
      // The one that took the time begins anew by itself, before those that wait for it.
      for (const one of [item, this.#needed?.item]) one?.sheet.formula?.scheduleRecalculateItem(one)
      // A rule that reads the cell can't go on either.
      if (depth > 0) throw failure
    } finally {
      this.#isRunning = false
      this.#needed = undefined
    }
  }

  #evaluateInside(item: FormulaItem): void {
    const result = this.#exec(item)
    if (!result.delayCalc) {
      this.results.store(item, result)
      return
    }
    this.#needed ??= {
      item,
      readers: this.context.footprint.list().filter(one => one instanceof FormulaItem),
    }
    item.reset()
    tooDeep ??= new EvaluationDepthError()
    throw tooDeep
  }

  /** Evaluates a formula, and before it all that it reads and that finds no room inside of it. */
  #evaluateAll(first: FormulaItem): void {
    const waiting = new WaitingFormulas(first)
    for (let item = waiting.last; item; item = waiting.last) {
      this.#needed = undefined
      const isCircular = waiting.isCircular(item)
      // A circular one has its value, but what it reads must get one too.
      const result = item.needUpdate || isCircular ? this.#exec(item) : undefined
      const needed = result?.delayCalc ? (this.#needed as NeededFormula | undefined) : undefined
      if (needed) {
        item.reset()
        for (const one of waiting.addNeeded(needed)) this.results.store(one, circularResult)
      } else {
        if (result) this.results.store(item, isCircular ? circularResult : result)
        waiting.removeLast()
      }
    }
  }

  #exec(item: FormulaItem): EvaluationResult {
    try {
      const result = this.exec(item.formula, {
        sheetId: item.sheet.sheetId,
        item,
        keepsDigits: true,
      })
      // The machine may only have been busy, so the first time that it takes too long doesn't count.
      if (result.isTimeOver && !item.hadWholeTurn && this.context.clock.hasTurn) {
        item.hadWholeTurn = true
        this.context.clock.putOff()
      }
      return result
    } catch (failure) {
      // The page can't wait. The innermost formula took the time, and is the first to get here.
      this.#needed ??= { item, readers: [] }
      item.reset()
      throw failure
    }
  }
}
