/*
 * Stands in for a rule, chart or link among the dependents of ranges. The shared dependency
 * helpers do the registering, while `registerRange` and `unregisterRange` settle which list of a
 * range holds the item. Notices go straight on to the wrapped unit, with no state kept here about
 * them.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossChanges } from '../../model/plugin/cross-changes.ts'
import type { FormulaUnit } from '../../model/plugin/formula-unit.ts'
import { type DependencyHolder, registerDeps, unregisterDeps } from './dependency-holder.ts'
import type { FormulaRange } from './formula-range.ts'

/**
 * Taken from `FormulaUnit`, so the forwarding methods follow when a signature changes there.
 */
type Notice<Name extends keyof FormulaUnit> = Parameters<FormulaUnit[Name]>

/** Passes on to a rule, a chart or a link what happens to the ranges that its formulas name. */
export class FormulaUnitItem implements DependencyHolder, FormulaUnit {
  readonly deps: FormulaRange[] = []
  readonly unit: FormulaUnit

  constructor(unit: FormulaUnit) {
    this.unit = unit
  }

  register(ranges: Iterable<FormulaRange>): void {
    registerDeps(this, ranges)
  }

  unregister(): void {
    unregisterDeps(this)
  }

  /**
   * Joins the units of the range, so `forEachItem` and `forEachCond` don't visit it.
   */
  registerRange(range: FormulaRange): void {
    range.registerUnit(this)
  }

  unregisterRange(range: FormulaRange): void {
    range.unregisterUnit(this)
  }

  /**
   * Asked anew each time, as no sheet is stored here.
   */
  getSheet(): Sheet {
    return this.unit.getSheet()
  }

  notifyAlterGrid(...args: Notice<'notifyAlterGrid'>): void {
    this.unit.notifyAlterGrid(...args)
  }

  notifyMove(...args: Notice<'notifyMove'>): void {
    this.unit.notifyMove(...args)
  }

  notifyRename(...args: Notice<'notifyRename'>): void {
    this.unit.notifyRename(...args)
  }

  notifyMoveFormulaRange(...args: Notice<'notifyMoveFormulaRange'>): void {
    this.unit.notifyMoveFormulaRange(...args)
  }

  notifyRemoveFormulaRange(...args: Notice<'notifyRemoveFormulaRange'>): void {
    this.unit.notifyRemoveFormulaRange(...args)
  }

  /**
   * The unit gets the caller's own object, so what it adds there reaches the caller.
   */
  saveTexts(changes: CrossChanges): void {
    this.unit.saveTexts(changes)
  }

  notifyRecalcUnknown(): void {
    this.unit.notifyRecalcUnknown()
  }

  notifyDeleteSheet(): void {
    this.unit.notifyDeleteSheet()
  }
}
