import { moveAndSplitRanges } from '../../formula/depend/move-rule-ranges.ts'
import { RuleItemMatrix } from '../../formula/depend/rule-item-matrix.ts'
import type { RuleOwner } from '../../formula/depend/rule-items.ts'
import type { ConditionalStyle } from '../../model/cells/cell-properties.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossChanges } from '../../model/plugin/cross-changes.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import { pushNested } from '../../shared/nested-lists.ts'
import { isSelfRelativeFormula } from '../../syntax/absolute-references.ts'
import { buildOperatorRuleFormula } from '../../syntax/comparison-formula.ts'
import { coordToLabel } from '../../syntax/coord-labels.ts'
import { getFormulaBound } from '../../syntax/r1c1.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import { readComparison } from '../rules/compare-by-operator.ts'
import { type FormulaOwner, RelativeFormulas } from '../rules/relative-formulas.ts'
import type { RelativeTexts } from '../rules/relative-texts.ts'
import type { RuleCondition } from '../rules/rule-condition.ts'
import { isFormulaOperand } from '../rules/rule-operand.ts'
import { isBlankOperator } from '../rules/rule-templates.ts'
import { SharedCalls } from '../rules/shared-calls.ts'
import { type CfJson, textTypes } from './cf-json.ts'
import { LineOutcomes } from './line-outcomes.ts'

export const cfPluginName = 'orliConditionalFormat'

/** The cell for which the formulas of a rule with these ranges are written. */
export function getCfRefCell(ranges: readonly SheetRange[]): Coord {
  return ranges[0]!.getTopLeftCorner()
}

/** Gives a style to those cells of its ranges that meet a condition. */
export class CfRule implements FormulaOwner, RuleOwner {
  readonly sheet: Sheet
  readonly id: string
  readonly json: CfJson
  readonly style: ConditionalStyle
  /** Never empty: the formulas are written for the first cell of the first range. */
  ranges: readonly SheetRange[]
  readonly formulas: RelativeFormulas
  /** An item for each tested cell, which hears of changes in the cells that the formula reads */
  readonly matrix = new RuleItemMatrix()
  readonly lineOutcomes = new LineOutcomes()

  /** Tells that results are no longer right: for one cell, or for all. */
  readonly #onChange: (row?: number, col?: number) => void
  readonly #sharedCalls = new SharedCalls(this)
  /** What its style sets */
  readonly #parts: readonly string[]
  #conditionFormula = ''

  constructor(
    sheet: Sheet,
    json: CfJson,
    ranges: readonly SheetRange[],
    onChange: (row?: number, col?: number) => void,
  ) {
    this.sheet = sheet
    this.id = json.cfId
    this.json = json
    this.style = json.style ?? {}
    this.#parts = Object.keys(this.style)
    this.ranges = ranges
    this.#onChange = onChange
    this.formulas = new RelativeFormulas(this, json)
    this.updateConditionFormula()
  }

  /** Whether more important rules have set all that this one would. */
  isCoveredBy(style: ConditionalStyle): boolean {
    return this.#parts.every(part => part in style)
  }

  getSheet(): Sheet {
    return this.sheet
  }

  getRefCell(): Coord {
    return getCfRefCell(this.ranges)
  }

  /** Formulas that are written for such a cell lose what they name there. */
  get readsBeyondSheet(): boolean {
    const { row, col } = this.getRefCell()
    const { row: above = 0, col: before = 0 } = getFormulaBound(
      Object.values(this.formulas.texts),
      true,
    )
    return above > row || before > col
  }

  isFormula(): boolean {
    const { f1, f2 } = this.formulas.texts
    return f1 !== undefined || f2 !== undefined
  }

  /**
   * Whether somebody wrote a formula into the rule. Rules of some kinds, such as "containsText", always come with
   * one.
   */
  isFormulaInput(): boolean {
    const { type = '', f1, f2, text } = this.json
    if (type === 'cellIs') return isFormulaOperand(f1) || isFormulaOperand(f2)
    if (isBlankOperator(type)) return false
    return !textTypes.has(type) || isFormulaText(text)
  }

  /** The outcome for a cell depends on that cell alone. */
  isReferenceSelfOnly(): boolean {
    if (!this.isFormula() || !this.isFormulaInput()) return true
    const { f1 = '', f2 = '' } = this.formulas.texts
    return isSelfRelativeFormula(f1) && isSelfRelativeFormula(f2)
  }

