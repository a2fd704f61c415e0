import type { Sheet } from '../../model/cells/sheet.ts'
import type { DrawingPx } from '../geometry.ts'
import type { OffsetSource } from './drawing-positions.ts'
import { LineOffsets } from './line-offsets.ts'

/** Where the rows and columns of a sheet lie that no grid has to show: px at zoom 1 from the first cell. */
export class SheetOffsets implements OffsetSource {
  readonly rows = new LineOffsets()
  readonly cols = new LineOffsets()
  readonly #sheet: Sheet

  constructor(sheet: Sheet) {
    this.#sheet = sheet
    this.cols.fill(sheet.countCols(), 0, col => sheet.getColWidth(col))
    this.placeRows()
  }

  getRowOffset(row: number): DrawingPx {
    const y: number = this.rows.at(row) ?? this.rows.end
    return y
  }

  getColOffset(col: number): DrawingPx {
    const x: number = this.cols.at(col) ?? this.cols.end
    return x
  }

  getRowByOffset(y: DrawingPx): number {
    return this.rows.find(Number(y))
  }

  getColByOffset(x: DrawingPx): number {
    return this.cols.find(Number(x))
  }

  /** To be called when rows have got other heights. */
  protected placeRows(): void {
    const sheet = this.#sheet
    this.rows.fill(sheet.countRows(), 0, row => sheet.getRowHeight(row))
  }
}
