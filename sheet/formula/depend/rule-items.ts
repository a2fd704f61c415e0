import type { Sheet } from '../../model/cells/sheet.ts'
import { type DependencyHolder, registerDeps, unregisterDeps } from './dependency-holder.ts'
import { FormulaItem } from './formula-item.ts'
import type { FormulaRange } from './formula-range.ts'

/** A rule for cells, such as a conditional format, or a chart: its outcome follows the cells it reads. */
export interface RuleOwner {
  getSheet(): Sheet
  /** With a cell, only the outcome there may have changed. */
  onDepUpdate(row?: number, col?: number): void
}

/** Is told by a `FormulaRange` that values in it changed. */
export interface RuleDependent {
  readonly sheet: Sheet
  readonly isSubtotal: boolean
  notifyUpdate(): void
}

/** The formula of a rule as it reads for one cell. */
export class ConditionFormulaItem extends FormulaItem implements RuleDependent {
  readonly cond: RuleOwner

  constructor(sheet: Sheet, row: number, col: number, cond: RuleOwner) {
    super(sheet, row, col, '')
    this.cond = cond
  }

  notifyUpdate(): void {
    this.cond.onDepUpdate(this.row, this.col)
  }

  override registerRange(range: FormulaRange): void {
    range.registerCond(this)
  }

  override unregisterRange(range: FormulaRange): void {
    range.unregisterCond(this)
  }
}

/** For a rule whose formula gives a range, such as the choices for a cell: also follows the values there. */
export class ConditionResultFormulaItem extends ConditionFormulaItem {
  #resultDep: FormulaRange | null = null

  registerResult(range: FormulaRange): void {
    this.unregisterResult()
    this.#resultDep = range
    range.registerCond(this)
  }

  unregisterResult(): void {
    const range = this.#resultDep
    this.#resultDep = null
    if (range && !this.isRegistered(range)) range.unregisterCond(this)
  }

  override unregisterAll(): void {
    super.unregisterAll()
    this.unregisterResult()
  }

  override unregisterRange(range: FormulaRange): void {
    if (range !== this.#resultDep) super.unregisterRange(range)
  }
}

/** Tells a rule that any of its cells may be concerned. */
export class ConditionDependency implements DependencyHolder, RuleDependent {
  readonly deps: FormulaRange[] = []
  readonly cond: RuleOwner
  /** Only the evaluation of a formula could show it to be one, and here is none. */
  readonly isSubtotal = false

  constructor(cond: RuleOwner) {
    this.cond = cond
  }

  get sheet(): Sheet {
    return this.cond.getSheet()
  }

  register(ranges: Iterable<FormulaRange>): void {
    registerDeps(this, ranges)
  }

  unregister(): void {
    unregisterDeps(this)
  }

  notifyUpdate(): void {
    this.cond.onDepUpdate()
  }

  registerRange(range: FormulaRange): void {
    range.registerCond(this)
  }

  unregisterRange(range: FormulaRange): void {
    range.unregisterCond(this)
  }
}