  getConditionObject(row: number, col: number): RuleCondition {
    const { op: operator, f1, f2 } = this.json
    if (!this.isFormula()) return { isFormula: false, ...readComparison(operator, f1, f2) }
    const cell = this.getRefCell()
    return {
      isFormula: true,
      operator,
      formula1: this.#sharedCalls.resolve(this.#conditionFormula),
      delta: { row: row - cell.row, col: col - cell.col },
      item: this.matrix.createItem(this.sheet, row, col, this),
    }
  }

  updateConditionFormula(): void {
    if (!this.isFormula()) return
    const { type, op, f1, f2 } = this.json
    const a = this.formulas.write('f1') ?? f1
    const b = this.formulas.write('f2') ?? f2
    const tested = coordToLabel(this.getRefCell())
    const formula = type === 'cellIs' ? buildOperatorRuleFormula(op, tested, a, b) : String(a)
    if (formula === this.#conditionFormula) return
    this.#conditionFormula = formula
    this.lineOutcomes.setFormula(formula)
    this.formulas.registerUnitItem(formula)
  }

  updateRanges(ranges: readonly SheetRange[]): void {
    this.ranges = ranges
    this.lineOutcomes.clear()
    this.updateConditionFormula()
  }

  forgetCells(): void {
    this.matrix.clear()
    this.lineOutcomes.clear()
  }

  /** The formulas have changed. */
  resetCache(): void {
    this.forgetCells()
    this.#sharedCalls.clear()
    this.updateConditionFormula()
    this.#onChange()
  }

  destroy(): void {
    this.formulas.destroy()
    this.matrix.clear()
    this.#sharedCalls.clear()
  }

  serialize(): CfJson & FeatureJson {
    return this.#write(part => this.formulas.write(part))
  }

  /** With formulas as they read from the reference cell. */
  serializeRelative(): CfJson & FeatureJson {
    return this.#write(part => this.formulas.texts[part])
  }

  /** Whether another rule, in its relative form, does the same. */
  isRelativeEqual(other: CfJson): boolean {
    const own = this.serializeRelative()
    const keys = ['type', 'op', 'altType', 'f1', 'f2', 'text'] as const
    if (keys.some(key => own[key] !== other[key])) return false
    const style: Readonly<Record<string, unknown>> = { ...other.style }
    const entries = Object.entries(this.style)
    return (
      entries.length === Object.keys(style).length &&
      entries.every(([key, value]) => value === style[key])
    )
  }

  findRemovalAnchor(axis: Axis, index: number, count: number): Coord | undefined {
    const corners = this.ranges.map(range => range.getTopLeftCorner())
    const isRemoved = (line: number) => index <= line && line < index + count
    const staying = corners.find(corner => !isRemoved(corner[axis]))
    if (staying) return staying
    // All first cells go. A range that reaches beyond the removed lines begins behind them from then on.
    const cut = this.ranges.findIndex(range => range.getBottomRightCorner()[axis] >= index + count)
    return cut === -1 ? undefined : { ...corners[cut]!, [axis]: index + count }
  }

  findMoveAnchor(axis: Axis, sections: MoveSections): Coord {
    const { nextRanges, newRanges } = moveAndSplitRanges(axis, this, sections)
    return getCfRefCell(nextRanges.length > 0 ? nextRanges : newRanges)
  }

  onFormulaChange(): void {
    this.resetCache()
    this.sheet.notifyPluginChanges(['cf'])
  }

  saveFormulas(former: RelativeTexts, changes: CrossChanges): void {
    pushNested<unknown>(changes, this.sheet.sheetId, cfPluginName, { cfId: this.id, ...former })
  }

  /** Without a cell, a call has another value now that `SharedCalls` keeps for all cells of the rule. */
  onDepUpdate(row?: number, col?: number): void {
    if (row === undefined) this.#sharedCalls.clear()
    this.lineOutcomes.clear()
    if (this.lineOutcomes.areShared) this.#onChange()
    else this.#onChange(row, col)
  }

  #write(write: (part: 'f1' | 'f2' | 'text') => string | undefined): CfJson & FeatureJson {
    const { f1, f2, text, ...rest } = this.json
    const typed = write('text')
    return {
      ...rest,
      style: { ...this.style },
      f1: write('f1') ?? f1,
      f2: write('f2') ?? f2,
      text: typed === undefined ? text : `=${typed}`,
      ranges: rangesToLabels(this.ranges),
    }
  }
}
