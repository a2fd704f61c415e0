import type { Coord } from '../../range/coord.ts'
import { DimensionHelper } from './dimension-helper.ts'
import { NameScope } from './name-scope.ts'
import type { WorkBudget } from './work-budget.ts'
import type { EvalItem, EvalSheet } from './workbook-access.ts'

/** Stands in for what a cell holds, to try a value before it is stored. */
export interface PreValidateCell {
  readonly sheetId: string
  readonly row: number
  readonly col: number
  readonly value: unknown
}

export interface EvalOptions {
  readonly sheetId: string
  /** The formula that is evaluated. Absent when only its value is of interest. */
  readonly item?: EvalItem | undefined
  /** Other formulas go on reckoning with the result: a third has more digits than are shown. */
  readonly keepsDigits?: boolean
  readonly preValidateCell?: PreValidateCell | undefined
  /** How far from its own cell the formula is evaluated: references without "$" mean others there. */
  readonly offset?: Readonly<Coord> | undefined
}

/**
 * One formula under evaluation: what holds for it alone, and what it has found out so far. A failure ends it, so what
 * changes for a while needn't be set back then.
 */
export class Evaluation {
  /** The one that waits for it */
  readonly outer: Evaluation | undefined
  readonly item: EvalItem | undefined
  readonly keepsDigits: boolean
  /** Holds for all that is evaluated meanwhile. */
  readonly preValidateCell: PreValidateCell | undefined
  /** The sheet that references without a name mean */
  readonly sheet: EvalSheet
  /** What it may still do */
  readonly budget: WorkBudget
  /** Evaluations that wait for one another up to this one, and how many of them are those of an item */
  readonly depth: number
  readonly itemCount: number
  /** The formula calls for something that this engine doesn't have, and other programs may. */
  isBeyondEngine = false
  #lazyDepth = 0
  // Most formulas need neither, and a sheet may have a hundred thousand.
  #names: NameScope | undefined
  #dimHelper: DimensionHelper | undefined

  constructor(
    { item, keepsDigits = false, preValidateCell }: EvalOptions,
    sheet: EvalSheet,
    budget: WorkBudget,
    outer: Evaluation | undefined,
  ) {
    this.outer = outer
    this.item = item
    this.keepsDigits = keepsDigits
    this.preValidateCell = preValidateCell ?? outer?.preValidateCell
    this.sheet = sheet
    this.budget = budget
    this.depth = (outer?.depth ?? 0) + 1
    this.itemCount = (outer?.itemCount ?? 0) + (item ? 1 : 0)
  }

  get names(): NameScope {
    this.#names ??= new NameScope()
    return this.#names
  }

  get dimHelper(): DimensionHelper {
    this.#dimHelper ??= new DimensionHelper()
    return this.#dimHelper
  }

  /** Calls that wait for their arguments */
  get lazyDepth(): number {
    return this.#lazyDepth
  }

  callLazily<Result>(call: () => Result): Result {
    this.#lazyDepth++
    const result = call()
    this.#lazyDepth--
    return result
  }
}
