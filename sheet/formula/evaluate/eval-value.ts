import { dropNoise, toEffective } from '#common/number-format/effective-number.ts'
import type { Size } from '#common/size.ts'
import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../syntax/error-values.ts'
import type { EvalContext } from './eval-context.ts'
import { measureList } from './matrix.ts'
import type { ReadingOptions } from './reading-options.ts'

/** The references come last: `isRef` goes by that. */
export const ExprType = {
  ERROR: 0,
  VALUE: 1,
  ARRAY: 2,
  CELL_REF: 3,
  ROW_REF: 4,
  COL_REF: 5,
} as const
export type ExprType = (typeof ExprType)[keyof typeof ExprType]

/** One value of a formula. Nothing at all stands for an argument that was left out. */
export type Scalar = number | string | boolean | null | undefined | ErrorValue

/** Rows of values, which may differ in length where hidden cells were left out. */
export type Matrix = readonly (readonly Scalar[])[]

/**
 * What a part of a formula stands for. References stay such until a function, an operator or the end of
 * the formula asks for their values.
 */
export class EvalValue {
  constructor(
    public kind: ExprType,
    public value: unknown,
  ) {}

  static fromValue(value: unknown): EvalValue {
    if (Array.isArray(value)) return new EvalValue(ExprType.ARRAY, value)
    return new EvalValue(isError(value) ? ExprType.ERROR : ExprType.VALUE, value)
  }

  isError(): boolean {
    return this.kind === ExprType.ERROR
  }

  isValue(): boolean {
    return this.kind === ExprType.VALUE
  }

  isArray(): boolean {
    return this.kind === ExprType.ARRAY
  }

  isCellRef(): boolean {
    return this.kind === ExprType.CELL_REF
  }

  isRowRef(): boolean {
    return this.kind === ExprType.ROW_REF
  }

  isColRef(): boolean {
    return this.kind === ExprType.COL_REF
  }

  isRef(): boolean {
    return this.kind >= ExprType.CELL_REF
  }

  /** The value itself or, of a `LazyValue`, what its argument gives */
  settle(): EvalValue {
    return this
  }

  /** A copy, for those who may change it */
  copy(): EvalValue {
    return new EvalValue(this.kind, this.value)
  }

  resolve(context: EvalContext, options?: ReadingOptions): unknown {
    if (!this.isArray()) return this.value
    return resolveElements(this.value as unknown[], context, options)
  }

  /** How large the value is, which is told without evaluating it */
  resolveDimension(_context: EvalContext): Size {
    return measureList(this.value)
  }

  /** The value as it leaves the formula. */
  finalize(context: EvalContext): unknown {
    const round = context.evaluation.keepsDigits ? dropNoise : toEffective
    const { keepNull } = context
    return roundNumbers(this.resolve(context, { keepNull }), round, context)
  }

  /** Only references to cells can be joined to a range. */
  addCellRef(_other: EvalValue): void {
    this.kind = ExprType.ERROR
    this.value = errors.error
  }
}

/** A text that links to somewhere. */
export class HyperlinkValue extends EvalValue {
  constructor(
    text: string,
    readonly href: string,
  ) {
    super(ExprType.VALUE, text)
  }

  override copy(): HyperlinkValue {
    return new HyperlinkValue(this.value as string, this.href)
  }

  override finalize({ item }: EvalContext): unknown {
    if (item) item.href = this.href
    return this.value
  }
}

/** Gives back the array itself where no references are in it, as in most: it may have a million rows. */
function resolveElements(
  elements: readonly unknown[],
  context: EvalContext,
  options?: ReadingOptions,
): readonly unknown[] {
  const { budget } = context
  let resolved: unknown[] | undefined
  for (let at = 0; at < elements.length; at++) {
    budget.pass()
    const one = elements[at]
    // Empty rows are one and the same list.
    if (at > 0 && one === elements[at - 1]) {
      if (resolved) resolved[at] = resolved[at - 1]
      continue
    }
    let value = one
    if (Array.isArray(one)) value = resolveElements(one, context, options)
    else if (one instanceof EvalValue) value = one.resolve(context, options)
    if (value === one) continue
    resolved ??= [...elements]
    resolved[at] = value
  }
  return resolved ?? elements
}

/** Infinity and NaN become errors, as no cell can show them. */
function roundNumbers(
  value: unknown,
  round: (number: number) => number,
  context: EvalContext,
): unknown {
  if (typeof value === 'number') return Number.isFinite(value) ? round(value) : errors.num
  if (!Array.isArray(value)) return value
  context.budget.pass(value.length)
  const rounded: unknown[] = new Array(value.length)
  for (let at = 0; at < value.length; at++) {
    const isRepeated = at > 0 && value[at] === value[at - 1]
    rounded[at] = isRepeated ? rounded[at - 1] : roundNumbers(value[at], round, context)
  }
  return rounded
}
