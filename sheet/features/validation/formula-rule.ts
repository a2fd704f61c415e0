/*
 * Decides validity by a formula that is kept once, as it reads for a reference cell, and shifted
 * by an offset for each cell that is tested. `RelativeFormulas` holds the operands, `writeFormula`
 * joins them with the operator into one test, and `fillFormula` registers it. Whatever changes the
 * operands or the reference cell has to run `fillFormula` again, or the offsets would be counted
 * from the wrong place. The matrix keeps an item for each tested cell, with a mark for whether it
 * must be computed again.
 */
import { moveAndSplitRanges } from '../../formula/depend/move-rule-ranges.ts'
import { RuleItemMatrix } from '../../formula/depend/rule-item-matrix.ts'
import type { ConditionFormulaItem, RuleOwner } from '../../formula/depend/rule-items.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossChanges } from '../../model/plugin/cross-changes.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { pushNested } from '../../shared/nested-lists.ts'
import { isFormulaAbsolute } from '../../syntax/absolute-references.ts'
import { buildOperatorRuleFormula } from '../../syntax/comparison-formula.ts'
import { coordToLabel } from '../../syntax/coord-labels.ts'
import { getFormulaBoundCoord } from '../../syntax/r1c1.ts'
import { lostReference } from '../../syntax/rewrite-references.ts'
import { getRangesAfterRemove } from '../rules/follow-lines.ts'
import { type FormulaOwner, RelativeFormulas } from '../rules/relative-formulas.ts'
import type { FormulaPart, RelativeTexts } from '../rules/relative-texts.ts'
import { type RuleCondition, testValidationRule } from '../rules/rule-condition.ts'
import { buildTextRuleFormula } from '../rules/rule-templates.ts'
import { type ValidationJson, type ValidationView, validationType } from './validation-json.ts'
import {
  getTopLeftBound,
  type ValidationListener,
  ValidationRule,
  validationPluginName,
} from './validation-rule.ts'

