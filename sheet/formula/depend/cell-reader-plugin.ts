/*
 * Reads single cells, blocks and searchable vectors from one sheet, evaluating formulas on the
 * way. People come in through `getCellValue`, formulas through the methods that take a context;
 * the latter end in `#readCell` or in a wrapper that puts a tried value in its place. A formula's
 * cell is read by getting its item, bringing that up to date with `updateItem`, and taking the
 * first value of the result. Empty cells may show part of an array from elsewhere, and a formula
 * that reads such a cell is made dependent on the array's formula.
 */
import type { CellModel } from '../../model/cells/cell-model.ts'
import type { CellFormula } from '../../model/cells/cell-properties.ts'
import { pickSpilledValue } from '../../model/cells/spilled-value.ts'
import type { Coord } from '../../range/coord.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import { CellRangeRef, type FormulaRef, NameRef } from '../../syntax/references.ts'
import { dependenciesOf } from '../computing.ts'
import type { ReadingOptions, VisibleReadingOptions } from '../evaluate/reading-options.ts'
import type { EvalItem, FormulaReader, ReadingContext } from '../evaluate/workbook-access.ts'
import { BlockReading } from './block-reading.ts'
import { ChangedResults } from './changed-results.ts'
import { DependentItem } from './dependent-item.ts'
import { readExternalValue } from './external-values.ts'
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
import { findSpillItem } from './spilled-results.ts'
import { VectorCache } from './vector-cache.ts'

/** Ranges of so many cells or more share their values among the formulas that search in them. Others are read by each. */
const sharedSize = 1000

/**
 * The half of the `FormulaPlugin` that reads the sheet's cells, for people and for formulas. Formulas among them are
 * evaluated first.
 */
export abstract class CellReaderPlugin extends FormulaPluginBase implements FormulaReader {
  readonly itemCache = new VectorCache()
  readonly heldCells = new HeldCells(this.sheet)
  /** Noted while other formulas keep stored results. */
  readonly changedResults = new ChangedResults()

  /** Evaluates the formula where its value is out of date. */
  abstract updateItem(item: CellFormula): void

  /**
   * Without a reader: no dependency is registered and no format hint passed on. Nothing to show
   * gives null, and rich text is turned into plain text.
   */
  override getCellValue(row: number, col: number): unknown {
    const cell = this.sheet.getCellModel(row, col)
    const value = cell?.value
    if (isEmptyValue(value)) return this.#readSpilled(row, col) ?? null
    const item = this.#getFormula(cell!, row, col)
    if (item) return this.#readFormula(item)
    return typeof value === 'object' ? value.getText() : value
  }

  cellValue(row: number, col: number, context: ReadingContext, options: ReadingOptions): unknown {
    return this.#getReader(context)(row, col, context.item, options)
  }

  /** Rows of values. The area may reach beyond the sheet, as whole rows and columns do. */
  rangeValue(
    from: Coord,
    to: Coord,
    context: ReadingContext,
    options: ReadingOptions,
  ): unknown[][] {
    return this.visibleRangeValue(from, to, context, options)
  }

  visibleCellValue(
    row: number,
    col: number,
    context: ReadingContext,
    options: VisibleReadingOptions,
  ): unknown {
    // Read as a block of one cell, so the rules for hidden rows, filters and subtotals apply here
    // too. A row that is left out gives no rows at all, and a skipped subtotal gives an empty row;
    // both defaults lead to an undefined `value` and so to null or an empty text.
    const [[value] = []] = this.visibleRangeValue({ row, col }, { row, col }, context, options)
    return value ?? (options.keepNull ? null : '')
  }

  /** Rows differ in length where subtotals or empty cells are left out. */
  visibleRangeValue(
    from: Coord,
    to: Coord,
    context: ReadingContext,
    options: VisibleReadingOptions,
  ): unknown[][] {
    const read = this.#getReader(context)
    // `#getReader` hands out the very function in `#readCell` unless a value is tried on this
    // sheet. A new wrapper for each call would make this false and keep `BlockReading` from its
    // shortcuts for stored numbers and empty rows.
    const isStored = read === this.#readCell
    return new BlockReading(this.sheet, this.heldCells, read, isStored, context, options).readRows(
      this.sheet.getRangeBound(from, to),
    )
  }

  createRowVector(range: CellRangeRef, context: ReadingContext, options: ReadingOptions) {
    return this.#createVector(RowVectorSource, range, context, options)
  }

  createColumnVector(range: CellRangeRef, context: ReadingContext, options: ReadingOptions) {
    return this.#createVector(ColVectorSource, range, context, options)
  }

  createRangeVector(range: CellRangeRef, context: ReadingContext, options: ReadingOptions) {
    return this.#createVector(RangeVector2D, range, context, options)
  }

