import type { Size } from '#common/size.ts'
import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../syntax/error-values.ts'
import { createFormulaParser } from '../../syntax/parser.ts'
import type { CellRangeRef, PlacedRef } from '../../syntax/references.ts'
import { createArrayCheck } from './array-formula.ts'
import { FunctionCallHandler } from './call-handler.ts'
import { CopiedFormulaHandler } from './copied-formula-handler.ts'
import { DimensionCallHandler } from './dimension-handler.ts'
import { EvalContext } from './eval-context.ts'
import type { EvalOptions } from './evaluation.ts'
import {
  EvaluationDepthError,
  EvaluationLateError,
  EvaluationLimitError,
  EvaluationTimeError,
} from './evaluation-errors.ts'
import type { FormulaLanguage } from './formula-language.ts'
import { noSize } from './matrix.ts'
import type { VisibleReadingOptions } from './reading-options.ts'
import { RefValue } from './ref-value.ts'
import type { EvalWorkbook } from './workbook-access.ts'

export interface EvaluationResult {
  readonly error: ErrorValue | null
  /** One value, or rows of them. */
  readonly result: unknown
  /** Too many formulas waited for one another. It is worth a new try once some of them have values. */
  readonly delayCalc?: boolean
  /**
   * It asked for more than a formula may have, or for something that the engine doesn't know: another
   * program may have worked it out.
   */
  readonly isUnsolved?: boolean
  /** It is unsolved because it took too much time. */
  readonly isTimeOver?: boolean
}

/** What even a short formula costs. */
const evaluationSteps = 50

/** Evaluates the formulas of a workbook. Their texts come without the leading "=". */
export class FormulaEngine {
  readonly context: EvalContext
  /** By the formula's text alone. */
  readonly canGiveArray: (formula: string) => boolean
  readonly #evaluator
  readonly #measurer

  constructor(workbook: EvalWorkbook, language: FormulaLanguage) {
    this.context = new EvalContext(workbook, language)
    this.canGiveArray = createArrayCheck(this.context)
    this.#evaluator = createFormulaParser(new FunctionCallHandler(this.context))
    this.#measurer = createFormulaParser(new DimensionCallHandler(this.context))
  }

  /** Where the page can't wait for it, it throws an `EvaluationLateError`. */
  exec(formula: string, options: EvalOptions): EvaluationResult {
    const { context } = this
    context.clock.check()
    if (context.isTooDeep()) return { error: errors.calc, result: null, delayCalc: true }
    const evaluate = (): EvaluationResult => {
      context.budget.pass(evaluationSteps)
      const value = this.#getEvaluator(options).parse(formula).finalize(context)
      const { emptyResult } = context.language
      const result = emptyResult === null ? value : fillEmpty(value, emptyResult)
      const isUnsolved = context.evaluation.isBeyondEngine
      return isError(result)
        ? { error: result, result: null, isUnsolved }
        : { error: null, result, isUnsolved }
    }
    return this.#run(options, evaluate, explainFailure) ?? { error: errors.ref, result: null }
  }

  /** The range that the formula's value is, or null when it is none. No cell is read for it. */
  parseRange(formula: string, options: EvalOptions): PlacedRef | null {
    const value = this.#inspect(options, () => this.#getEvaluator(options).parse(formula))
    return value instanceof RefValue && value.isRef() ? value.toRange() : null
  }

  /** 0 x 0 for what is no range or array. */
  execArrayDimension(formula: string, options: EvalOptions): Size {
    if (!this.canGiveArray(formula)) return noSize
    const measure = () => this.#measurer.parse(formula).resolveDimension(this.context)
    return this.#inspect(options, measure) ?? noSize
  }

  /** Rows of what the range shows. */
  getRangeValues(
    { from, to }: Pick<CellRangeRef, 'from' | 'to'>,
    options: EvalOptions,
    reading: VisibleReadingOptions = {},
  ): unknown {
    const cells = RefValue.fromRange({ from, to })
    const read = () => this.context.visibleRangeValue(cells, reading)
    return this.#run(options, read, rethrow) ?? errors.ref
  }

  #getEvaluator({ offset }: EvalOptions) {
    if (!offset || (offset.row === 0 && offset.col === 0)) return this.#evaluator
    return createFormulaParser(new CopiedFormulaHandler(this.context, offset))
  }

  /** Undefined where the formula can't be evaluated. */
  #inspect<Found>(options: EvalOptions, find: () => Found): Found | undefined {
    if (this.context.isTooDeep()) return undefined
    return this.#run<Found | undefined>(options, find, () => undefined)
  }

  /**
   * Does the work inside an evaluation, which is ended whatever comes of it. `recover` gives the result after a
   * failure; only an `EvaluationLateError` goes on to the caller in any case. Undefined for a formula that depends on
   * itself or whose sheet is gone.
   */
  #run<Result>(
    options: EvalOptions,
    work: () => Result,
    recover: (failure: unknown) => Result,
  ): Result | undefined {
    const { context } = this
    const evaluation = context.preExec(options)
    if (!evaluation) return undefined
    let result: Result
    let isSound = false
    try {
      result = work()
    } catch (failure) {
      if (failure instanceof EvaluationLateError) throw failure
      result = recover(failure)
    } finally {
      isSound = context.postExec(evaluation)
    }
    return isSound ? result : undefined
  }
}

function rethrow(failure: unknown): never {
  throw failure
}

/** Most results have nothing to fill, and stay as they are. */
function fillEmpty(value: unknown, filling: number): unknown {
  if (!Array.isArray(value)) return value ?? filling
  let filled: unknown[] | undefined
  for (let at = 0; at < value.length; at++) {
    // Empty rows are one and the same list.
    const isRepeated = at > 0 && value[at] === value[at - 1]
    const one = isRepeated ? (filled ?? value)[at - 1] : fillEmpty(value[at], filling)
    if (one !== value[at]) filled ??= [...value]
    if (filled) filled[at] = one
  }
  return filled ?? value
}

function explainFailure(failure: unknown): EvaluationResult {
  if (failure instanceof EvaluationLimitError) {
    const isTimeOver = failure instanceof EvaluationTimeError
    return { error: errors.calc, result: null, isUnsolved: true, isTimeOver }
  }
  const isTooDeep = failure instanceof EvaluationDepthError || isOutOfStack(failure)
  if (isTooDeep) return { error: errors.calc, result: null, delayCalc: true }
  return { error: errors.error, result: null, isUnsolved: true }
}

/** The caller may have used up most of the stack, however few formulas wait. */
function isOutOfStack(failure: unknown): boolean {
  return (
    failure instanceof Error &&
    /^(?:Maximum call stack size exceeded|too much recursion)/.test(failure.message)
  )
}
