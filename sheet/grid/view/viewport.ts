import type { Sheet } from '../../model/cells/sheet.ts'
import { outlineHeaderWidth } from '../../paint/outline-levels.ts'
import { type Axis, axes } from '../../range/coord.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { headerIndex, type LayoutPx, outlineIndex, type SheetPx } from '../geometry.ts'
import {
  type DrawingBox,
  DrawingPositionConverter,
  type OffsetSource,
} from './drawing-positions.ts'
import { LineOffsets } from './line-offsets.ts'
import { ScrollState } from './scroll-state.ts'

/** px at zoom 1 before the first line: above the first row stand the headers of the columns, and the other way round. */
const headerSize = {
  row: SheetConstants.COL_HEADER_HEIGHT,
  col: SheetConstants.ROW_HEADER_WIDTH,
} as const

interface ViewportLines {
  readonly offsets: LineOffsets
  /** The band with the marks of groups, which lies before the header. */
  band: SheetPx
  isStale: boolean
}

/** Where the rows and columns of the shown sheet lie, at the current zoom. */
export class Viewport {
  readonly scroller = new ScrollState()
  readonly drawingPositions: DrawingPositionConverter
  readonly #lines: Readonly<Record<Axis, ViewportLines>> = {
    row: { offsets: new LineOffsets(), band: 0, isStale: true },
    col: { offsets: new LineOffsets(), band: 0, isStale: true },
  }
  /** After the last row and column. */
  readonly #minPadding: LayoutPx
  #sheetId: string | undefined
  #zoomLevel = 1

  constructor(element: HTMLElement, minPadding: LayoutPx) {
    this.#minPadding = minPadding
    this.drawingPositions = new DrawingPositionConverter(new DrawingOffsetSource(this))
    this.scroller.updateViewSize(element)
  }

  updateViewSize(element: HTMLElement): void {
    this.scroller.updateViewSize(element)
  }

  updateSheet(sheet: Sheet): void {
    if (sheet.sheetId !== this.#sheetId) {
      this.#sheetId = sheet.sheetId
      this.setRecalcRow()
      this.setRecalcCol()
    }
    this.updateRowOffset(sheet)
    this.updateColOffset(sheet)
  }

  updateRowOffset(sheet: Sheet): void {
    this.#update(sheet, 'row')
  }

  updateColOffset(sheet: Sheet): void {
    this.#update(sheet, 'col')
  }

  /**
   * `change` gives other heights to some of these rows and to no others. It tells everybody that sizes have
   * changed, but a sheet with a hundred thousand rows isn't to be measured whole for each frame.
   */
  changeHeights(sheet: Sheet, rows: readonly number[], change: () => void): void {
    const { row, col } = this.#lines
    const isStale = { row: row.isStale, col: col.isStale }
    change()
    row.isStale = isStale.row
    col.isStale = isStale.col
    if (row.isStale) {
      this.updateRowOffset(sheet)
      return
    }
    const { offsets } = row
    offsets.refresh(rows, index => sheet.getRowHeight(index))
    this.#setTotal('row')
  }

  setRecalcRow(): void {
    this.#lines.row.isStale = true
  }

  setRecalcCol(): void {
    this.#lines.col.isStale = true
  }

  get zoomLevel(): number {
    return this.#zoomLevel
  }

  setZoomLevel(factor: number): void {
    this.#zoomLevel = factor
    for (const axis of axes) {
      this.#lines[axis].offsets.setZoom(factor)
      this.#setTotal(axis)
    }
  }

  getZoomLevel(): number {
    return this.#zoomLevel
  }

  getRowByOffset(y: LayoutPx): number {
    return this.getLineAt('row', y)
  }

  getColByOffset(x: LayoutPx): number {
    return this.getLineAt('col', x)
  }

  getLineAt(axis: Axis, offset: LayoutPx): number {
    const { offsets, band } = this.#lines[axis]
    if (offset < band * this.#zoomLevel) return outlineIndex
    return offset < offsets.start || offsets.count === 0 ? headerIndex : offsets.find(offset)
  }

  /** Undefined beyond the sheet. */
  getRowOffset(row: number): LayoutPx | undefined {
    return this.getLineOffset('row', row)
  }

  getColOffset(col: number): LayoutPx | undefined {
    return this.getLineOffset('col', col)
  }

  getLineOffset(axis: Axis, index: number): LayoutPx | undefined {
    const { offsets, band } = this.#lines[axis]
    if (index < headerIndex) return 0
    return index === headerIndex ? band * this.#zoomLevel : offsets.at(index)
  }

  /** At zoom 1, from the first line to the last one, both included. */
  measureLines(axis: Axis, first: number, last: number): SheetPx {
    return this.#lines[axis].offsets.measure(first, last)
  }

  /** Of the band with the marks of groups, which lies before the headers of these lines. */
  getBandSize(axis: Axis): SheetPx {
    return this.#lines[axis].band
  }

  listVisibleLines(axis: Axis, first: number, last: number): number[] {
    return this.#lines[axis].offsets.listVisible(first, last)
  }

  getTopOffset(): LayoutPx {
    return this.#lines.row.offsets.start
  }

  getLeftOffset(): LayoutPx {
    return this.#lines.col.offsets.start
  }

  getBottomOffset(): LayoutPx {
    return this.#lines.row.offsets.end
  }

  getRightOffset(): LayoutPx {
    return this.#lines.col.offsets.end
  }

  /** What the lines from `start` to `end` cover, as drawings are placed: it has no end in the other direction. */
  sectionToBBox(axis: Axis, start: number, end: number): DrawingBox {
    const origin = this.#lines[axis].offsets.start
    const edge = (index: number) =>
      ((this.getLineOffset(axis, index) ?? Number.POSITIVE_INFINITY) - origin) / this.#zoomLevel
    const [from, to] = [edge(start), edge(end + 1)]
    const endless = {
      top: Number.NEGATIVE_INFINITY,
      left: Number.NEGATIVE_INFINITY,
      bottom: Number.POSITIVE_INFINITY,
      right: Number.POSITIVE_INFINITY,
    }
    return axis === 'row'
      ? { ...endless, top: from, bottom: to }
      : { ...endless, left: from, right: to }
  }

  clearSheetId(): void {
    this.#sheetId = undefined
  }

  destroy(): void {
    this.clearSheetId()
    this.scroller.destroy()
  }

  #update(sheet: Sheet, axis: Axis): void {
    const lines = this.#lines[axis]
    if (!lines.isStale) return
    const groups = sheet.getGroupPlugin()
    const isRow = axis === 'row'
    // The marks of column groups lie above the rows.
    const levels = (isRow ? groups?.getMaxColGroupLevel() : groups?.getMaxRowGroupLevel()) ?? 0
    lines.band = outlineHeaderWidth(levels)
    lines.offsets.fill(
      sheet.countLines(axis),
      headerSize[axis] + lines.band,
      isRow ? row => sheet.getRowHeight(row) : col => sheet.getColWidth(col),
    )
    lines.isStale = false
    this.#setTotal(axis)
  }

  #setTotal(axis: Axis): void {
    const total = this.#lines[axis].offsets.end + this.#minPadding
    if (axis === 'row') this.scroller.setTotalHeight(total)
    else this.scroller.setTotalWidth(total)
  }
}

/** The offsets at which drawings are stored: without zoom, headers and bands. */
class DrawingOffsetSource implements OffsetSource {
  readonly #viewport: Viewport

  constructor(viewport: Viewport) {
    this.#viewport = viewport
  }

  getColOffset(col: number): number {
    return this.#toStored('col', col)
  }

  getRowOffset(row: number): number {
    return this.#toStored('row', row)
  }

  getColByOffset(x: number): number {
    const viewport = this.#viewport
    return viewport.getColByOffset(x * viewport.zoomLevel + viewport.getLeftOffset())
  }

  getRowByOffset(y: number): number {
    const viewport = this.#viewport
    return viewport.getRowByOffset(y * viewport.zoomLevel + viewport.getTopOffset())
  }

  #toStored(axis: Axis, index: number): number {
    const viewport = this.#viewport
    const [start, end] =
      axis === 'row'
        ? [viewport.getTopOffset(), viewport.getBottomOffset()]
        : [viewport.getLeftOffset(), viewport.getRightOffset()]
    return ((viewport.getLineOffset(axis, index) ?? end) - start) / viewport.zoomLevel
  }
}
