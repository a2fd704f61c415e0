import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { SheetConstants } from '../../shared/constants.ts'
import type { CellStyle } from '../style/cell-style.ts'
import type { StyleManager } from '../style/style-manager.ts'
import type { SheetSnapshot } from '../workbook/snapshot.ts'
import type { CellModel, CellValue } from './cell-model.ts'
import {
  type ColAttributes,
  hasAttributes,
  type RowAttributes,
  type SheetAttributes,
} from './line-attributes.ts'
import { readWorksheet } from './read-worksheet.ts'
import { RowCells } from './row-cells.ts'
import { insertLines, removeLines, swapLines } from './sparse-lines.ts'

/** What a worksheet asks of its workbook. */
export interface WorksheetOwner {
  getStyleManager(): StyleManager
}

/**
 * The cells of a sheet and what its rows and columns have. Rows, cells and attributes exist only where
 * there is something to keep.
 */
export class Worksheet<Owner extends WorksheetOwner = WorksheetOwner> {
  readonly cellCollections: (RowCells | undefined)[] = []
  readonly rowInfos: (RowAttributes | undefined)[] = []
  readonly colInfos: (ColAttributes | undefined)[] = []
  readonly globalInfo: SheetAttributes = {}
  rowCount = 0
  colCount = 0
  rtl = false
  readonly workbook: Owner
  /** What `listFilledRows` gives; undefined when a row has got its first cell since, or rows have moved. */
  #filledRows: readonly number[] | undefined

  /** Takes the cells out of the snapshot, which may be larger than all else. */
  constructor(workbook: Owner, snapshot: SheetSnapshot) {
    this.workbook = workbook
    readWorksheet(this, snapshot)
  }

  getWorkbook(): Owner {
    return this.workbook
  }

  getRowCount(): number {
    return this.rowCount
  }

  getColCount(): number {
    return this.colCount
  }

  getWorksheetRtl(): boolean {
    return this.rtl
  }

  setWorksheetRtl(rtl: boolean): void {
    this.rtl = rtl
  }

  getRow(row: number): RowCells | undefined {
    return this.cellCollections[row]
  }

  createRowModel(row: number): RowCells {
    const cells = new RowCells()
    this.cellCollections[row] = cells
    this.#filledRows = undefined
    return cells
  }

  updateRow(row: number, { data, info }: { data?: RowCells; info?: RowAttributes }): void {
    this.cellCollections[row] = data
    this.#filledRows = undefined
    this.rowInfos[row] = info
  }

  /** The rows that have cells, in ascending order: spares callers the walk over up to a million empty ones. */
  listFilledRows(): readonly number[] {
    if (!this.#filledRows) {
      const rows: number[] = []
      this.cellCollections.forEach((cells, row) => {
        if (cells) rows.push(row)
      })
      this.#filledRows = rows
    }
    return this.#filledRows
  }

  /** From this row on none has cells. */
  getRowLength(): number {
    return this.cellCollections.length
  }

  getCell(row: number, col: number): CellModel | undefined {
    return this.cellCollections[row]?.cells[col]
  }

  /** A new cell looks as its place did, unless it is given a style. */
  getOrCreateCell(row: number, col: number, xf?: number): CellModel {
    const found = this.getCell(row, col)
    if (found) return found
    const cell = this.workbook
      .getStyleManager()
      .createRefCell(null, xf ?? this.getEmptyXf(row, col))
    const cells = this.getRow(row) ?? this.createRowModel(row)
    cells.addCell(col, cell)
    return cell
  }

  /** Row by row, each from left to right. */
  forEachCellModel(visit: (cell: CellModel, row: number, col: number) => void): void {
    this.cellCollections.forEach((cells, row) => {
      cells?.forEach((cell, col) => {
        visit(cell, row, col)
      })
    })
  }

