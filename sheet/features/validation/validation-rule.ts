import type { Sheet } from '../../model/cells/sheet.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { type Axis, boundingCoords, type Coord } from '../../range/coord.ts'
import { subtractRange } from '../../range/range-sets.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { createId } from '../../shared/create-id.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import type { RelativeFormulas } from '../rules/relative-formulas.ts'
import { formulaOperandToInputText } from '../rules/rule-operand.ts'
import { needsFormulas } from './needs-formulas.ts'
import {
  type ListItem,
  type ValidationJson,
  type ValidationView,
  validationType,
} from './validation-json.ts'

export const validationPluginName = 'orliValidation'

/** Tells that a cell must be tested again, or all cells of the rule. */
export type ValidationListener = (row?: number, col?: number) => void

/** Says which values the cells of its ranges may hold. Empty cells are always right. */
export abstract class ValidationRule {
  readonly sheet: Sheet
  readonly id: string
  readonly json: ValidationJson
  /** May become empty; the rule then waits for others. */
  ranges: readonly SheetRange[]
  /** True also where the JSON has no message; only with an empty one does `json.showHelp` decide. */
  readonly showHelp: boolean
  readonly formulas: RelativeFormulas | undefined = undefined
  protected readonly onChange: ValidationListener

  constructor(
    sheet: Sheet,
    json: ValidationJson,
    ranges: readonly SheetRange[],
    onChange: ValidationListener,
  ) {
    this.sheet = sheet
    this.id = json.validId || createId()
    this.json = json
    this.ranges = ranges
    this.showHelp = Boolean(json.showHelp) || json.message !== ''
    this.onChange = onChange
  }

  /** Whether the cell may hold what it holds. */
  validate(row: number, col: number): boolean {
    const value = this.sheet.getCellFormulaValue(row, col)
    return isEmptyValue(value) || (!this.#refusesKind(value) && this.accepts(value, row, col))
  }

  /** Whether the cell may get the value. */
  preValidate(row: number, col: number, value: unknown): boolean {
    return isEmptyValue(value) || (!this.#refusesKind(value) && this.acceptsNew(value, row, col))
  }

  /** No text is a number, though formulas compare the two. */
  #refusesKind(value: unknown): boolean {
    return this.json.type === validationType.DECIMAL && typeof value === 'string'
  }

  isActive(): boolean {
    return this.ranges.length > 0
  }

  isReject(): boolean {
    return Boolean(this.json.reject)
  }

  /** The cells have a list to choose from. */
  hasDropdown(): boolean {
    return false
  }

  /** Moved lines keep the rule, as none of its cells depends on others. */
  isReferenceSelfOnly(): boolean {
    return true
  }

  /** Whether both say the same of their cells. */
  isEqual(other: ValidationRule): boolean {
    return (
      this.constructor === other.constructor &&
      this.json.type === other.json.type &&
      this.json.operator === other.json.operator &&
      this.isReject() === other.isReject() &&
      this.json.hidesArrow === other.json.hidesArrow &&
      this.showHelp === other.showHelp &&
      (!this.showHelp || (this.json.message ?? '') === (other.json.message ?? '')) &&
      this.conditionKey() === other.conditionKey()
    )
  }

  updateRanges(ranges: readonly SheetRange[]): void {
    this.ranges = ranges
    this.onChange()
  }

  /** Gives the parts of the range that the rule can't take. */
  addValidRange(range: SheetRange): SheetRange[] {
    this.takeBackRange(range)
    return []
  }

  /**
   * Adds cells that were the rule's before. Unlike `addValidRange` it takes all: formulas that refer outside the
   * sheet from there are repaired next.
   */
  takeBackRange(range: SheetRange): void {
    const at = this.ranges.findIndex(
      one => one.isVertMergeable(range) || one.isHoriMergeable(range),
    )
    if (at === -1) this.updateRanges([...this.ranges, range.clone().normalize()])
    else {
      const joined = this.ranges[at]!.clone()
      joined.expandByRange(range)
      this.updateRanges(this.ranges.toSpliced(at, 1, joined))
    }
  }

  removeValidRange(range: SheetRange): void {
    if (!this.ranges.some(one => one.overlaps(range))) return
    this.updateRanges(subtractRange(this.ranges, range.clone().normalize()).newRanges)
  }

  /** Lines came or, with a negative delta, went. */
  followLines(_axis: Axis, _index: number, _delta: number, ranges: readonly SheetRange[]): void {
    if (ranges !== this.ranges) this.updateRanges(ranges)
  }

  /** Forgets what was found out for single cells. */
  forgetCells(): void {}

  destroy(): void {
    this.ranges = []
  }

  cloneConfigBasic(): ValidationJson & FeatureJson {
    const { type, operator, text, f1, f2, list, hidesArrow, message } = this.json
    return {
      validId: this.id,
      type,
      operator,
      text,
      f1,
      f2,
      list,
      ...(hidesArrow && { hidesArrow }),
      showHelp: this.showHelp,
      message,
      reject: this.isReject(),
    }
  }

  /** As it is stored. */
  cloneConfig(): ValidationJson & FeatureJson {
    return this.cloneConfigBasic()
  }

  /** With formulas as they read from each cell. */
  cloneRelative(): ValidationJson & FeatureJson {
    return this.cloneConfigBasic()
  }

  getDisplayF1(_cell: Coord): string {
    return this.writeOperand(this.json.f1)
  }

  getDisplayF2(_cell: Coord): string {
    return this.writeOperand(this.json.f2)
  }

  getDisplayList(): readonly string[] {
    return []
  }

  getDisplayView(): ValidationView {
    const first = { row: 0, col: 0 }
    return {
      displayF1: this.getDisplayF1(first),
      displayF2: this.getDisplayF2(first),
      displayList: this.getDisplayList(),
    }
  }

  createListRangeItems(_row: number, _col: number): ListItem[] {
    return []
  }

  protected abstract accepts(value: unknown, row: number, col: number): boolean

  /** False where the rule has to compute and the functions for that couldn't be loaded. */
  protected canTell(): boolean {
    const { sheet, json } = this
    const workbook = sheet.getWorkbook()
    const findName = (name: string) => workbook.getNameManager().find(name, sheet.sheetId)
    return workbook.hasFunctions() || !needsFormulas(json, findName)
  }

  protected acceptsNew(value: unknown, row: number, col: number): boolean {
    return this.accepts(value, row, col)
  }

  /** The same for rules with the same condition. */
  protected abstract conditionKey(): string

  protected writeOperand(operand: unknown): string {
    const locale = this.sheet.getWorkbook().getLocale()
    return formulaOperandToInputText(locale, operand, {
      date: this.json.type === validationType.DATE,
    })
  }
}

/** The cell in the first row and the first column that any range has; it need not belong to one. */
export function getTopLeftBound(ranges: readonly SheetRange[]): Coord {
  return boundingCoords(ranges.map(range => range.getTopLeftCorner())).from
}
