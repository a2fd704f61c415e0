/*
 * Tests cells by formulas, in two ways. The first class writes one condition for a reference cell
 * and evaluates it, shifted, for the cell in question. The second inherits the handling of ranges,
 * references and changes, but its formula names a range, and a value is valid if it stands there.
 * Values read from such ranges are cached by range and dropped when a dependency changes or cells
 * are forgotten. Existing cells go through `accepts`, which uses matrix items, and values being
 * entered through `acceptsNew`, which does not.
 */
import { BoundedCache } from '#common/bounded-cache.ts'
import { cellValueToEditorText } from '../../cell/editor-text.ts'
import { moveAndSplitRanges } from '../../formula/depend/move-rule-ranges.ts'
import { ResultRuleItemMatrix, RuleItemMatrix } from '../../formula/depend/rule-item-matrix.ts'
import type {
  ConditionFormulaItem,
  ConditionResultFormulaItem,
  RuleOwner,
} from '../../formula/depend/rule-items.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getStoredValue } from '../../model/cells/stored-value.ts'
import type { CrossChanges } from '../../model/plugin/cross-changes.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { pushNested } from '../../shared/nested-lists.ts'
import { lowerBound, upperBound } from '../../shared/sorted-search.ts'
import { valueToString } from '../../shared/value-text.ts'
import { isFormulaAbsolute } from '../../syntax/absolute-references.ts'
import { isError } from '../../syntax/error-values.ts'
import { getFormulaBoundCoord } from '../../syntax/r1c1.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import type { PlacedRef } from '../../syntax/references.ts'
import { lostReference } from '../../syntax/rewrite-references.ts'
import { getRangesAfterRemove } from '../rules/follow-lines.ts'
import {
  type FormulaOwner,
  type FormulaPart,
  RelativeFormulas,
  type RelativeTexts,
} from '../rules/relative-formulas.ts'
import { resolveListRangeFormula, testValidationRule } from '../rules/rule-condition.ts'
import { buildOperatorRuleFormula, buildTextRuleFormula } from '../rules/rule-templates.ts'
import type { ListItem, ValidationJson, ValidationView } from './validation-json.ts'
import { getTopLeftBound, type ValidationListener, ValidationRule } from './validation-rule.ts'

/**
 * The key under which `saveFormulas` files former formulas among the changes of a sheet.
 */
export const validationPluginName = 'orliValidation'

