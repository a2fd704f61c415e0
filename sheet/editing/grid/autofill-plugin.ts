import { GridPlugin } from '../../grid/grid-plugin.ts'
import type { Coord } from '../../range/coord.ts'
import { HighlightRange } from '../../range/highlight-range.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { findFilledCells } from './filled-cells.ts'
import { whenDone } from './when-done.ts'

/** Fills cells by dragging the corner of the selection over them. */
export class AutofillPlugin extends GridPlugin {
  static override readonly pluginName = 'orliAutofill'

  mouseDownOnCellCorner = false
  /** 0 when nothing is dragged, 1 after the press, then one more for each cell that the mouse enters */
  isDragged = 0

  override initHook(): void {
    const grid = this.hot
    grid.addHook('afterOnCellCornerMouseDown', (_, event) => {
      if (isContextClick(event) || grid.isReadonly()) return
      this.isDragged = 1
      this.mouseDownOnCellCorner = true
    })
    grid.addHook('afterOnCellMouseOver', (_, _event, cell) => {
      if (!this.isInProgress()) return
      this.isDragged += 1
      this.showBorder(cell)
    })
    grid.addHook('onTargetMouseUp', () => {
      if (!this.isInProgress()) return
      this.#reset()
      void this.apply()
    })
    grid.addHook('afterOnCellCornerDblClick', () => {
      if (!grid.isReadonly()) this.selectAdjacent()
    })
  }

  isInProgress(): boolean {
    return this.mouseDownOnCellCorner && this.isDragged > 0
  }

  /** Frames the cells to fill: from the selection to the cell, along the rows or the columns. */
  showBorder(cell: Coord): void {
    const range = this.#getSelected()
    if (!range) return
    const { from, to } = range
    const [row, col] = [Math.max(cell.row, 0), Math.max(cell.col, 0)]
    if (row < from.row) from.row = row
    else if (row > to.row) to.row = row
    else if (col < from.col) from.col = col
    else if (col > to.col) to.col = col
    this.#show(range)
  }

  /** Fills down to where the data beside the selection ends. */
  selectAdjacent(): void {
    const range = this.#getSelected()
    const count = range ? this.#countAdjacentRows(range) : 0
    if (!range || count === 0) return
    range.to.row += count
    this.#show(range)
    void this.apply()
  }

  async apply(): Promise<void> {
    const { fill } = this.hot.selections
    const range = fill.cellRange?.clone().normalize()
    const selected = this.#getSelected()
    const sheet = this.getSheet()
    if (!range) return
    fill.clear()
    this.hot.fastRender()
    const cells = selected && findFilledCells(range, selected)
    if (!sheet || !cells) return
    const { from, to, direction } = cells
    const edit = this.hot.getAction()?.autofill?.(sheet.sheetId, from, to, selected, direction)
    const isDone = await whenDone(this.hot, edit)
    this.hot.selectRanges([(isDone ? range : selected).toArray()])
    this.hot.focusInputField()
  }

  /**
   * As many rows as there are values right below the first column of the selection. Where there are none, as many as
   * the column beside it goes on, as long as the cells to fill are empty.
   */
  #countAdjacentRows({ from, to }: SheetRange): number {
    const sheet = this.getSheet()!
    const first = to.row + 1
    const isFilled = (row: number, col: number) =>
      row < sheet.countRows() && col >= 0 && col < sheet.countCols() && !sheet.isEmptyCell(row, col)
    let row = first
    if (isFilled(first, from.col)) {
      while (isFilled(row, from.col)) row += 1
      return row - first
    }
    const guide = isFilled(from.row, from.col - 1) ? from.col - 1 : to.col + 1
    const isFree = (line: number) =>
      sheet.isEmptyRange(new SheetRange(line, from.col, line, to.col))
    while (isFilled(row, guide) && isFree(row)) row += 1
    return row - first
  }

  #getSelected(): SheetRange | undefined {
    const range = this.hot.getSelectedRange()
    return range ? SheetRange.fromRange(range).normalize() : undefined
  }

  #show({ from, to }: SheetRange): void {
    this.hot.selections.fill.cellRange = new HighlightRange(from.row, from.col, to.row, to.col)
    this.hot.fastRender()
  }

  #reset(): void {
    this.isDragged = 0
    this.mouseDownOnCellCorner = false
  }
}
