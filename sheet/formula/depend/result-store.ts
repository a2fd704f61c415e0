import { getFirstValue } from '../../shared/first-value.ts'
import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../syntax/error-values.ts'
import type { EvaluationResult } from '../evaluate/formula-engine.ts'
import { measureList } from '../evaluate/matrix.ts'
import type { FormulaItem } from './formula-item.ts'
import { isSameResult, tellReaders } from './result-news.ts'

/** Values in the lists that formulas give, for all of a workbook: some 150 MB where each has its own row. */
const mostKept = 4_000_000

const endedResult: EvaluationResult = { error: errors.calc, result: null, isUnsolved: true }

/** Gives the formulas of a workbook their results, unless those that the file stores are to stand. */
export class ResultStore {
  /** Values in all lists that formulas were given and still have */
  #keptCount = 0
  /** By formula. A list from the file counts only once the formula has been evaluated. */
  readonly #keptCounts = new WeakMap<FormulaItem, number>()
  /** Nothing was changed since the file was stored. */
  #hasStoredValues = true
  /** Some formulas keep their stored results unless they hear of others that changed. */
  #hasListeners = false

  store(item: FormulaItem, result: EvaluationResult): void {
    this.release(item)
    const fits = this.#keptCount + countValues(result.result) <= mostKept
    const fitting = fits ? result : endedResult
    const stands = this.#hasStoredValues && item.hasStoredResult && mayStand(item, fitting)
    const former = item.hasStoredResult ? item.value : undefined
    item.setResult(stands ? { error: null, result: item.value } : fitting)
    item.hasStoredResult = stands
    this.#keep(item)
    const isFollowed = this.#hasListeners && this.#hasStoredValues
    if (isFollowed && !stands && !isSameResult(former, item.getValue())) tellReaders(item)
  }

  /** Gives a formula that never gets ready an error, or leaves it its stored result. */
  giveUp(item: FormulaItem): void {
    this.store(item, endedResult)
  }

  /** The formula is gone, or gets a new value. */
  release(item: FormulaItem): void {
    // Most formulas have one value, and need no look-up.
    if (!Array.isArray(item.value)) return
    this.#keptCount -= this.#keptCounts.get(item) ?? 0
    this.#keptCounts.delete(item)
  }

  /** Counts what the formula has now: one for a block has a value for each cell, whatever its result was. */
  #keep(item: FormulaItem): void {
    const count = countValues(item.value)
    if (count === 0) return
    this.#keptCount += count
    this.#keptCounts.set(item, count)
  }

  /** The workbook is changed: results that the file stores may be wrong from now on. */
  distrustStoredResults(): void {
    this.#hasStoredValues = false
  }

  /** Has formulas tell their readers when they give something else than when the file was stored. */
  followNews(): void {
    this.#hasListeners = true
  }
}

/**
 * The stored result is better where another program, or a faster machine, could do what this engine can't, and as good
 * where nothing that the formula reads has changed since.
 */
function mayStand(item: FormulaItem, { isUnsolved, error }: EvaluationResult): boolean {
  return (
    Boolean(isUnsolved) ||
    (isOwnError(error) && !isError(getFirstValue(item.value))) ||
    item.keepsResult
  )
}

/** Other programs read more texts as dates and numbers, and know more names. */
const isOwnError = (error: ErrorValue | null) => error === errors.value || error === errors.name

function countValues(value: unknown): number {
  if (!Array.isArray(value)) return 0
  const { height, width } = measureList(value)
  return height * width
}
