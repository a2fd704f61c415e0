import type { CellRules } from '../../formula/background/rule-recalculator.ts'
import { EvaluationLateError } from '../../formula/evaluate/evaluation-errors.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import type { MoveRecord } from '../../model/plugin/sheet-hooks.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { PluginName } from '../../model/plugin/sheet-plugins.ts'
import { type Axis, axes } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { coordToLabel } from '../../syntax/coord-labels.ts'
import { CellResults } from './cell-results.ts'
import { getRangesAfterInsert, getRangesAfterRemove } from './follow-lines.ts'
import type { MovingRule, RuleMove } from './plan-rule-move.ts'
import type { RelativeTexts } from './relative-texts.ts'
import { RuleCoverage } from './rule-coverage.ts'

interface SheetRule extends MovingRule {
  /** Forgets what was found out for single cells. */
  forgetCells(): void
  destroy(): void
}

/** The formulas of a rule before a change of another sheet */
export interface FormerTexts {
  readonly id: string
  readonly texts: RelativeTexts
}

export type FollowRanges = (ranges: readonly SheetRange[]) => readonly SheetRange[]

/**
 * Rules for the cells of a sheet, which follow its lines. What they say of a cell is worked out when somebody
 * looks at it, and kept until something that it depends on changes.
 */
export abstract class RulePlugin<Rule extends SheetRule, Result>
  extends SheetPlugin
  implements CellRules
{
  readonly #coverage = new RuleCoverage<Rule>(() => this.listRules())
  readonly #results = new CellResults<Result>()
  readonly #lateResult: Result
  /** Planned before rows or columns change places, and carried out once they have */
  #move: RuleMove<Rule> | undefined

  /** `lateResult` is for cells for which there was no time yet, and for those whose rules fail. */
  constructor(sheet: Sheet, pluginName: PluginName, lateResult: Result) {
    super(sheet, pluginName)
    this.#lateResult = lateResult
  }

  protected abstract listRules(): readonly Rule[]

  /** Fails with an `EvaluationLateError` where that takes longer than there is time. */
  protected abstract computeResult(row: number, col: number): Result

  /** Lines came or, with a negative delta, went. */
  protected abstract followLines(
    axis: Axis,
    index: number,
    delta: number,
    follow: FollowRanges,
  ): void

  protected abstract planMove(axis: Axis, sections: MoveSections, saved: unknown): RuleMove<Rule>

  protected abstract applyMove(move: RuleMove<Rule>): void

  /** Reads what `saveFormulas` of a rule has recorded. */
  protected abstract readFormerTexts(record: unknown): FormerTexts

  override enablePlugin(): void {
    this.addHook('afterChangeResolve', (_, cells) => {
      for (const { row, col } of cells) this.#results.delete(row, col)
    })
    this.addHook('repairCross', (_, changes) => this.#repairCross(changes[this.pluginName]))
    for (const axis of axes) this.#listen(axis)
  }

  override destroy(): void {
    for (const rule of this.listRules()) rule.destroy()
    super.destroy()
  }

  /** What the rules say of a cell for which there was no time before. */
  updateCell(row: number, col: number): void {
    this.#results.set(row, col, this.#compute(row, col))
  }

  /** Finds the rules of a cell, stored or not. */
  protected get coverage(): RuleCoverage<Rule> {
    return this.#coverage
  }

  protected getResult(row: number, col: number): Result {
    const known = this.#results.get(row, col)
    if (known !== undefined) return known
    if (this.#results.isFull) this.forgetCells()
    const result = this.#computeInTime(row, col)
    this.#results.set(row, col, result)
    return result
  }

  #computeInTime(row: number, col: number): Result {
    const workbook = this.sheet.getWorkbook()
    try {
      return workbook.runRule(() => this.#compute(row, col))
    } catch (failure) {
      if (!(failure instanceof EvaluationLateError)) throw failure
      if (workbook.canCompute()) {
        workbook.getAsyncCalculator().getRuleRecalculator().addTask(this, row, col)
      }
      return this.#lateResult
    }
  }

  /** As `computeResult`, but a rule that fails holds up neither the drawing nor the background. */
  #compute(row: number, col: number): Result {
    try {
      return this.computeResult(row, col)
    } catch (failure) {
      if (failure instanceof EvaluationLateError) throw failure
      console.error(`A rule for the cell ${coordToLabel({ row, col })} failed.`, failure)
      return this.#lateResult
    }
  }

  /** There are other rules, or they have other ranges. */
  protected onRulesChange(): void {
    this.#coverage.clear()
    this.#results.clear()
  }

  /** A rule may say something else of one cell, or of all. */
  protected onResultChange(row?: number, col?: number): void {
    if (row === undefined || col === undefined) this.#results.clear()
    else if (this.#results.delete(row, col)) this.sheet.notifyCellChanges(row, col)
  }

  protected forgetCells(): void {
    this.#results.clear()
    for (const rule of this.listRules()) rule.forgetCells()
  }

  /** Brings back the formulas that a change of another sheet has rewritten. */
  #repairCross(saved: unknown): void {
    for (const record of (saved ?? []) as readonly unknown[]) {
      const { id: ruleId, texts } = this.readFormerTexts(record)
      const rule = this.listRules().find(({ id }) => id === ruleId)
      rule?.formulas?.updateByRelativeFormula(texts)
    }
  }

  #listen(axis: Axis): void {
    this.addHook(getLineHook('afterCreate', axis), (_, index, count, reference) =>
      this.#follow(axis, index, count, ranges =>
        getRangesAfterInsert(ranges, axis, index, count, reference),
      ),
    )
    this.addHook(getLineHook('afterRemove', axis), (_, index, count) =>
      this.#follow(axis, index, -count, ranges => getRangesAfterRemove(ranges, axis, index, count)),
    )
    this.addHook(
      getLineHook('beforeMove', axis),
      (_: Sheet, sections: MoveSections, saved: MoveRecord, output: MoveRecord) => {
        this.#move = this.planMove(axis, sections, saved?.[this.pluginName])
        if (output) output[this.pluginName] = this.#move.record
      },
    )
    this.addHook(getLineHook('afterMove', axis), () => this.#endMove())
  }

  #follow(axis: Axis, index: number, delta: number, follow: FollowRanges): void {
    this.#results.clear()
    this.followLines(axis, index, delta, follow)
  }

  #endMove(): void {
    const move = this.#move
    if (!move) return
    this.#move = undefined
    for (const rule of this.listRules()) rule.formulas?.endMove()
    this.applyMove(move)
    this.forgetCells()
  }
}
