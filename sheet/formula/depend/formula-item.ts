import type { Size } from '#common/size.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SpillingFormula } from '../../model/plugin/sheet-plugins.ts'
import type { BlockSize } from '../../model/workbook/snapshot.ts'
import type { Coord } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { ErrorValue } from '../../syntax/error-values.ts'
import type { CellRangeRef } from '../../syntax/references.ts'
import type { EvaluationResult } from '../evaluate/formula-engine.ts'
import { measureList } from '../evaluate/matrix.ts'
import { DependentItem } from './dependent-item.ts'
import { fillBlock } from './fill-block.ts'
import { FormulaErrorValue } from './formula-error-value.ts'
import type { FormulaRange } from './formula-range.ts'

/** Cells of a linked workbook that a formula reads. */
export interface ExternalSource {
  addFormulaItem(item: FormulaItem): void
  deleteFormulaItem(item: FormulaItem): void
}

/** The formula of a cell, its value and what it depends on. */
export class FormulaItem extends DependentItem implements SpillingFormula {
  readonly sheet: Sheet
  row: number
  col: number
  /** Without "=". */
  formula: string
  /** One value, or rows of them. */
  value: unknown = undefined
  error: FormulaErrorValue | undefined = undefined
  /** The background will evaluate it, as there was no time or no room for it. */
  isWaiting = false
  /** The value is what the file stores. */
  hasStoredResult = false
  /** The stored result stands, as nothing that the formula reads is known to have changed since the file was stored. */
  keepsResult = false
  /** An error takes the place of the value, as there was no room to evaluate the formula. */
  isStandIn = false
  /** One turn of the background was too short for the formula. */
  hadWholeTurn = false
  /** Nobody has worked out yet how many cells the result fills. */
  needDimension = true
  /**
   * Whether the result may be an array, as far as the formula's text tells. Undefined until it is first measured; false
   * also for a `block`, whose size is fixed.
   */
  canGiveArray: boolean | undefined = undefined
  /** The cells that the result fills, when it is an array. */
  spillRange: FormulaRange<CellRangeRef> | null = null
  /** A cell of `spillRange` changed, and may stand in the way of the result. */
  needCheckSpill = false
  spillError: FormulaErrorValue | null = null
  /** The cells that an array formula was entered for: its result fills them and no others. */
  block: BlockSize | undefined = undefined
  /** The result depends on the place of the formula, as that of =ROW() does. */
  selfImplicit = false
  #externalRefs: Set<ExternalSource> | undefined = undefined

  constructor(sheet: Sheet, row: number, col: number, formula: string, needUpdate = true) {
    super(needUpdate)
    this.sheet = sheet
    this.row = row
    this.col = col
    this.formula = formula
  }

  /** The key of a cell where items are kept by their place. */
  static createId(row: number, col: number): string {
    return `${row},${col}`
  }

  /** Takes over what an evaluation gave. */
  setResult({ result, error, delayCalc }: EvaluationResult): void {
    this.value = this.block ? fillBlock(error ?? result, this.block) : result
    this.error = error && !this.block ? new FormulaErrorValue(error) : undefined
    this.needUpdate = false
    this.hasStoredResult = false
    this.isStandIn = delayCalc ?? false
    this.hadWholeTurn = false
    this.sheet.formula?.afterEvaluation(this, delayCalc)
  }

  getValue(): unknown {
    return this.error ? this.error.getValue() : this.value
  }

  /** One value fills one cell. */
  getValueSize(): Size {
    return Array.isArray(this.value) ? measureList(this.value) : { height: 1, width: 1 }
  }

  /** Whether the result is as large as the cells that are kept for it. One value measures 0 x 0, and needs none. */
  fillsSpillRange(): boolean {
    const { height, width } = measureList(this.value)
    const area = this.spillRange?.getRange()
    if (!area) return height === 0 || width === 0
    const { from, to } = area
    return to.row - from.row + 1 === height && to.col - from.col + 1 === width
  }

