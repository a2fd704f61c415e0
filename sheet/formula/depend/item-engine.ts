import { getFirstValue } from '../../shared/first-value.ts'
import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../syntax/error-values.ts'
import { EvaluationDepthError, EvaluationLateError } from '../evaluate/evaluation-errors.ts'
import { type EvaluationResult, FormulaEngine } from '../evaluate/formula-engine.ts'
import { type FormulaLanguage, operatorsAlone } from '../evaluate/formula-language.ts'
import { measureList } from '../evaluate/matrix.ts'
import type { EvalWorkbook } from '../evaluate/workbook-access.ts'
import { FormulaItem } from './formula-item.ts'
import { isSameResult, tellReaders } from './result-news.ts'

/** Values in the lists that formulas give, for all of a workbook: some 150 MB where each has its own row. */
const mostKept = 4_000_000

/** Made once, when it is first needed: `tooLate` in work-clock.ts says why. */
let tooDeep: EvaluationDepthError | undefined
const circularResult: EvaluationResult = { error: errors.ref, result: null }
const endedResult: EvaluationResult = { error: errors.calc, result: null, isUnsolved: true }

/**
 * Evaluates the formulas of cells, however long the chain in which they wait for one another. Reading a
 * cell evaluates its formula inside that of the reader, which only goes so deep. The first formula that
 * finds no room ends all that wait for it, is evaluated by itself, and then they are tried again.
 */
export class ItemEngine extends FormulaEngine {
  /** The formulas that were asked for since `holdBack`; undefined while formulas are evaluated */
  #heldBack: Set<FormulaItem> | undefined
  #isRunning = false
  /** The formula that found no room inside of others, and must be evaluated before them */
  #missing: FormulaItem | undefined
  /** The formulas that waited for it, the first one first */
  #readers: readonly FormulaItem[] = []
  #keptCount = 0
  /** Nothing was changed since the file was stored. */
  #hasStoredValues = true
  /** Some formulas keep their stored results unless they hear of others that changed. */
  #hasListeners = false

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
      for (const one of [item, this.#missing]) one?.sheet.formula?.scheduleRecalculateItem(one)
      // A rule that reads the cell can't go on either.
      if (depth > 0) throw failure
    } finally {
      this.#isRunning = false
      this.#missing = undefined
    }
  }

  /** Gives a formula that never gets ready an error, or leaves it its stored result. */
  giveUp(item: FormulaItem): void {
    this.#store(item, endedResult)
  }

  /** The workbook is changed: results that the file stores may be wrong from now on. */
  distrustStoredResults(): void {
    this.#hasStoredValues = false
  }

  /** Has formulas tell their readers when they give something else than when the file was stored. */
  followNews(): void {
    this.#hasListeners = true
  }

  /** The formula is gone, or gets a new value. */
  releaseResult(item: FormulaItem): void {
    this.#keptCount -= countValues(item.value)
  }

  #store(item: FormulaItem, result: EvaluationResult): void {
    this.releaseResult(item)
    const count = countValues(result.result)
    const fits = this.#keptCount + count <= mostKept
    if (fits) this.#keptCount += count
    const fitting = fits ? result : endedResult
    // The stored result stands where another program, or a faster machine, could do what this engine can't, or where
    // nothing that the formula reads has changed since.
    const mayStand =
      Boolean(fitting.isUnsolved) ||
      (isOwnError(fitting.error) && !isError(getFirstValue(item.value))) ||
      item.keepsResult
    const isKnown = mayStand && item.hasStoredResult && this.#hasStoredValues
    const former = item.hasStoredResult ? item.value : undefined
    item.setResult(isKnown ? { error: null, result: item.value } : fitting)
    item.hasStoredResult = isKnown
    const isFollowed = this.#hasListeners && this.#hasStoredValues
    if (isFollowed && !isKnown && !isSameResult(former, item.getValue())) tellReaders(item)
  }

  #evaluateInside(item: FormulaItem): void {
    const result = this.#exec(item)
    if (!result.delayCalc) {
      this.#store(item, result)
      return
    }
    if (!this.#missing) {
      this.#missing = item
      this.#readers = this.context.footprint.list().filter(one => one instanceof FormulaItem)
    }
    item.reset()
    tooDeep ??= new EvaluationDepthError()
    throw tooDeep
  }

  /**
   * Evaluates a formula, and before it all that it reads and that finds no room inside of it. `order` has the formulas
   * under way, each of which waits for the next. The last one is tried; once it has a value, the one before is tried again.
   */
  #evaluateAll(first: FormulaItem): void {
    /** The formulas of `order` */
    const waiting = new Set([first])
    /** Formulas that wait for themselves, around circles too long to be seen at once */
    const circular = new Set<FormulaItem>()
    const order = [first]
    /** By each formula of `order`: those through which it waits for the next */
    const readers = new Map<FormulaItem, readonly FormulaItem[]>()
    for (let item = order.at(-1); item; item = order.at(-1)) {
      this.#missing = undefined
      // A circular one has its value, but what it reads must get one too.
      const result = item.needUpdate || circular.has(item) ? this.#exec(item) : undefined
      const missing = result?.delayCalc ? (this.#missing as FormulaItem | undefined) : undefined
      if (missing) {
        item.reset()
        readers.set(item, this.#readers)
        /** Those without their error: this one lost it just now, the others are new. */
        const found = new Set(circular.has(item) ? [item] : [])
        if (waiting.has(missing)) {
          found.add(missing)
          for (const one of order.slice(order.indexOf(missing))) {
            for (const reader of readers.get(one) ?? []) found.add(reader)
          }
        } else order.push(missing)
        waiting.add(missing)
        for (const one of found) {
          circular.add(one)
          this.#store(one, circularResult)
        }
        continue
      }
      if (result) this.#store(item, circular.has(item) ? circularResult : result)
      waiting.delete(item)
      order.pop()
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
      this.#missing ??= item
      item.reset()
      throw failure
    }
  }
}

/** Other programs read more texts as dates and numbers, and know more names. */
const isOwnError = (error: ErrorValue | null) => error === errors.value || error === errors.name

function countValues(value: unknown): number {
  if (!Array.isArray(value)) return 0
  const { height, width } = measureList(value)
  return height * width
}