/** A formula decides. It is written for the top left corner of the ranges. */
export class FormulaValidationRule<Item extends ConditionFormulaItem = ConditionFormulaItem>
  extends ValidationRule
  implements FormulaOwner, RuleOwner
{
  override readonly formulas: RelativeFormulas
  /**
   * As a field initializer this runs right after the base constructor and before the rest of this
   * one, so `createMatrix` can't rely on `formulas` either.
   */
  protected readonly matrix = this.createMatrix()
  /** As it reads for the reference cell. */
  protected formula = ''
  /** The reference cell while there are no ranges. */
  #idleCell: Coord

  constructor(
    sheet: Sheet,
    json: ValidationJson,
    ranges: readonly SheetRange[],
    onChange: ValidationListener,
  ) {
    super(sheet, json, ranges, onChange)
    // Set before `RelativeFormulas` is given this rule, so that `getRefCell` can already answer
    // for a rule without ranges.
    this.#idleCell = json.refCell ?? { row: 0, col: 0 }
    this.formulas = new RelativeFormulas(this, json)
    this.fillFormula()
  }

  getSheet(): Sheet {
    return this.sheet
  }

  getRefCell(): Coord {
    return this.isActive() ? getTopLeftBound(this.ranges) : this.#idleCell
  }

  /**
   * Here, whether all references are absolute, whatever cells they lead to. Only then does the rule say the same for cells
   * that moved away.
   */
  override isReferenceSelfOnly(): boolean {
    // A rule without a formula in `f1` counts as not absolute. A missing `f2` doesn't matter, so
    // it is tested as an empty text.
    const [f1, f2] = [this.formulas.write('f1'), this.formulas.write('f2')]
    return f1 !== undefined && isFormulaAbsolute(f1) && isFormulaAbsolute(f2 ?? '')
  }

  override updateRanges(ranges: readonly SheetRange[]): void {
    // Read before the ranges change. If the new ones are empty, the former corner remains the cell
    // that the formula is written for.
    this.#idleCell = this.getRefCell()
    super.updateRanges(ranges)
    // The corner may have moved, and the formula must read for the new one. Without ranges the
    // reference cell is unchanged, and so is the formula.
    if (this.isActive()) this.fillFormula()
  }

  /** A formula that reads cells above and to the left can't be there for the first rows and columns. */
  override addValidRange(range: SheetRange): SheetRange[] {
    const { f1, f2 } = this.formulas.texts
    const bound = getFormulaBoundCoord(f1, f2)
    const taken = range.clone().normalize()
    // The whole range lies before the first row or column where the formula can stand, so all of
    // it is refused and nothing is added.
    if (bound.row > taken.to.row || bound.col > taken.to.col) return [taken]
    const refused: SheetRange[] = []
    // Trims `taken` itself, so the second cut starts from what the first left and the refused
    // parts don't overlap. With a bound of row 2 and column 1, A1:C5 loses A1:C2, then A3:A5, and
    // B3:C5 is added.
    const cut = (axis: Axis) => {
      if (bound[axis] <= taken.from[axis]) return
      const part = taken.clone()
      part.to[axis] = bound[axis] - 1
      taken.from[axis] = bound[axis]
      refused.push(part)
    }
    cut('row')
    cut('col')
    super.addValidRange(taken)
    return refused
  }

  override followLines(
    axis: Axis,
    index: number,
    delta: number,
    ranges: readonly SheetRange[],
  ): void {
    super.followLines(axis, index, delta, ranges)
    // Items follow their cells when lines are added or removed. Those handed to the callback are
    // marked, so that their former result isn't taken for the current one.
    this.matrix.onAlterGrid(axis, index, delta, item => {
      item.needUpdate = true
    })
  }

  override forgetCells(): void {
    this.matrix.clear()
  }

  override destroy(): void {
    this.formulas.destroy()
    this.forgetCells()
    super.destroy()
  }

  /**
   * Constants come from the basic copy, and the operands that are formulas then replace theirs.
   * `refCell` goes along because the formulas are written for that cell and would mean others from
   * elsewhere.
   */
  override cloneConfig(): ValidationJson & FeatureJson {
    return {
      ...this.cloneConfigBasic(),
      refCell: this.getRefCell(),
      ...this.#writeTexts(part => this.formulas.write(part)),
    }
  }

  override cloneRelative(): ValidationJson & FeatureJson {
    return {
      ...this.cloneConfigBasic(),
      isFormula: true,
      ...this.formulas.texts,
    }
  }

  override getDisplayF1(cell: Coord): string {
    // A text rule has its formula in `text`, so that is tried before `f1`. Operands that are no
    // formulas are left to the base class.
    const formula = this.formulas.write('text', cell) ?? this.formulas.write('f1', cell)
    return formula === undefined ? super.getDisplayF1(cell) : `=${formula}`
  }

  override getDisplayF2(cell: Coord): string {
    const formula = this.formulas.write('f2', cell)
    return formula === undefined ? super.getDisplayF2(cell) : `=${formula}`
  }

  override getDisplayView(): ValidationView {
    const { f1, f2, text } = this.formulas.texts
    return {
      displayF1: `=${text ?? f1 ?? ''}`,
      displayF2: f2 === undefined ? this.writeOperand(this.json.f2) : `=${f2}`,
      displayList: [],
    }
  }

  findRemovalAnchor(axis: Axis, index: number, count: number): Coord | undefined {
    const rest = getRangesAfterRemove(this.ranges, axis, index, count)
    if (rest.length === 0) return undefined
    const corner = getTopLeftBound(rest)
    // `corner` is counted after the removal, but the anchor is wanted as it was before. If rows 4
    // and 5 go from A5:A9, the rest starts at row 4, and adding 2 gives row 6, where that cell
    // used to be.
    if (index <= corner[axis]) corner[axis] += count
    return corner
  }

  findMoveAnchor(axis: Axis, sections: MoveSections): Coord {
    const { nextRanges, newRanges } = moveAndSplitRanges(axis, this, sections)
    // Ranges that stay with this rule come first. The split-off ones count only if none stay.
    return getTopLeftBound(nextRanges.length > 0 ? nextRanges : newRanges)
  }

  onFormulaChange(): void {
    // The formula is renewed and the old items dropped before others are told, so a listener that
    // tests cells at once gets answers by the new formula.
    this.fillFormula()
    this.forgetCells()
    this.onChange()
    this.sheet.notifyPluginChanges(['validation'])
  }

  saveFormulas(former: RelativeTexts, changes: CrossChanges): void {
    const record = { validId: this.id, ...former }
    pushNested<unknown>(changes, this.sheet.sheetId, validationPluginName, record)
  }

  onDepUpdate(row?: number, col?: number): void {
    this.onChange(row, col)
  }

  /** Called by the constructor, so an override can't use fields of its own. */
  protected createMatrix(): RuleItemMatrix<Item> {
    return new RuleItemMatrix()
  }

  protected override accepts(_value: unknown, row: number, col: number): boolean {
    if (!this.canTell()) return true
    const item = this.matrix.createItem(this.sheet, row, col, this)
    const isValid = this.#test(row, col, { item })
    // Cleared after the test, so an item whose test throws stays marked for computing.
    item.needUpdate = false
    return isValid
  }

  /**
   * No item is passed here: a value that is only being tried leaves nothing in the matrix. The
   * formula sees it through `preValidateCell` in place of the cell's own value.
   */
  protected override acceptsNew(value: unknown, row: number, col: number): boolean {
    return this.#test(row, col, {
      preValidateCell: { sheetId: this.sheet.sheetId, row, col, value },
    })
  }

  protected override conditionKey(): string {
    // The relative texts read alike wherever the rule stands, so equal conditions at different
    // corners get equal keys.
    const { f1, f2, text } = this.formulas.texts
    return JSON.stringify([f1 ?? this.json.f1, f2 ?? this.json.f2, text])
  }

  /** Called by the constructor, so an override can't use fields of its own. */
  protected writeFormula(): string {
    const { type, operator, f1, f2 } = this.json
    const a = this.formulas.write('f1') ?? f1
    // A custom formula is the whole test, so neither the tested cell nor the operator takes part.
    if (type === validationType.CUSTOM) return String(a)
    const tested = coordToLabel(this.getRefCell())
    if (type === validationType.TEXT) {
      return buildTextRuleFormula(operator ?? '', tested, this.formulas.write('text'))
    }
    const b = this.formulas.write('f2') ?? f2
    return buildOperatorRuleFormula(operator, tested, a, b)
  }

  /** Writes the formula by which values are tested, as it reads for the reference cell. */
  fillFormula(): void {
    const formula = this.writeFormula()
    // If the formula can't be registered, a lost reference takes its place.
    this.formula = this.formulas.registerUnitItem(formula) ? formula : lostReference
  }

  protected offsetOf(row: number, col: number): Coord {
    const cell = this.getRefCell()
    // With C3 as reference cell, D5 gives row 2 and column 1. Cells above or to the left would
    // give negative numbers.
    return { row: row - cell.row, col: col - cell.col }
  }

  #test(
    row: number,
    col: number,
    context: Pick<RuleCondition, 'item' | 'preValidateCell'>,
  ): boolean {
    const condition = { isFormula: true, formula1: this.formula, delta: this.offsetOf(row, col) }
    return testValidationRule(this.sheet, row, col, { ...condition, ...context })
  }

  #writeTexts(write: (part: FormulaPart) => string | undefined): Partial<ValidationJson> {
    const [f1, f2, text] = [write('f1'), write('f2'), write('text')]
    // Parts that are no formula are left out instead of set to undefined, which would wipe out the
    // constants when this is spread over a copy. `text` gets its "=" back, since without it the
    // formula would read as plain text.
    return {
      ...(f1 !== undefined && { f1 }),
      ...(f2 !== undefined && { f2 }),
      ...(text !== undefined && { text: `=${text}` }),
    }
  }
}
