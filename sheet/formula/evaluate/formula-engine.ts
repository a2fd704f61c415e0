import type { Size } from '#common/size.ts'
import {
  calc,
  type ErrorValue,
  error as formulaError,
  isError,
  ref as refError,
} from '../../syntax/error-values.ts'
import { createFormulaParser } from '../../syntax/parser.ts'
import type { CellRangeRef, PlacedRef } from '../../syntax/references.ts'
import { createArrayCheck } from './array-formula.ts'
import { FunctionCallHandler } from './call-handler.ts'
import { CopiedFormulaHandler } from './copied-formula-handler.ts'
import { DimensionCallHandler } from './dimension-handler.ts'
import { EvalContext, type EvalOptions } from './eval-context.ts'
import type { FormulaLanguage } from './formula-language.ts'
import {
  EvaluationDepthError,
  EvaluationLateError,
  EvaluationLimitError,
  EvaluationTimeError,
} from './limits.ts'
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
    if (context.isTooDeep()) return { error: calc, result: null, delayCalc: true }
    if (!context.preExec(options)) return { error: refError, result: null }
    const { depth } = context
    let outcome: EvaluationResult
    try {
      context.budget.pass(evaluationSteps)
      const value = this.#getEvaluator(options).parse(formula).finalize(context)
      const { emptyResult } = context.language
      const result = emptyResult === null ? value : fillEmpty(value, emptyResult)
      const isUnsolved = context.isBeyondEngine
      outcome = isError(result)
        ? { error: result, result: null, isUnsolved }
        : { error: null, result, isUnsolved }
    } catch (failure) {
      context.unwind(depth)
      if (failure instanceof EvaluationLateError) {
        context.postExec(options)
        throw failure
      }
      outcome = explainFailure(failure)
    }
    return context.postExec(options) ? outcome : { error: refError, result: null }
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
    const { context } = this
    if (!context.preExec(options)) return refError
    const { depth } = context
    let isRead = false
    let values: unknown
    try {
      values = context.visibleRangeValue(RefValue.fromRange({ from, to }), reading)
    } finally {
      context.unwind(depth)
      isRead = context.postExec(options)
    }
    return isRead ? values : refError
  }

  #getEvaluator({ offset }: EvalOptions) {
    if (!offset || (offset.row === 0 && offset.col === 0)) return this.#evaluator
    return createFormulaParser(new CopiedFormulaHandler(this.context, offset))
  }

  /** Undefined where the formula can't be evaluated. */
  #inspect<Found>(options: EvalOptions, find: () => Found): Found | undefined {
    const { context } = this
    if (context.isTooDeep() || !context.preExec(options)) return undefined
    const { depth } = context
    let found: Found | undefined
    try {
      found = find()
    } catch (failure) {
      context.unwind(depth)
      if (failure instanceof EvaluationLateError) {
        context.postExec(options)
        throw failure
      }
      // A formula that can't be evaluated has neither a range nor a size.
    }
    return context.postExec(options) ? found : undefined
  }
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
    return { error: calc, result: null, isUnsolved: true, isTimeOver }
  }
  const isTooDeep = failure instanceof EvaluationDepthError || isOutOfStack(failure)
  if (isTooDeep) return { error: calc, result: null, delayCalc: true }
  return { error: formulaError, result: null, isUnsolved: true }
}

/** The caller may have used up most of the stack, however few formulas wait. */
function isOutOfStack(failure: unknown): boolean {
  return (
    failure instanceof Error &&
    /^(?:Maximum call stack size exceeded|too much recursion)/.test(failure.message)
  )
}
