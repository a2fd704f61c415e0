import { pushTo } from '#common/push-to.ts'
import type { CellModel } from '../../model/cells/cell-model.ts'
import type { CellFormula } from '../../model/cells/cell-properties.ts'
import { pickSpilledValue } from '../../model/cells/spilled-value.ts'
import { sharedStyleHooks } from '../../model/plugin/line-hooks.ts'
import type { Coord } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import * as errors from '../../syntax/error-values.ts'
import { CellRangeRef, type FormulaRef, NameRef } from '../../syntax/references.ts'
import { asComputing, dependenciesOf } from '../computing.ts'
import type { EvalContext } from '../evaluate/eval-context.ts'
import type { ReadingOptions, VisibleReadingOptions } from '../evaluate/reading-options.ts'
import type { EvalItem, FormulaReader } from '../evaluate/workbook-access.ts'
import { BlockReading } from './block-reading.ts'
import { ChangedResults } from './changed-results.ts'
import { DependentItem } from './dependent-item.ts'
import { callsImportRange, getUnlinkedFormula, readExternalValue } from './external-values.ts'
import { FormulaErrorValue } from './formula-error-value.ts'
import { FormulaItem } from './formula-item.ts'
import { FormulaPluginBase } from './formula-plugin-base.ts'
import { HeldCells } from './held-cells.ts'
import {
  ColVectorSource,
  type RangeVector,
  RangeVector2D,
  type ReadCell,
  RowVectorSource,
} from './range-vector.ts'
import { hearEarlierNews } from './result-news.ts'
import { VectorCache } from './vector-cache.ts'

/** Ranges of so many cells or more share their values among the formulas that search in them. Others are read by each. */
const sharedSize = 1000

declare module '../../model/plugin/sheet-plugins.ts' {
  interface SheetPlugins {
    orliFormula: FormulaPlugin
  }
}

/** Gives every value that a sheet shows, each evaluated when somebody first asks for it. */
export class FormulaPlugin extends FormulaPluginBase implements FormulaReader {
  readonly itemCache = new VectorCache()
  readonly heldCells = new HeldCells(this.sheet)
  /** The formulas that read linked workbooks. */
  readonly importRangeItem = new Set<FormulaItem>()
  /** Noted while other formulas keep stored results. */
  readonly changedResults = new ChangedResults()

  override enablePlugin(): void {
    super.enablePlugin()
    this.sheet.formula = this
    for (const name of ['afterShowRows', 'afterHideRows', 'filterHiddenChange'] as const) {
      this.addHook(name, (_, first: number, last: number) => this.afterHiddenChange(first, last))
    }
    this.addHook('afterFormatChange', (_, changes) => this.generateChangeDep(changes, 'reset'))
    for (const name of sharedStyleHooks) {
      this.addHook(name, (_, ...[type, , , { cellChanges }]) => {
        if (type !== 'Format' || cellChanges.length === 0) return
        this.generateChangeDep(cellChanges, 'reset')
      })
    }
  }

  /** Plugins that are destroyed later no longer find it. */
  override destroy(): void {
    const { sheet } = this
    super.destroy()
    sheet.formula = undefined
  }

  override initItem(row: number, col: number, text: string): FormulaItem {
    const item = super.initItem(row, col, text)
    if (callsImportRange(text)) this.importRangeItem.add(item)
    return item
  }

  override handleItemRemove(item: FormulaItem): void {
    super.handleItemRemove(item)
    this.importRangeItem.delete(item)
    asComputing(this.sheet.getWorkbook()).getFormulaParser().results.release(item)
    this.#recalculator.removeTask(item)
  }

  scheduleRecalculateItem(item: FormulaItem): void {
    this.#recalculator.addTask(item)
  }

  exec(item: FormulaItem): void {
    asComputing(this.sheet.getWorkbook()).getFormulaParser().evaluateItem(item)
  }

  /** `isDelayed` tells that the value is none yet and only a later try can give one. */
  afterEvaluation(item: FormulaItem, isDelayed = false): void {
    if (isDelayed) this.scheduleRecalculateItem(item)
    const { row, col } = item
    if (item.selfImplicit) this.addImplicitDep(item, new CellRangeRef({ row, col }, { row, col }))
    if (!Array.isArray(item.value)) {
      this.sheet.notifyCellChanges(row, col)
      return
    }
    const { height, width } = item.getValueSize()
    this.sheet.notifyRangeChanges(new SheetRange(row, col, row + height - 1, col + width - 1))
  }

  updateItem(item: CellFormula): void {
    if (!(item instanceof FormulaItem)) return
    if (item.needUpdate) {
      this.exec(item)
      if (item.needUpdate) return
      // It may have been measured when it read other cells, or when those had other values.
      if (!item.fillsSpillRange()) this.dimensioner.setNeedDimension(item)
      if (item.needDimension) this.dimensioner.addCalculatedItem(item)
    } else if (item.circularRef) {
      asComputing(this.sheet.getWorkbook()).getFormulaParser().context.footprint.joinCircle(item)
    }
    if (item.needCheckSpill) this.checkSpill(item)
  }

