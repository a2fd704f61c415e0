import type { Sheet } from '../../model/cells/sheet.ts'
import { getStoredResult, getStoredValue } from '../../model/cells/stored-value.ts'
import type { FilledCells } from '../../model/workbook/snapshot.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import { getFormulaRanges } from '../../syntax/formula-ranges.ts'
import { CellRangeRef, type FormulaRef } from '../../syntax/references.ts'
import { asComputing, dependenciesOf } from '../computing.ts'
import { callsImportRange } from './external-values.ts'
import { FormulaItem } from './formula-item.ts'
import { FormulaItemMatrix } from './formula-item-matrix.ts'
import { listFormulaRanges, listMissingSheets } from './resolve-refs.ts'

/** The formulas of a sheet by their cells. It makes them of the cells' texts, and tells all others when one goes. */
export class FormulaItemFactory extends FormulaItemMatrix {
  /** The formulas that read linked workbooks */
  readonly importing = new Set<FormulaItem>()
  readonly #sheet: Sheet
  #hasAll = false

  constructor(sheet: Sheet, removeHandler: (item: FormulaItem) => void) {
    super(removeHandler)
    this.#sheet = sheet
  }

  /** Makes those that aren't there, row by row: there may be too many for one go. */
  *makeAll(): Generator<void, void> {
    if (this.#hasAll) return
    const styles = this.#sheet.getStyleManager()
    const worksheet = this.#sheet.getDataModel()
    for (let row = 0; row < worksheet.getRowLength(); row++) {
      worksheet.getRow(row)?.forEachText((text, col, xfId) => {
        if (!isFormulaText(text) || styles.getCellStyle(xfId).quotePrefix) return
        // The formula of a block empties the other cells of the block, of which this may be one.
        const isThere = worksheet.getCell(row, col)?.value === text
        if (isThere && !this.get(row, col)) this.make(row, col, text)
      })
      yield
    }
    this.#hasAll = true
  }

  /** The text begins with "=". */
  make(
    row: number,
    col: number,
    text: string,
    refs: readonly FormulaRef[] = getFormulaRanges(text),
  ): FormulaItem {
    const item = this.createItem(this.#sheet, row, col, text.slice(1), true)
    this.#takeStoredResult(item)
    const missing = listMissingSheets(this.#sheet, refs)
    for (const name of missing) item.setUnknownName(name)
    // The stored result stands meanwhile: a missing sheet may just not be loaded yet.
    if (missing.length > 0) item.needUpdate = item.value === undefined
    // What it names on sheets that exist is followed already.
    item.register(listFormulaRanges(this.#sheet, refs))
    if (callsImportRange(text)) this.importing.add(item)
    return item
  }

  /** Only files the formula under its cell. `make` also connects it with all that it reads. */
  createItem(
    sheet: Sheet,
    row: number,
    col: number,
    formula: string,
    needUpdate: boolean,
  ): FormulaItem {
    const item = new FormulaItem(sheet, row, col, formula, needUpdate)
    this.add(item)
    return item
  }

  /** Makes the formula anew of what its cell holds by now, which may be none. */
  renew(row: number, col: number): void {
    const former = this.removeAt(row, col)
    const cell = this.#sheet.getCellModel(row, col)
    const value = cell?.value
    if (!isFormulaText(value) || cell!.getCellStyle().quotePrefix) return
    const item = this.make(row, col, value)
    // The old value is shown until the new formula is evaluated.
    if (item.needUpdate && !Array.isArray(former?.value)) item.value = former?.value
  }

  removeAt(row: number, col: number): FormulaItem | undefined {
    // Asked for each cell that changes, of which a sheet without formulas may have many.
    return this.getCount() === 0 ? undefined : this.remove(FormulaItem.createId(row, col))
  }

  #takeStoredResult(item: FormulaItem): void {
    const { row, col } = item
    const sheet = this.#sheet
    sheet.setFormulaItem(row, col, item)
    const cell = sheet.getCellModel(row, col)
    item.value = cell && getStoredResult(cell)
    item.hasStoredResult = item.value !== undefined
    if (cell?.getProperty('keepsResult')) {
      item.keepsResult = true
      asComputing(sheet.getWorkbook()).getFormulaParser().results.followNews()
    } else {
      // Only a result that may stand for good is kept in the cell, for an item that takes this one's place.
      cell?.setProperty('storedResult', undefined)
    }
    const block = cell?.getProperty('block')
    if (block) this.#fillBlock(item, block)
    // A block that isn't open stays as large as it is, whatever its formula gives.
    if (!block || block.isOpen) this.#calculator.getFormulaDimensioner().setNeedDimension(item)
  }

  /** Until now each cell of the block had its own part of the stored result. From now on the formula has the whole. */
  #fillBlock(item: FormulaItem, block: FilledCells): void {
    const sheet = this.#sheet
    const { row, col, value } = item
    const results = Array.from({ length: block.height }, (_, down) =>
      Array.from({ length: block.width }, (_, right) => {
        if (down === 0 && right === 0) return value
        const cell = sheet.getCellModel(row + down, col + right)
        const result = getStoredValue(cell)
        this.removeAt(row + down, col + right)
        cell?.setValue(null)
        return result
      }),
    )
    const to = { row: row + block.height - 1, col: col + block.width - 1 }
    const cells = dependenciesOf(sheet).getSpillContainer()
    if (!block.isOpen) {
      item.block = block
      item.canGiveArray = false
      item.needDimension = false
    }
    if (item.hasStoredResult) item.value = results
    item.setSpillRange(cells.getOrCreateFormulaRange(new CellRangeRef({ row, col }, to)))
  }

  /** Nothing knows of the formula any more, which has left its cell. */
  release(item: FormulaItem): void {
    const sheet = this.#sheet
    const workbook = asComputing(sheet.getWorkbook())
    item.unregisterAll()
    workbook.getUnknownRefManager().removeItem(item)
    this.#calculator.getFormulaDimensioner().removeNeedDimension(item)
    const cell = sheet.getCellModel(item.row, item.col)
    if (cell?.getFormulaItem() === item) cell.setProperty('formulaItem', undefined)
    this.importing.delete(item)
    workbook.getFormulaParser().results.release(item)
    this.#calculator.getFormulaRecalculator().removeTask(item)
  }

  get #calculator() {
    return asComputing(this.#sheet.getWorkbook()).getAsyncCalculator()
  }
}
