/*
 * Checks whether a cell's value occurs in the range that the rule's formula names, and lists that
 * range's values as dropdown items. Both paths first resolve the formula for the cell's offset, so
 * a relative reference can lead different cells to different ranges. The check on present values
 * keeps what it read as sets by range label, and these must be dropped whenever source cells may
 * have changed. Reading goes through the formula parser, or through stored cells alone where the
 * workbook can't compute.
 */
import { BoundedCache } from '#common/bounded-cache.ts'
import { cellValueToEditorText } from '../../cell/editor-text.ts'
import { ResultRuleItemMatrix } from '../../formula/depend/rule-item-matrix.ts'
import type { ConditionResultFormulaItem } from '../../formula/depend/rule-items.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getStoredValue } from '../../model/cells/stored-value.ts'
import type { Coord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { lowerBound, upperBound } from '../../shared/sorted-search.ts'
import { valueToString } from '../../shared/value-text.ts'
import { isError } from '../../syntax/error-values.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import type { PlacedRef } from '../../syntax/references.ts'
import { lostReference } from '../../syntax/rewrite-references.ts'
import { resolveListRangeFormula } from '../rules/rule-condition.ts'
import { FormulaValidationRule } from './formula-rule.ts'
import type { ListItem, ValidationView } from './validation-json.ts'

/** The value stands in one of the cells that the formula names. */
export class RangeListValidationRule extends FormulaValidationRule<ConditionResultFormulaItem> {
  /** The values of ranges, by their labels. Most cells of the rule have the same range. */
  readonly #sources = new BoundedCache<string, ReadonlySet<unknown>>(16)

  override hasDropdown(): boolean {
    return !this.json.hidesArrow
  }

  /**
   * The sets go first, so that nothing the base class does next can meet old values.
   */
  override forgetCells(): void {
    this.#sources.clear()
    super.forgetCells()
  }

  /**
   * Clears all sets, as they are kept by range label and a row and column don't tell which of them
   * is out of date.
   */
  override onDepUpdate(row?: number, col?: number): void {
    this.#sources.clear()
    super.onDepUpdate(row, col)
  }

  override getDisplayF1(cell: Coord): string {
    return this.formulas.write('f1', cell) ?? ''
  }

  override getDisplayView(): ValidationView {
    return { displayF1: this.formulas.texts.f1 ?? '', displayF2: '', displayList: [] }
  }

  override createListRangeItems(row: number, col: number): ListItem[] {
    if (!this.canTell()) return []
    const source = this.#locate(
      resolveListRangeFormula(this.sheet, this.formula, this.offsetOf(row, col)),
    )
    // Keyed by the text shown, in the order of the cells: "a", "", "b", "a" gives the items "a"
    // and "b". Where two values look the same, the first one's value and format stay.
    const items = new Map<string, ListItem>()
    if (!source) return []
    const { sheet, range } = source
    range.forAll((sourceRow, sourceCol) => {
      const value = sheet.getCellFormulaValue(sourceRow, sourceCol)
      const text = isError(value)
        ? value.message
        : valueToString(cellValueToEditorText(sheet, sourceRow, sourceCol, value))
      if (text === '' || items.has(text)) return
      const formatCode = sheet.getComputedCellStyle(sourceRow, sourceCol).getNumberFormat().fc
      items.set(text, isError(value) ? { text } : { text, value, formatCode })
    })
    return [...items.values()]
  }

  protected override createMatrix(): ResultRuleItemMatrix {
    return new ResultRuleItemMatrix()
  }

  /**
   * While the rule can't tell, everything passes; a formula that resolves to no range lets nothing
   * pass. The matrix item is handed to the resolving call and marked as up to date after it.
   */
  protected override accepts(value: unknown, row: number, col: number): boolean {
    if (!this.canTell()) return true
    const item = this.matrix.createItem(this.sheet, row, col, this)
    const range = resolveListRangeFormula(this.sheet, this.formula, this.offsetOf(row, col), item)
    item.needUpdate = false
    if (!range) return false
    const key = range.toLabel()
    let values = this.#sources.get(key)
    if (!values) {
      values = this.#readValues(range)
      this.#sources.set(key, values)
    }
    // A set compares without converting, so the number 5 doesn't match the text "5".
    return values.has(value)
  }

  /**
   * Reads the range anew, leaving the kept sets and the matrix items as they are.
   */
  protected override acceptsNew(value: unknown, row: number, col: number): boolean {
    const range = resolveListRangeFormula(this.sheet, this.formula, this.offsetOf(row, col))
    return range !== null && this.#readValues(range).has(value)
  }

  protected override writeFormula(): string {
    return this.formulas.write('f1') ?? lostReference
  }

  /** Nothing where the range lies outside the sheet that it names. */
  #locate(range: PlacedRef | null): { sheet: Sheet; range: SheetRange } | undefined {
    const address = range && RangeAddress.createFromRange(range, this.sheet)
    const sheet = address?.sheetInfo
      ? this.sheet.getWorkbook().getSheetById(address.sheetInfo.sheetId)
      : undefined
    // A sheet is found only through an address, so the address can't be null here.
    return sheet ? { sheet, range: address!.toOrliRange() } : undefined
  }

  /**
   * Errors are entered as their message text in both ways of reading. A range that can't be
   * located gives an empty set, which accepts nothing.
   */
  #readValues(ref: PlacedRef): Set<unknown> {
    const source = this.#locate(ref)
    if (!source) return new Set()
    const workbook = this.sheet.getWorkbook()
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
      former = row
      for (const value of row) values.add(isError(value) ? value.message : value)
    }
    return values
  }
}

/** The values of the range's stored cells. Goes through those alone, as the range may be a whole column. */
function readStoredValues(sheet: Sheet, range: SheetRange): Set<unknown> {
  const [top, left, bottom, right] = range.toArray()
  const values = new Set<unknown>()
  const worksheet = sheet.getDataModel()
  const rows = worksheet.listFilledRows()
  // The filled rows must be in ascending order for this search. With rows 2, 5, 9 and a range from
  // 3 to 9 the slice is 1 to 3, which leaves 5 and 9.
  for (const row of rows.slice(lowerBound(rows, top), upperBound(rows, bottom))) {
    worksheet.getRow(row)?.forEach((cell, col) => {
      if (col < left || col > right) return
      const value = getStoredValue(cell)
      values.add(isError(value) ? value.message : value)
    })
  }
  return values
}