  getPosition(): Coord {
    return { row: this.row, col: this.col }
  }

  /** The cells that show its value, as far as the sheet has them */
  listCells(): Coord[] {
    const cells: Coord[] = [this.getPosition()]
    this.forEachSpillCell((row, col) => {
      if (row !== this.row || col !== this.col) cells.push({ row, col })
    })
    return cells
  }

  /** The cells of `spillRange`, as far as the sheet has them */
  forEachSpillCell(visit: (row: number, col: number) => void): void {
    const area = this.spillRange?.getRange()
    if (!area) return
    const [top, left, bottom, right] = this.sheet.getRangeBound(area.from, area.to)
    for (let row = top; row <= bottom; row++) {
      for (let col = left; col <= right; col++) visit(row, col)
    }
  }

  /** Whether the formula names no other cells. That of a rule may still read the tested cell, which `deps` never has. */
  isDependSelfOnly(): boolean {
    return this.deps.length === 0
  }

  getSpillRange(): FormulaRange<CellRangeRef> | null {
    return this.spillRange
  }

  setSpillRange(range: FormulaRange<CellRangeRef> | null): void {
    const old = this.spillRange
    if (old === range || (old && range?.getRange().equals(old.getRange()))) return
    if (old) {
      old.unregisterSpillItem()
      this.notifySpillRange()
    }
    // A formula that moved away keeps its old cells until it is measured again.
    range?.getSpillItem()?.setSpillRange(null)
    this.spillRange = range
    this.spillError = null
    if (range) {
      range.registerSpillItem(this)
      this.notifySpillRange()
    }
    this.sheet.formula?.heldCells.forgetSpills()
    this.sheet.notifySheetChanges(['formulaDimensions'])
    this.needCheckSpill = range !== null
  }

  /** Without an error the result has room. */
  setSpillResult(error: FormulaErrorValue | null): void {
    if (Boolean(error) !== Boolean(this.spillError)) this.notifySpillRange()
    this.setSpillError(error)
    this.needCheckSpill = false
  }

  /** Only stores it: `setSpillResult` also ends the check of the cells and has them drawn anew. */
  setSpillError(error: FormulaErrorValue | null): void {
    this.spillError = error
  }

  hasSpillError(): boolean {
    return this.spillError !== null
  }

  getSpillErrorValue(): ErrorValue {
    if (!this.spillError) throw new Error('need check spill error first')
    return this.spillError.getValue()
  }

  notifySpillRange(): void {
    const area = this.spillRange?.getRange()
    if (!area) return
    const [top, left, bottom, right] = this.sheet.getRangeBound(area.from, area.to)
    if (top <= bottom && left <= right) {
      this.sheet.notifyRangeChanges(new SheetRange(top, left, bottom, right))
    }
  }

  addExternalRef(source: ExternalSource): void {
    this.#externalRefs ??= new Set()
    this.#externalRefs.add(source)
    source.addFormulaItem(this)
  }

  clearExternalRef(): void {
    if (!this.#externalRefs) return
    for (const source of this.#externalRefs) source.deleteFormulaItem(this)
    this.#externalRefs = undefined
  }

  override unregisterAll(): void {
    super.unregisterAll()
    this.setSpillRange(null)
    this.clearExternalRef()
  }

  override reset(): void {
    super.reset()
    this.needUpdate = true
    this.error = undefined
    this.clearExternalRef()
    this.unregisterImplicit()
  }

  override setUnknownName(sheetName: string): void {
    this.sheet.getWorkbook().getUnknownRefManager().addItem(sheetName, this)
  }

  override setSelfImplicit(): void {
    this.selfImplicit = true
  }

  getStateJSON(): object {
    return {
      previewValue: Array.isArray(this.value) ? null : this.value,
      href: this.href,
      nfId: this.nfId,
      formula: this.formula,
      hasSpillError: this.hasSpillError(),
    }
  }
}