/** A formula decides. It is written for the top left corner of the ranges. */
export class FormulaValidationRule<Item extends ConditionFormulaItem = ConditionFormulaItem>
  extends ValidationRule
  implements FormulaOwner, RuleOwner
{
  override readonly formulas: RelativeFormulas
  /**
   * Runs before the fields of a derived class exist, so an override of `createMatrix` can't touch
   * them.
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
    this.#idleCell = json.refCell ?? { row: 0, col: 0 }
    this.formulas = new RelativeFormulas(this, json)
    // Comes last because `writeFormula` reads `formulas`, and an override of it is called here
    // too, before the fields of its own class are set.
    this.fillFormula()
  }

  getSheet(): Sheet {
    return this.sheet
  }

  getRefCell(): Coord {
    // The corner is worked out anew at each call, so it follows the ranges by itself. The stored
    // formula doesn't, which is why `updateRanges` writes it again.
    return this.isActive() ? getTopLeftBound(this.ranges) : this.#idleCell
  }

  /** Only with absolute references does the rule say the same for cells that moved away. */
  override isReferenceSelfOnly(): boolean {
    const { f1, f2 } = { f1: this.formulas.write('f1'), f2: this.formulas.write('f2') }
    return f1 !== undefined && isFormulaAbsolute(f1) && isFormulaAbsolute(f2 ?? '')
  }

  override updateRanges(ranges: readonly SheetRange[]): void {
    // Taken while the old ranges are still in place, so a rule that loses all its ranges keeps an
    // origin for its formulas.
    this.#idleCell = this.getRefCell()
    super.updateRanges(ranges)
    if (this.isActive()) this.fillFormula()
  }

  /** A formula that reads cells above and to the left can't be there for the first rows and columns. */
  override addValidRange(range: SheetRange): SheetRange[] {
    const { f1, f2 } = this.formulas.texts
    const bound = getFormulaBoundCoord(f1, f2)
    // A copy is trimmed, so the caller's range stays as it was.
    const taken = range.clone().normalize()
    if (bound.row > taken.to.row || bound.col > taken.to.col) return [taken]
    const refused: SheetRange[] = []
    const cut = (axis: Axis) => {
      if (bound[axis] <= taken.from[axis]) return
      const part = taken.clone()
      // Ends are inclusive, so the refused part stops one line before the bound and the taken part
      // begins on it. With a bound of row 1, A1:A4 is parted into A1 and A2:A4.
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

  override cloneConfig(): ValidationJson & FeatureJson {
    return {
      ...this.cloneConfigBasic(),
      refCell: this.getRefCell(),
      ...this.#writeTexts(part => this.formulas.write(part)),
    }
  }

  /**
   * Needs no `refCell`, unlike `cloneConfig`: these texts name cells by their distance and not by
   * their place.
   */
  override cloneRelative(): ValidationJson & FeatureJson {
    return {
      ...this.cloneConfigBasic(),
      isFormula: true,
      ...this.formulas.texts,
    }
  }

  override getDisplayF1(cell: Coord): string {
    const formula = this.formulas.write('text', cell) ?? this.formulas.write('f1', cell)
    return formula === undefined ? super.getDisplayF1(cell) : `=${formula}`
  }

  override getDisplayF2(cell: Coord): string {
    const formula = this.formulas.write('f2', cell)
    return formula === undefined ? super.getDisplayF2(cell) : `=${formula}`
  }

  override getDisplayView(): ValidationView {
    const { f1, f2, text } = this.formulas.texts
    // No cell is given here, so the relative texts are shown. A constant second operand is written
    // by `writeOperand`, without a leading "=".
    return {
      displayF1: `=${text ?? f1 ?? ''}`,
      displayF2: f2 === undefined ? this.writeOperand(this.json.f2) : `=${f2}`,
      displayList: [],
    }
  }

  findRemovalAnchor(axis: Axis, index: number, count: number): Coord | undefined {
    const rest = getRangesAfterRemove(this.ranges, axis, index, count)
    // Nothing of the rule would be left, so there is no cell to write its formulas for.
    if (rest.length === 0) return undefined
    const corner = getTopLeftBound(rest)
    // Brings the corner back to its place before the removal. When rows 2 and 3 go, A5:A9 becomes
    // A3:A7, and corner row 2 plus 2 is row 4 again. A corner before `index` hasn't moved.
    if (index <= corner[axis]) corner[axis] += count
    return corner
  }

  findMoveAnchor(axis: Axis, sections: MoveSections): Coord {
    const { nextRanges, newRanges } = moveAndSplitRanges(axis, this, sections)
    return getTopLeftBound(nextRanges.length > 0 ? nextRanges : newRanges)
  }

  onFormulaChange(): void {
    this.fillFormula()
    this.forgetCells()
    this.onChange()
    this.sheet.notifyPluginChanges(['validation'])
  }

  saveFormulas(former: RelativeTexts, changes: CrossChanges): void {
    // Carries the rule's id, since the records of several rules of a sheet may lie in the same
    // list.
    const record = { validId: this.id, ...former }
    pushNested<unknown>(changes, this.sheet.sheetId, validationPluginName, record)
  }

  onDepUpdate(row?: number, col?: number): void {
    this.onChange(row, col)
  }

  protected createMatrix(): RuleItemMatrix<Item> {
    return new RuleItemMatrix()
  }

  protected override accepts(value: unknown, row: number, col: number): boolean {
    // Asked before `canTell`, so text in a decimal rule is refused even while formulas can't be
    // evaluated.
    if (this.#refusesKind(value)) return false
    if (!this.canTell()) return true
    // The item ties the cell to this rule as its owner. It is passed to the test, and its mark is
    // cleared once the result is there.
    const item = this.matrix.createItem(this.sheet, row, col, this)
    const isValid = this.#test(row, col, { item })
    item.needUpdate = false
    return isValid
  }

  protected override acceptsNew(value: unknown, row: number, col: number): boolean {
    if (this.#refusesKind(value)) return false
    return this.#test(row, col, {
      preValidateCell: { sheetId: this.sheet.sheetId, row, col, value },
    })
  }

  protected override conditionKey(): string {
    const { f1, f2, text } = this.formulas.texts
    return JSON.stringify([f1 ?? this.json.f1, f2 ?? this.json.f2, text])
  }

  protected writeFormula(): string {
    const { type, operator, f1, f2 } = this.json
    // A formula wins over the constant in the rule. The constant is used where `f1` holds none, as
    // in a comparison with 10.
    const a = this.formulas.write('f1') ?? f1
    if (type === 'custom') return String(a)
    const { row, col } = this.getRefCell()
    const tested = RangeAddress.createFromCoords(row, col).toLabel()
    if (type === 'text') {
      // The operand of a text rule is in `text`, not in `f1`. An unknown or missing operator gives
      // an empty formula.
      return buildTextRuleFormula(operator ?? '', tested, this.formulas.write('text'))
    }
    const b = this.formulas.write('f2') ?? f2
    return buildOperatorRuleFormula(operator, tested, a, b)
  }

  protected fillFormula(): void {
    const formula = this.writeFormula()
    // The stored formula is always either one that was registered or a lost reference, so tests
    // don't run on one that was turned down.
    this.formula = this.formulas.registerUnitItem(formula) ? formula : lostReference
  }

  protected offsetOf(row: number, col: number): Coord {
    const cell = this.getRefCell()
    // The formula is kept as it reads for the reference cell, and this distance moves its relative
    // references. From B2 to B5 it is row 3 and column 0.
    return { row: row - cell.row, col: col - cell.col }
  }

  #refusesKind(value: unknown): boolean {
    return this.json.type === 'decimal' && typeof value === 'string'
  }

  #test(
    row: number,
    col: number,
    context: {
      item?: ConditionFormulaItem
      preValidateCell?: { sheetId: string; row: number; col: number; value: unknown }
    },
  ): boolean {
    const condition = { isFormula: true, formula1: this.formula, delta: this.offsetOf(row, col) }
    return testValidationRule(this.sheet, row, col, { ...condition, ...context })
  }

  #writeTexts(write: (part: FormulaPart) => string | undefined): Partial<ValidationJson> {
    // Each part is undefined where it isn't a formula, and must then be absent from the result, so
    // that the spread in `cloneConfig` keeps the constant.
    const [f1, f2, text] = [write('f1'), write('f2'), write('text')]
    return {
      ...(f1 !== undefined && { f1 }),
      ...(f2 !== undefined && { f2 }),
      ...(text !== undefined && { text: `=${text}` }),
    }
  }
}

