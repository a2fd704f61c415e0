/*
 * Couples a selected range with the active cell in it, so that copying and inserting or removing
 * lines treat both alike.
 */
import type { Axis } from './coord.ts'
import type { RangeType } from './range-place.ts'
import { SheetRange } from './sheet-range.ts'

/** What is selected, and in it the active cell, which may be merged from several. */
export class HighlightRange extends SheetRange {
  highlight: SheetRange

  constructor(
    fromRow: number,
    fromCol: number,
    toRow: number,
    toCol: number,
    type?: RangeType,
    highlight = new SheetRange(fromRow, fromCol, fromRow, fromCol),
  ) {
    super(fromRow, fromCol, toRow, toCol, type)
    this.highlight = highlight
  }

  override clone(): HighlightRange {
    const { from, to, type, highlight } = this
    // Without the last argument the copy's active cell would fall back to the one at `from`.
    return new HighlightRange(from.row, from.col, to.row, to.col, type, highlight.clone())
  }

  override createRowCol(axis: Axis, index: number, count: number): void {
    super.createRowCol(axis, index, count)
    this.highlight.createRowCol(axis, index, count)
  }

  override removeRowCol(axis: Axis, index: number, count: number): boolean {
    // When this answers false, the highlight stays as it was.
    if (!super.removeRowCol(axis, index, count)) return false
    if (!this.highlight.removeRowCol(axis, index, count)) {
      // The active cell went with the removed lines, so the corner `from`, read after the range's
      // own update, takes its place.
      const { row, col } = this.from
      this.highlight = new SheetRange(row, col, row, col)
    }
    return true
  }
}
