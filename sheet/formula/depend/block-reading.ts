import type { CellModel } from '../../model/cells/cell-model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { VisibleReadingOptions } from '../evaluate/reading-options.ts'
import type { ReadingContext } from '../evaluate/workbook-access.ts'
import type { FormulaItem } from './formula-item.ts'
import type { HeldCells } from './held-cells.ts'
import type { ReadCell } from './range-vector.ts'

/** For more rows than this it pays to find out first where the last value is. */
const manyRows = 100

type Cells = readonly (CellModel | undefined)[]

/**
 * The values of a block of cells as one formula reads them, row by row. The formula also hears of their number
 * formats, if it wants to (`keepNfId`): the first of them that isn't the default is a hint for its own.
 */
export class BlockReading {
  readonly #sheet: Sheet
  readonly #heldCells: HeldCells
  readonly #read: ReadCell
  readonly #context: ReadingContext
  readonly #options: VisibleReadingOptions
  /** Everything is read as the sheet stores it. False where a value is tried out that its cell doesn't hold yet. */
  readonly #isStored: boolean
  readonly #hasSpills: boolean
  #cols: readonly number[] = []
  /** Cells that aren't there are left out. */
  #skipsMissing = false
  /** The style whose number format the formula heard of last, -1 before the first; undefined where it wants none */
  #hintedStyle: number | undefined
  /** The same of rows without cells, where undefined is a row without a style; null before the first */
  #hintedRowStyle: number | undefined | null = null

  constructor(
    sheet: Sheet,
    heldCells: HeldCells,
    read: ReadCell,
    isStored: boolean,
    context: ReadingContext,
    options: VisibleReadingOptions,
  ) {
    this.#sheet = sheet
    this.#heldCells = heldCells
    this.#read = read
    this.#isStored = isStored
    this.#hasSpills = heldCells.hasSpills
    this.#context = context
    this.#options = options
    this.#hintedStyle = options.keepNfId ? -1 : undefined
  }

  /** Rows differ in length where subtotals or empty cells are left out. */
  readRows([top, left, bottom, right]: readonly [number, number, number, number]): unknown[][] {
    this.#cols = this.#listCols(left, right)
    const { skipEmpty, keepNfId } = this.#options
    if (skipEmpty && this.#isStored) {
      const held = this.#heldCells.listRows(top, bottom)
      this.#skipsMissing = !this.#hasSpills
      const rows = this.#readEach(held.length, at => held[at]!)
      if (keepNfId) this.#hintColumnFormats()
      return rows
    }
    const lastRow = this.#isStored ? this.#findLastRow(top, bottom) : bottom
    const rows = this.#readEach(lastRow - top + 1, at => top + at)
    if (lastRow === bottom) return rows
    if (keepNfId) this.#hintColumnFormats()
    return appendEmptyRows(rows, bottom - top + 1, this.#createEmptyRow())
  }

  #readEach(count: number, getRow: (at: number) => number): unknown[][] {
    const worksheet = this.#sheet.getDataModel()
    const emptyRow = this.#isStored && !this.#hasSpills ? this.#createEmptyRow() : undefined
    const rows: unknown[][] = []
    for (let at = 0; at < count; at++) {
      const row = getRow(at)
      if (this.#isLeftOut(row)) continue
      const cells = worksheet.getRow(row)?.cells
      if (emptyRow && !cells) {
        this.#hintRowFormat(row)
        rows.push(emptyRow)
      } else rows.push(this.#readRow(row, cells))
    }
    return rows
  }

  #readRow(row: number, cells: Cells | undefined): unknown[] {
    const cols = this.#cols
    const skipsMissing = this.#skipsMissing
    const { item, budget } = this.#context
    budget.pass(cols.length)
    // Of this length at once: a list that grows takes room for many more values.
    const line: unknown[] = new Array(
      skipsMissing ? Math.min(cols.length, cells!.length) : cols.length,
    )
    let length = 0
    for (const col of cols) {
      if (skipsMissing && col >= cells!.length) break
      const cell = cells?.[col]
      // Numbers, most of what there is to read, need no more than this.
      if (this.#isStored && typeof cell?.value === 'number') {
        if (this.#hintedStyle !== undefined && this.#hintedStyle !== cell.xfId) {
          this.#hintedStyle = cell.xfId
          item?.setNfIdHint(cell.getCellStyle().nfId)
        }
        line[length++] = cell.value
        continue
      }
      if (skipsMissing && !cell) continue
      const value = this.#read(row, col, item, this.#options)
      // Only its evaluation tells whether a formula is a subtotal.
      if (!this.#options.skipSubtotal || !this.#isSubtotal(row, col)) line[length++] = value
    }
    if (length < line.length) line.length = length
    return line
  }

  #createEmptyRow(): unknown[] {
    return new Array(this.#cols.length).fill(this.#options.keepNull ? null : '')
  }

  #listCols(left: number, right: number): number[] {
    const cols: number[] = []
    for (let col = left; col <= right; col++) {
      if (!this.#options.skipHiddenCol || !this.#sheet.isHiddenCol(col)) cols.push(col)
    }
    return cols
  }

  /** The last row that must be read. Those behind it are empty, and none of them is left out. */
  #findLastRow(top: number, bottom: number): number {
    const { skipHiddenRow, skipFiltered } = this.#options
    if (bottom - top <= manyRows || skipHiddenRow || skipFiltered) return bottom
    return Math.max(this.#heldCells.findRow(bottom, -1), top)
  }

  #isLeftOut(row: number): boolean {
    const { skipHiddenRow, skipFiltered } = this.#options
    if (skipHiddenRow && this.#sheet.getHiddenPlugin()?.isHiddenRow(row)) return true
    return Boolean(skipFiltered) && this.#sheet.isFilteredRow(row)
  }

  #isSubtotal(row: number, col: number): boolean {
    const item = this.#sheet.getCellModel(row, col)?.getFormulaItem() as FormulaItem | undefined
    return item?.isSubtotal ?? false
  }

  #hintRowFormat(row: number): void {
    if (!this.#options.keepNfId) return
    const worksheet = this.#sheet.getDataModel()
    const style = worksheet.getRowInfo(row)?.s
    if (style === this.#hintedRowStyle) return
    this.#hintedRowStyle = style
    for (const col of this.#cols) {
      this.#context.item?.setNfIdHint(worksheet.getEmptyStyle(row, col).nfId)
    }
  }

  /** The formats of the columns stand for those of the cells that were left out. */
  #hintColumnFormats(): void {
    const { item } = this.#context
    if (!item || item.nfId) return
    const worksheet = this.#sheet.getDataModel()
    for (const col of this.#cols) {
      const style = worksheet.getColInfo(col)?.s ?? worksheet.getGlobalXf()
      if (style > 0) item.setNfIdHint(this.#sheet.getStyleManager().getCellStyle(style).nfId)
    }
  }
}

/** Up to `count` rows. The empty ones are one and the same list, as whole columns may have a million of them. */
function appendEmptyRows(
  rows: readonly unknown[][],
  count: number,
  emptyRow: unknown[],
): unknown[][] {
  const all: unknown[][] = new Array(count)
  for (let at = 0; at < rows.length; at++) all[at] = rows[at]!
  return all.fill(emptyRow, rows.length)
}