/** The value stands in one of the cells that the formula names. */
export class RangeListValidationRule extends FormulaValidationRule<ConditionResultFormulaItem> {
  /** What stands in a range, which most cells of the rule share. */
  readonly #sources = new BoundedCache<string, ReadonlySet<unknown>>(16)

  override hasDropdown(): boolean {
    return !this.json.hidesArrow
  }

  override forgetCells(): void {
    // The cached values belong to the formula and cells known so far. Kept any longer, they would
    // go on accepting what the range no longer holds.
    this.#sources.clear()
    super.forgetCells()
  }

  override onDepUpdate(row?: number, col?: number): void {
    // Cleared before the owner's listener hears of the change, since a test made from there would
    // otherwise read the old values.
    this.#sources.clear()
    super.onDepUpdate(row, col)
  }

  override getDisplayF1(cell: Coord): string {
    // Shown without "=", unlike a condition, and empty where `f1` is no formula.
    return this.formulas.write('f1', cell) ?? ''
  }

  override getDisplayView(): ValidationView {
    return { displayF1: this.formulas.texts.f1 ?? '', displayF2: '', displayList: [] }
  }

  /**
   * Reads the source afresh at each call and gives its distinct texts in the order in which they
   * are first met.
   */
  override createListRangeItems(row: number, col: number): ListItem[] {
    if (!this.canTell()) return []
    const source = this.#locate(
      resolveListRangeFormula(this.sheet, this.formula, this.offsetOf(row, col)),
    )
    const items = new Map<string, ListItem>()
    if (!source) return []
    const { sheet, range } = source
    range.forAll((sourceRow, sourceCol) => {
      const value = sheet.getCellFormulaValue(sourceRow, sourceCol)
      const text = isError(value)
        ? value.message
        : valueToString(cellValueToEditorText(sheet, sourceRow, sourceCol, value))
      // Items are told apart by the text that is shown, so 0.5 and 50% are two. The first cell
      // with a text supplies its value and format, and empty texts are skipped.
      if (text === '' || items.has(text)) return
      const formatCode = sheet.getComputedCellStyle(sourceRow, sourceCol).getNumberFormat().fc
      // An error is offered by its text alone, with no value or format behind it.
      items.set(text, isError(value) ? { text } : { text, value, formatCode })
    })
    return [...items.values()]
  }

  /**
   * The item has to hold a resolved range here, not just the outcome of a condition.
   */
  protected override createMatrix(): ResultRuleItemMatrix {
    return new ResultRuleItemMatrix()
  }

  protected override accepts(value: unknown, row: number, col: number): boolean {
    if (!this.canTell()) return true
    const item = this.matrix.createItem(this.sheet, row, col, this)
    // Resolved for each cell, because a relative reference leads to another range from each.
    // Absolute ones lead to the same, and then the cache below spares the reading.
    const range = resolveListRangeFormula(this.sheet, this.formula, this.offsetOf(row, col), item)
    item.needUpdate = false
    // A formula that leads to no range accepts nothing.
    if (!range) return false
    const key = range.toLabel()
    let values = this.#sources.get(key)
    if (!values) {
      values = this.#readValues(range)
      this.#sources.set(key, values)
    }
    // Membership is exact, with no folding of case and no turning of text into numbers.
    return values.has(value)
  }

  protected override acceptsNew(value: unknown, row: number, col: number): boolean {
    const range = resolveListRangeFormula(this.sheet, this.formula, this.offsetOf(row, col))
    // Reads the range directly and leaves the cache alone, so the answer rests on the values of
    // this moment.
    return range !== null && this.#readValues(range).has(value)
  }

  protected override writeFormula(): string {
    // The range is all there is to the formula: no tested cell or operator is added. Without a
    // formula in `f1` it is a lost reference.
    return this.formulas.write('f1') ?? lostReference
  }

  /** Nothing where the range lies outside the sheet that it names. */
  #locate(range: PlacedRef | null): { sheet: Sheet; range: SheetRange } | undefined {
    // The address is resolved from this rule's sheet, but the range may lie in another, so its
    // sheet is returned with it and later reads must use that one.
    const address = range && RangeAddress.createFromRange(range, this.sheet)
    const sheet = address?.sheetInfo
      ? this.sheet.getWorkbook().getSheetById(address.sheetInfo.sheetId)
      : undefined
    return sheet ? { sheet, range: address!.toOrliRange() } : undefined
  }

  #readValues(ref: PlacedRef): Set<unknown> {
    const source = this.#locate(ref)
    // An empty set refuses every value, as a range that can't be found should not let values
    // through.
    if (!source) return new Set()
    const workbook = this.sheet.getWorkbook()
    // Without the formula engine the values already stored in the cells have to do.
    if (!workbook.canCompute()) return readStoredValues(source.sheet, source.range)
    const rows = workbook
      .getFormulaParser()
      .getRangeValues(source.range, { sheetId: source.sheet.sheetId }, { keepNull: true })
    const values = new Set<unknown>()
    if (!Array.isArray(rows)) return values
    let former: unknown
    for (const row of rows) {
      // The empty rows of a whole column are one and the same list.
      if (row === former) continue
      // Compared by identity and just with the row before, which is enough to pass over a run of
      // the same list.
      former = row
      // Errors are objects, and two of a kind would not match in a set, so their messages are
      // stored.
      for (const value of row) values.add(isError(value) ? value.message : value)
    }
    return values
  }
}

/** Of stored cells alone, however far the range reaches. */
function readStoredValues(sheet: Sheet, range: SheetRange): Set<unknown> {
  const [top, left, bottom, right] = range.toArray()
  const values = new Set<unknown>()
  const worksheet = sheet.getDataModel()
  const rows = worksheet.listFilledRows()
  // Relies on the filled rows being in ascending order. With rows 0, 3, 7 and 9 and a range from 3
  // to 7, the slice runs from place 1 up to 3 and holds 3 and 7. The cost grows with the filled
  // rows, not with the height of the range.
  for (const row of rows.slice(lowerBound(rows, top), upperBound(rows, bottom))) {
    worksheet.getRow(row)?.forEach((cell, col) => {
      // Both column bounds belong to the range.
      if (col < left || col > right) return
      const value = getStoredValue(cell)
      values.add(isError(value) ? value.message : value)
    })
  }
  return values
}