  /**
   * Visits the cells that hold a plain text, formulas among them. Unlike `forEachCellModel` it makes no
   * cells of what nobody has looked at yet.
   */
  forEachText(visit: (text: string, row: number, col: number, xfId: number) => void): void {
    this.cellCollections.forEach((cells, row) => {
      cells?.forEachText((text, col, xfId) => visit(text, row, col, xfId))
    })
  }

  getValue(row: number, col: number): CellValue | undefined {
    return this.getCell(row, col)?.value
  }

  setValue(row: number, col: number, value: CellValue): void {
    this.getOrCreateCell(row, col).value = value
  }

  /** The style of a place without a cell. */
  getEmptyXf(row: number, col: number): number {
    return this.rowInfos[row]?.s ?? this.colInfos[col]?.s ?? this.getGlobalXf()
  }

  getEmptyStyle(row: number, col: number): CellStyle {
    return this.workbook.getStyleManager().getCellStyle(this.getEmptyXf(row, col))
  }

  getComputedCellStyle(row: number, col: number): CellStyle {
    return this.getCell(row, col)?.getCellStyle() ?? this.getEmptyStyle(row, col)
  }

  getGlobalXf(): number {
    return this.globalInfo.s ?? 0
  }

  getRowInfo(row: number): RowAttributes | undefined {
    return this.rowInfos[row]
  }

  getColInfo(col: number): ColAttributes | undefined {
    return this.colInfos[col]
  }

  getLineInfo(axis: Axis, index: number): RowAttributes | ColAttributes | undefined {
    return axis === 'row' ? this.rowInfos[index] : this.colInfos[index]
  }

  getGlobalInfo(): SheetAttributes {
    return this.globalInfo
  }

  updateRowAttr<Key extends keyof RowAttributes>(
    row: number,
    key: Key,
    value: RowAttributes[Key],
  ): void {
    const info = this.rowInfos[row] ?? {}
    this.rowInfos[row] = info
    setAttribute(info, key, value)
  }

  /**
   * A new record keeps the sheet's style, or a later change of that would show through. One of a row doesn't, for it
   * would cover the styles of the columns.
   */
  updateColAttr<Key extends keyof ColAttributes>(
    col: number,
    key: Key,
    value: ColAttributes[Key],
  ): void {
    const sheetStyle = this.getGlobalXf()
    const info = this.colInfos[col] ?? (sheetStyle > 0 ? { s: sheetStyle } : {})
    this.colInfos[col] = info
    setAttribute(info, key, value)
  }

  updateDimAttr<Key extends keyof RowAttributes & keyof ColAttributes>(
    axis: Axis,
    index: number,
    key: Key,
    value: RowAttributes[Key] & ColAttributes[Key],
  ): void {
    if (axis === 'row') this.updateRowAttr(index, key, value)
    else this.updateColAttr(index, key, value)
  }

  updateGlobalStyle(xf: number): void {
    this.globalInfo.s = xf
  }

  getDefaultRowHeight(): number {
    return this.globalInfo.h || SheetConstants.ROW_HEIGHT
  }

  getDefaultColWidth(): number {
    return this.globalInfo.w || SheetConstants.COL_WIDTH
  }

  /** What there is to save, null when all is as usual. */
  getNormalizedGlobalInfo(): SheetAttributes | null {
    const info: SheetAttributes = {}
    const height = this.getDefaultRowHeight()
    const width = this.getDefaultColWidth()
    if (this.getGlobalXf() > 0) info.s = this.getGlobalXf()
    if (height !== SheetConstants.ROW_HEIGHT) info.h = height
    if (width !== SheetConstants.COL_WIDTH) info.w = width
    if (this.globalInfo.hidesGrid) info.hidesGrid = true
    if (this.globalInfo.keepsLines) info.keepsLines = true
    return hasAttributes(info) ? info : null
  }

  /** The new rows look like the reference row, if one is given, by its index before the insertion. */
  createRow(index: number, count: number, reference?: number): void {
    this.#createLines('row', index, count, reference)
  }

  createCol(index: number, count: number, reference?: number): void {
    this.#createLines('col', index, count, reference)
  }

