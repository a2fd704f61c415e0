import type { Size } from '#common/size.ts'
import { yieldToEventLoop } from '#common/waiting/event-loop.ts'
import { pivotIndentWidth } from '../../cell/pivot-indent.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getFormulaDimensions } from '../../model/cells/sheet-state.ts'
import { findRowEnd } from '../../model/cells/used-cells.ts'
import { CanvasDrawer } from '../../paint/canvas-drawer.ts'
import { layoutCell } from '../../paint/layout-cell.ts'
import { getOverflowWidth } from '../../paint/overflow-width.ts'
import { SheetRenderer } from '../../paint/sheet-renderer.ts'
import { type Axis, axes, type Coord, type Corners } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { SheetOffsets } from '../view/sheet-offsets.ts'
import { cutPages } from './cut-pages.ts'
import type { PrintOptions } from './print-options.ts'

/** px of the sheet that a page has before its first cell, for the line around it */
export const lineWidth = 1

/** Rows that are measured before the browser gets its turn. */
const bandHeight = 200

/** Where the rows and columns of a sheet lie on paper. */
export class PrintLayout extends SheetOffsets {
  readonly #sheet: Sheet

  constructor(sheet: Sheet) {
    super(sheet)
    this.#sheet = sheet
  }

  /** Gives the last cell that shows something. Rows are as high as their texts only when this is done. */
  async measure(signal: AbortSignal): Promise<Coord> {
    const sheet = this.#sheet
    const end = { row: 0, col: 0 }
    const rowCount = sheet.getDataModel().getRowLength()
    const workbook = sheet.getWorkbook()
    // Without formulas, cells show the results that the file stores.
    const calculator = workbook.canCompute() ? workbook.getAsyncCalculator() : undefined
    for (let first = 0; first < rowCount && !signal.aborted; first += bandHeight) {
      const last = Math.min(first + bandHeight, rowCount) - 1
      const measureBand = () => this.#measureBand(first, last)
      if (calculator) await calculator.drawFinal(measureBand, signal)
      else measureBand()
      for (const row of this.rows.listVisible(first, last)) {
        const col = this.#findSeenEnd(row)
        if (col === -1) continue
        end.row = row
        end.col = Math.max(end.col, col)
      }
      await yieldToEventLoop()
    }
    this.placeRows()
    return end
  }

  /** From the first visible cell to the last one that shows something, or lies under a drawing. */
  findRange(end: Coord, underDrawings: Iterable<SheetRange>): SheetRange {
    const sheet = this.#sheet
    const first = (axis: Axis) => {
      const offsets = axis === 'row' ? this.rows : this.cols
      return offsets.listVisible(0, offsets.count - 1)[0] ?? 0
    }
    const range = new SheetRange(first('row'), first('col'), end.row, end.col)
    const seen = [
      ...(sheet.getMergePlugin()?.traverseMergedRange() ?? []),
      ...getFormulaDimensions(sheet).map(corners => SheetRange.fromArray(corners)),
      ...sheet.getWorkbook().getPivotTableManager().listEmptyPivotRanges(sheet.sheetId),
      ...underDrawings,
    ]
    for (const axis of axes) {
      for (const { to } of seen) range.to[axis] = Math.max(range.to[axis], to[axis])
      range.to[axis] = Math.min(range.to[axis], sheet.countLines(axis) - 1)
      range.to[axis] = Math.max(range.to[axis], range.from[axis])
    }
    return range
  }

  /** px, with the line around it */
  sizeOf({ from, to }: Readonly<Corners>): Size {
    return {
      width: this.getColOffset(to.col + 1) - this.getColOffset(from.col) + lineWidth,
      height: this.getRowOffset(to.row + 1) - this.getRowOffset(from.row) + lineWidth,
    }
  }

  /** How much smaller than on the screen the range has to be; never larger than 1. */
  calcFitRatio(range: SheetRange, { fit, width, height }: PrintOptions): number {
    const size = this.sizeOf(range)
    const across = width / size.width
    const down = height / size.height
    if (fit === true) return Math.min(1, across, down)
    if (fit === 'width') return Math.min(1, across)
    return fit === 'height' ? Math.min(1, down) : 1
  }

  cutPage({ from, to }: SheetRange, { width, height }: PrintOptions, fitRatio: number) {
    return {
      rowsCut: cutPages(this.rows, { from: from.row, to: to.row }, height / fitRatio),
      colsCut: cutPages(this.cols, { from: from.col, to: to.col }, width / fitRatio),
    }
  }

  #measureBand(first: number, last: number): void {
    const sheet = this.#sheet
    const rows = this.rows.listVisible(first, last)
    const cols = this.cols.listVisible(0, this.cols.count - 1)
    const band = [new SheetRange(first, 0, last, this.cols.count - 1)]
    sheet.getWorkbook().getPivotTableManager().calcRenderRanges(sheet.sheetId, band)
    sheet.calcRenderRanges(band)
    const drawer = new CanvasDrawer(document.createElement('canvas'))
    const renderer = new SheetRenderer(drawer, sheet, rows, cols, { mode: 'print' })
    sheet.setRenderHeights(renderer.measureGrid())
  }

  /** The last column in which something of the row is seen: its last text may run over the next cells. */
  #findSeenEnd(row: number): number {
    const sheet = this.#sheet
    const { text: col, look } = findRowEnd(sheet, row)
    if (col === -1) return look
    const { wrap, halign } = sheet.getComputedCellStyle(row, col).getAlignment()
    const text = wrap ? null : layoutCell(sheet, row, col)
    if (!text) return look
    const side = halign ?? (text.block.getDirection() === 'rtl' ? 'right' : 'left')
    const indent = pivotIndentWidth(sheet.getCellProperty(row, col, 'pivot'))
    const { left, right } = getOverflowWidth(sheet.getColWidth(col), text.block, side, indent)
    const excess = sheet.isRtl() ? left : right
    // What ends at the edge of a column isn't seen in the next.
    return excess > 0
      ? Math.max(look, this.cols.find(this.getColOffset(col + 1) + excess - 0.5))
      : look
  }
}
