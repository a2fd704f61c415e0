import type { Sheet } from '../../model/cells/sheet.ts'
import type { DrawingPx } from '../geometry.ts'
import type { OffsetSource } from './drawing-positions.ts'
import { LineOffsets } from './line-offsets.ts'

/**
 * Where the rows and columns of a sheet lie, for whoever draws it without a grid, such as printing: px at zoom 1 from
 * the first cell. Without headers and zoom, drawing offsets and layout offsets are the same.
 */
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
    return (this.rows.at(row) ?? this.rows.end) as number
  }

  getColOffset(col: number): DrawingPx {
    return (this.cols.at(col) ?? this.cols.end) as number
  }

  getRowByOffset(y: DrawingPx): number {
    return this.rows.find(y as number)
  }

  getColByOffset(x: DrawingPx): number {
    return this.cols.find(x as number)
  }

  /** To be called when rows have got other heights. */
  protected placeRows(): void {
    const sheet = this.#sheet
    this.rows.fill(sheet.countRows(), 0, row => sheet.getRowHeight(row))
  }
}