  #createVector<Vector extends RangeVector>(
    Kind: new (...args: ConstructorParameters<typeof RangeVector>) => Vector,
    range: CellRangeRef,
    context: ReadingContext,
    options: ReadingOptions,
  ): Vector {
    const [top, left, bottom, right] = this.sheet.getRangeBound(range.from, range.to)
    if (top > bottom || left > right) throw new Error('Range is not allowed')
    // The cache goes by this range, so references that are cut to the same bounds share one item.
    const clipped = new CellRangeRef({ row: top, col: left }, { row: bottom, col: right })
    const vector = new Kind(clipped, this.#getReader(context), context, options, this.heldCells)
    // With a value being tried nothing is shared, or other formulas could find that value in the
    // cache. Otherwise a vector of size 999 is read by its formula alone, and one of 1000 is
    // shared.
    if (vector.getSize() < sharedSize || context.preValidateCell) return vector
    const container = dependenciesOf(this.sheet).getContainer()
    const item = this.itemCache.getVectorItem(container.getOrCreateFormulaRange(clipped))
    if (context.item instanceof FormulaItem) item.formulaItems.add(context.item)
    vector.setVectorItem(item)
    return vector
  }

  /** Formulas that belong to no cell and no rule are evaluated once, so nothing is kept for them. */
  addImplicitDep(item: EvalItem, ref: FormulaRef): void {
    // Names are not registered here either.
    if (!(item instanceof DependentItem) || ref instanceof NameRef) return
    item.registerImplicit(dependenciesOf(this.sheet).getOrCreateFormulaRange(ref))
    // Results that changed before this dependency was registered could not reach the item through
    // it, so the ones noted earlier are looked up now.
    hearEarlierNews(item, ref, this.changedResults)
  }

  getExternalValue(linkId: string, range: string, context: ReadingContext): unknown {
    return readExternalValue(this.sheet.getWorkbook(), linkId, range, context.item)
  }

  getFormulaText(row: number, col: number): string | undefined {
    const cell = this.sheet.getCellModel(row, col)
    const value = cell?.value
    // With a quote prefix, text that looks like a formula is plain text. `#getFormula` goes by the
    // same rule.
    return isFormulaText(value) && !cell!.getCellStyle().quotePrefix ? value : undefined
  }

  /** The number format that the cell's formula suggests for its value */
  getNumberFormatHint(row: number, col: number): number | undefined {
    // Neither creates nor evaluates a formula: the answer is undefined where there is no item yet,
    // and otherwise what the item has now.
    return this.matrix.get(row, col)?.nfId
  }

  /** Puts a value that is tried in place of what its cell holds. */
  #getReader({ preValidateCell: tried }: ReadingContext): ReadCell {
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
    // Comes before the value is looked at, so empty cells pass on their format as well.
    if (keepNfId) reader?.setNfIdHint(worksheet.getComputedCellStyle(row, col).nfId)
    const value = cell?.value
    if (isEmptyValue(value)) {
      const spilled = this.#readSpilled(row, col, reader)
      if (!isEmptyValue(spilled)) return spilled
      // An empty cell with a quote prefix counts as empty text, even for readers that want null.
      // Cells of style 0 are passed over without looking up their style.
      const isText = cell !== undefined && cell.xfId !== 0 && cell.getCellStyle().quotePrefix
      return keepNull && !isText ? null : ''
    }
    if (typeof value !== 'string') return typeof value === 'object' ? value.getText() : value
    const item = this.#getFormula(cell!, row, col)
    if (!item) return value
    const result = this.#readFormula(item)
    // Only now, since the evaluation in `#readFormula` may set the item's format.
    if (keepNfId) reader?.setNfIdHint(item.nfId ?? 0)
    // The first link that the reader comes across stays.
    if (keepLink && reader && item.href !== undefined) reader.href ??= item.href
    return result ?? (keepNull ? null : '')
  }

  #getFormula(cell: CellModel, row: number, col: number): FormulaItem | undefined {
    const { value } = cell
    if (!isFormulaText(value) || cell.getCellStyle().quotePrefix) return undefined
    // Items are made when a formula is first needed; from then on the cell's own item is used.
    return (cell.getFormulaItem() as FormulaItem | undefined) ?? this.matrix.make(row, col, value)
  }

  /** What the cell of a formula shows. */
  #readFormula(item: FormulaItem): unknown {
    // Has to come first: both the spill error and the value are read from what the evaluation
    // leaves in the item.
    this.updateItem(item)
    return getFirstValue(item.spillError ? item.getSpillErrorValue() : item.getValue())
  }

  /** What a formula elsewhere puts into an empty cell. The reader then depends on that formula. */
  #readSpilled(row: number, col: number, reader?: EvalItem): unknown {
    const item = findSpillItem(this.sheet, row, col)
    if (!item) return null
    this.updateItem(item)
    if (reader) {
      // The dependency is on the formula's own cell, as the empty one holds nothing that could
      // change. It is registered before the spill error is checked, so that the reader also hears
      // when an array that is blocked now gets its room.
      const place = item.getPosition()
      this.addImplicitDep(reader, new CellRangeRef(place, place))
    }
    if (item.spillError) return null
    // The offset from the formula's cell picks the value: for a formula in row 2, column 1, the
    // cell in row 3, column 3 gets the one at 1, 2 of the array.
    return getFirstValue(pickSpilledValue(item.getValue(), row - item.row, col - item.col))
  }
}