  /** A stored value in the way keeps the result from being shown. */
  checkSpill(item: FormulaItem): void {
    if (!item.spillRange || !item.needCheckSpill) return
    const { from, to } = item.spillRange.getRange()
    // The formula moved, and will be measured at its new place. Until then nothing blocks its old cells.
    if (from.row !== item.row || from.col !== item.col) return
    const [top, left, bottom, right] = this.sheet.getRangeBound(from, to)
    if (top > bottom || left > right) {
      item.needCheckSpill = false
      return
    }
    const isBlocked = this.#hasValueBeside(item, [top, left, bottom, right])
    item.setSpillResult(isBlocked ? new FormulaErrorValue(errors.spill) : null)
    item.notifySpillRange()
  }

  #hasValueBeside(
    item: FormulaItem,
    [top, left, bottom, right]: readonly [number, number, number, number],
  ): boolean {
    const worksheet = this.sheet.getDataModel()
    for (let row = top; row <= bottom; row++) {
      const cells = worksheet.getRow(row)
      if (!cells) continue
      for (let col = left; col <= right; col++) {
        const isOwn = row === item.row && col === item.col
        if (!isOwn && !isEmptyValue(cells.getCell(col)?.value)) return true
      }
    }
    return false
  }

  /**
   * The formula whose list fills the cell: the cell's own, or else one with room for its list. Of several, it is the
   * highest, then leftmost.
   */
  getSpillItem(row: number, col: number): FormulaItem | undefined {
    const container = dependenciesOf(this.sheet).getSpillContainer()
    if (container.isEmpty) return undefined
    let own: FormulaItem | undefined
    let best: FormulaItem | undefined
    container.forEachAt(row, col, range => {
      const item = range.getSpillItem()
      if (!item) return
      if (item.row === row && item.col === col) own = item
      if (item.needCheckSpill) this.checkSpill(item)
      if (item.spillError) return
      const isBetter =
        !best || item.row < best.row || (item.row === best.row && item.col < best.col)
      if (isBetter) best = item
    })
    return own ?? best
  }

  getSpillValue(value: unknown, rowOffset: number, colOffset: number): unknown {
    return pickSpilledValue(value, rowOffset, colOffset)
  }

  /** Evaluates the formula first where its value is out of date. */
  getItemValueSafe(item: FormulaItem): unknown {
    this.updateItem(item)
    return item.getValue()
  }

  override getCellValue(row: number, col: number): unknown {
    const cell = this.sheet.getCellModel(row, col)
    const value = cell?.value
    if (isEmptyValue(value)) return this.#readSpilled(row, col) ?? null
    const item = this.#getFormula(cell!, row, col)
    if (item) return this.#readFormula(item)
    return typeof value === 'object' ? value.getText() : value
  }

  cellValue(row: number, col: number, context: EvalContext, options: ReadingOptions): unknown {
    return this.#getReader(context)(row, col, context.item, options)
  }

  /** Rows of values. The area may reach beyond the sheet, as whole rows and columns do. */
  rangeValue(from: Coord, to: Coord, context: EvalContext, options: ReadingOptions): unknown[][] {
    return this.visibleRangeValue(from, to, context, options)
  }

  visibleCellValue(
    row: number,
    col: number,
    context: EvalContext,
    options: VisibleReadingOptions,
  ): unknown {
    const [[value] = []] = this.visibleRangeValue({ row, col }, { row, col }, context, options)
    return value ?? (options.keepNull ? null : '')
  }

  /** Rows differ in length where subtotals or empty cells are left out. */
  visibleRangeValue(
    from: Coord,
    to: Coord,
    context: EvalContext,
    options: VisibleReadingOptions,
  ): unknown[][] {
    const read = this.#getReader(context)
    const isStored = read === this.#readCell
    return new BlockReading(this.sheet, this.heldCells, read, isStored, context, options).readRows(
      this.sheet.getRangeBound(from, to),
    )
  }

  createRowVector(range: CellRangeRef, context: EvalContext, options: ReadingOptions) {
    return this.#createVector(RowVectorSource, range, context, options)
  }

  createColumnVector(range: CellRangeRef, context: EvalContext, options: ReadingOptions) {
    return this.#createVector(ColVectorSource, range, context, options)
  }

  createRangeVector(range: CellRangeRef, context: EvalContext, options: ReadingOptions) {
    return this.#createVector(RangeVector2D, range, context, options)
  }

  #createVector<Vector extends RangeVector>(
    Kind: new (...args: ConstructorParameters<typeof RangeVector>) => Vector,
    range: CellRangeRef,
    context: EvalContext,
    options: ReadingOptions,
  ): Vector {
    const [top, left, bottom, right] = this.sheet.getRangeBound(range.from, range.to)
    if (top > bottom || left > right) throw new Error('Range is not allowed')
    const clipped = new CellRangeRef({ row: top, col: left }, { row: bottom, col: right })
    const vector = new Kind(clipped, this.#getReader(context), context, options, this.heldCells)
    if (vector.getSize() < sharedSize || context.preValidateCell) return vector
    const container = dependenciesOf(this.sheet).getContainer()
    const item = this.itemCache.getVectorItem(container.getOrCreateFormulaRange(clipped))
    if (context.item instanceof FormulaItem) item.formulaItems.add(context.item)
    vector.setVectorItem(item)
    return vector
  }

  /** Formulas that belong to no cell and no rule are evaluated once, so nothing is kept for them. */
  addImplicitDep(item: EvalItem, ref: FormulaRef): void {
    if (!(item instanceof DependentItem) || ref instanceof NameRef) return
    item.registerImplicit(dependenciesOf(this.sheet).getOrCreateFormulaRange(ref))
    hearEarlierNews(item, ref, this.changedResults)
  }

  /** Subtotals leave out hidden rows, so those that read these rows are evaluated anew. */
  afterHiddenChange(firstRow: number, lastRow: number): void {
    const found = dependenciesOf(this.sheet).getRefItemsToRow(firstRow, lastRow)
    const cells = new Map<string, [number, number][]>()
    for (const item of found.deps) {
      if (!(item instanceof FormulaItem) || !item.isSubtotal) continue
      pushTo(cells, item.sheet.sheetId, [item.row, item.col])
    }
    this.resetItemByChanges(cells)
    for (const cond of found.conds) if (cond.isSubtotal) cond.notifyUpdate()
  }

  /** Evaluates the formulas that read linked workbooks, so that each linked value knows its readers. */
  calculateAllImportItem(): void {
    for (const item of this.importRangeItem) this.updateItem(item)
  }

  getExternalValue(linkId: string, range: string, context: EvalContext): unknown {
    return readExternalValue(this.sheet.getWorkbook(), linkId, range, context.item)
  }

  /** The formulas as they read when these links are cut: [row, column, text]. */
  getUnlinkChanges(linkIds: readonly string[]): [row: number, col: number, text: string][] {
    const changes: [number, number, string][] = []
    for (const item of this.importRangeItem) {
      const formula = getUnlinkedFormula(item, linkIds)
      if (formula !== item.formula) changes.push([item.row, item.col, `=${formula}`])
    }
    return changes
  }

  getFormulaText(row: number, col: number): string | undefined {
    const cell = this.sheet.getCellModel(row, col)
    const value = cell?.value
    return isFormulaText(value) && !cell!.getCellStyle().quotePrefix ? value : undefined
  }

  getNumberFormatHint(row: number, col: number): number | undefined {
    return this.matrix.get(row, col)?.nfId
  }

  /** Puts a value that is tried in place of what its cell holds. */
  #getReader({ preValidateCell: tried }: EvalContext): ReadCell {
    if (tried?.sheetId !== this.sheet.sheetId) return this.#readCell
    return (row, col, reader, options) =>
      row === tried.row && col === tried.col
        ? tried.value
        : this.#readCell(row, col, reader, options)
  }

  readonly #readCell: ReadCell = (row, col, reader, options) => {
    const { keepNull, keepNfId, keepLink } = options
    const worksheet = this.sheet.getDataModel()
    const cell = worksheet.getCell(row, col)
    if (keepNfId) reader?.setNfIdHint(worksheet.getComputedCellStyle(row, col).nfId)
    const value = cell?.value
    if (isEmptyValue(value)) {
      const spilled = this.#readSpilled(row, col, reader)
      if (!isEmptyValue(spilled)) return spilled
      const isText = cell !== undefined && cell.xfId !== 0 && cell.getCellStyle().quotePrefix
      return keepNull && !isText ? null : ''
    }
    if (typeof value !== 'string') return typeof value === 'object' ? value.getText() : value
    const item = this.#getFormula(cell!, row, col)
    if (!item) return value
    const result = this.#readFormula(item)
    if (keepNfId) reader?.setNfIdHint(item.nfId ?? 0)
    if (keepLink && reader && item.href !== undefined) reader.href ??= item.href
    return result ?? (keepNull ? null : '')
  }

  #getFormula(cell: CellModel, row: number, col: number): FormulaItem | undefined {
    const { value } = cell
    if (!isFormulaText(value) || cell.getCellStyle().quotePrefix) return undefined
    return (cell.getFormulaItem() as FormulaItem | undefined) ?? this.initItem(row, col, value)
  }

  /** What the cell of a formula shows. */
  #readFormula(item: FormulaItem): unknown {
    this.updateItem(item)
    return getFirstValue(item.spillError ? item.getSpillErrorValue() : item.getValue())
  }

  /** What a formula elsewhere puts into an empty cell. The reader then depends on that formula. */
  #readSpilled(row: number, col: number, reader?: EvalItem): unknown {
    const item = this.getSpillItem(row, col)
    if (!item) return null
    this.updateItem(item)
    if (reader) {
      const place = item.getPosition()
      this.addImplicitDep(reader, new CellRangeRef(place, place))
    }
    if (item.spillError) return null
    return getFirstValue(this.getSpillValue(item.getValue(), row - item.row, col - item.col))
  }

  get #recalculator() {
    return asComputing(this.sheet.getWorkbook()).getAsyncCalculator().getFormulaRecalculator()
  }
}