  removeRow(index: number, count: number): void {
    this.#removeLines('row', index, count)
  }

  removeCol(index: number, count: number): void {
    this.#removeLines('col', index, count)
  }

  /** Moves `count` rows from `start` on behind the `shift` rows that follow them. */
  moveRow(start: number, count: number, shift: number): void {
    this.#changeLists('row', list => swapLines(list, start, count, shift))
  }

  moveCol(start: number, count: number, shift: number): void {
    this.#changeLists('col', list => swapLines(list, start, count, shift))
  }

  /** One list for each row that isn't skipped. */
  collectRangeNote(range: SheetRange, skip: (row: number) => boolean = () => false): string[][] {
    const cols = range.listCols()
    return range
      .listRows()
      .filter(row => !skip(row))
      .map(row => cols.map(col => this.getCell(row, col)?.note ?? ''))
  }

  getMaxRowGroupLevel(): number {
    return getMaxGroupLevel(this.rowInfos)
  }

  getMaxColGroupLevel(): number {
    return getMaxGroupLevel(this.colInfos)
  }

  #createLines(axis: Axis, index: number, count: number, reference = -1): void {
    if (count <= 0) return
    this.#changeLists(axis, list => insertLines(list, index, count))
    this[`${axis}Count`] += count
    if (reference < 0) return
    const source = reference >= index ? reference + count : reference
    for (let line = index; line < index + count; line++) this.#copyAttributes(axis, source, line)
    this.#forEachCellOf(axis, source, (cell, row, col) => {
      for (let line = index; line < index + count; line++) {
        if (axis === 'row') this.#copyStyle(cell, line, col)
        else this.#copyStyle(cell, row, line)
      }
    })
  }

  #removeLines(axis: Axis, index: number, count: number): void {
    if (count <= 0) return
    this.#changeLists(axis, list => removeLines(list, index, count))
    this[`${axis}Count`] -= count
  }

  #copyAttributes(axis: Axis, source: number, line: number): void {
    // Rows have a height and columns a width.
    const info: RowAttributes & ColAttributes = this.getLineInfo(axis, source) ?? {}
    // 0 is a look as well: that of a line that was cleared in a coloured sheet.
    if (info.s !== undefined) this.updateDimAttr(axis, line, 's', info.s)
    if (info.h) this.updateRowAttr(line, 'h', info.h)
    if (info.w) this.updateColAttr(line, 'w', info.w)
    if (info.outlineLevel) this.updateDimAttr(axis, line, 'outlineLevel', info.outlineLevel)
  }

  /** Cells are made only where the new line doesn't look so by itself. */
  #copyStyle(reference: CellModel, row: number, col: number): void {
    if (reference.xfId !== this.getEmptyXf(row, col)) {
      this.getOrCreateCell(row, col, reference.xfId)
    }
  }

  #forEachCellOf(
    axis: Axis,
    line: number,
    visit: (cell: CellModel, row: number, col: number) => void,
  ): void {
    if (axis === 'row') {
      this.getRow(line)?.forEach((cell, col) => {
        visit(cell, line, col)
      })
      return
    }
    this.cellCollections.forEach((cells, row) => {
      const cell = cells?.getCell(line)
      if (cell) visit(cell, row, line)
    })
  }

  /** Changes each list that is kept by row, or by column. */
  #changeLists(axis: Axis, change: (list: unknown[]) => void): void {
    if (axis === 'row') {
      this.#filledRows = undefined
      change(this.cellCollections)
      change(this.rowInfos)
      return
    }
    this.cellCollections.forEach(row => {
      if (row) change(row.cells)
    })
    change(this.colInfos)
  }
}

function setAttribute<Info extends object, Key extends keyof Info>(
  info: Info,
  key: Key,
  value: Info[Key],
): void {
  if (value === undefined) delete info[key]
  else info[key] = value
}

function getMaxGroupLevel(infos: readonly (RowAttributes | undefined)[]): number {
  return infos.reduce((level, info) => Math.max(level, info?.outlineLevel ?? 0), 0)
}
