import { FilterDropdownButton, ValidationDropdownButton } from '../cell/dropdown-buttons.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { UIBridge } from '../model/workbook/ui-bridge.ts'
import type { Axis } from '../range/coord.ts'
import { SheetConstants } from '../shared/constants.ts'
import { CELL_DEFAULTS, HEADER_COLORS_DARK, HEADER_COLORS_LIGHT } from '../shared/grid-look.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import { drawFilterDropdown, drawPivotFold, drawValidationDropdown } from './cell-buttons.ts'
import {
  coverGridLines,
  drawCellBorders,
  drawCellContents,
  drawCellFills,
  drawDiagonals,
  drawGridLines,
  drawMergedFills,
  drawOuterBorders,
  white,
} from './cell-layers.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import { createRenderInfos } from './create-render-infos.ts'
import { drawLeaningRows, drawLeaningTops } from './draw-leaning-cells.ts'
import { drawEmptyPivotTable } from './empty-pivot-tables.ts'
import { drawHeaderButton, drawHeaderButtons, isFilterHeader } from './filter-buttons.ts'
import { paintBesideBars } from './freeze-bars.ts'
import { findLeaningRows, type LeaningRow } from './leaning-cells.ts'
import { findCellsLeaningIn } from './leaning-in.ts'
import { measureTexts } from './measure-texts.ts'
import type { MergedCellInfo } from './merged-areas.ts'
import { OutlineBands } from './outline-bands.ts'
import type { GroupLevel } from './outline-levels.ts'
import { gridLineWidth } from './place-text.ts'
import { RenderScene } from './render-scene.ts'
import type {
  MeasuredHeight,
  PaneBounds,
  RenderOptions,
  SelectedArea,
  SheetBound,
} from './render-types.ts'
import { RenderedLines } from './rendered-lines.ts'
import { SheetHeaders } from './sheet-headers.ts'
import { TextOverflow } from './text-overflow.ts'

const { ROW_HEADER_WIDTH, COL_HEADER_HEIGHT } = SheetConstants

const emptyBackground = '#ECEEF0'
/** px before the first cells where there are no headers, for their outer lines */
const bareStart = gridLineWidth

/**
 * Paints the rows and columns of a sheet that are in view. Made anew for each full render; until the next
 * one it answers where things are and repaints single buttons.
 *
 * Call in this order: `measureGrid`, perhaps `trimRow`, `generateRenderInfo`, `drawAll`.
 */
export class SheetRenderer {
  readonly #drawer: CanvasDrawer
  readonly #uiBridge: UIBridge | undefined
  readonly #includeHeader: boolean
  readonly #bands: OutlineBands
  readonly #scene: RenderScene
  readonly #headers: SheetHeaders
  #leaningRows: readonly LeaningRow[] = []
  #isReady = false

  /** Rows and columns in ascending order without hidden ones, those that are frozen first. */
  constructor(
    drawer: CanvasDrawer,
    sheet: Sheet,
    rowIndices: readonly number[],
    colIndices: readonly number[],
    options: RenderOptions = {},
    uiBridge?: UIBridge,
  ) {
    const {
      includeHeader = false,
      mode = 'normal',
      gridColor = CELL_DEFAULTS.BORDER_COLOR,
    } = options
    this.#drawer = drawer
    this.#uiBridge = uiBridge
    this.#includeHeader = includeHeader
    this.#bands = new OutlineBands(sheet, options)
    const { measureLines } = options
    const rows = new RenderedLines(sheet, 'row', {
      indices: rowIndices,
      fixedIndex: options.fixedRowIndex ?? false,
      start: options.startY ?? (includeHeader ? COL_HEADER_HEIGHT + this.#bands.height : bareStart),
      shift: options.bottomRightOffsetY ?? 0,
      headerStart: this.#bands.width,
      headerSize: ROW_HEADER_WIDTH,
      measureLines: measureLines && ((first, last) => measureLines('row', first, last)),
    })
    const cols = new RenderedLines(sheet, 'col', {
      indices: colIndices,
      fixedIndex: options.fixedColIndex ?? false,
      start: options.startX ?? (includeHeader ? ROW_HEADER_WIDTH + this.#bands.width : bareStart),
      shift: options.bottomRightOffsetX ?? 0,
      headerStart: this.#bands.height,
      headerSize: COL_HEADER_HEIGHT,
      measureLines: measureLines && ((first, last) => measureLines('col', first, last)),
    })
    this.#scene = new RenderScene(sheet, mode, gridColor, rows, cols)
    const { width: x, height: y } = this.#bands
    const colors = options.isFilterView ? HEADER_COLORS_DARK : HEADER_COLORS_LIGHT
    this.#headers = new SheetHeaders(drawer, this.#scene, { x, y }, colors)
  }

  /**
   * Lays the texts out, and gives the heights that they need, which the sheet has to take over before anything
   * is placed. Ends where the rows are `enough` px high together.
   */
  measureGrid(enough?: number): MeasuredHeight[] {
    return measureTexts(this.#scene, enough)
  }

  /** Keeps only the first rows, where others fell below the view because rows got higher. */
  trimRow(keptCount: number): void {
    const { rows, cols, texts } = this.#scene
    rows.keepFirst(keptCount)
    texts.length = Math.min(texts.length, keptCount * cols.count)
  }

  generateRenderInfo(): void {
    const { rows, cols } = this.#scene
    rows.placeHeaders()
    cols.placeHeaders()
    createRenderInfos(this.#scene)
    findCellsLeaningIn(this.#scene)
    this.#leaningRows = findLeaningRows(this.#scene)
    new TextOverflow(this.#scene).spread()
    this.#isReady = true
  }

  drawAll(selections: readonly SelectedArea[]): void {
    const drawer = this.#drawer
    const scene = this.#scene
    if (this.isEmpty()) {
      // All lines are hidden. What was drawn before may be another sheet.
      drawer.drawCanvasBackground(emptyBackground)
      return
    }
    drawer.drawCanvasBackground(white)
    if (!this.isPrint()) {
      this.#fillAroundCells()
      this.drawGroup()
    }
    drawCellFills(drawer, scene)
    this.drawGridLine()
    drawMergedFills(drawer, scene)
    coverGridLines(drawer, scene)
    drawLeaningRows(drawer, scene, this.#leaningRows)
    drawCellBorders(drawer, scene)
    drawDiagonals(drawer, scene)
    drawCellContents(drawer, scene)
    drawHeaderButtons(drawer, scene)
    if (this.#includeHeader) {
      drawOuterBorders(drawer, scene)
      for (const row of this.#leaningRows) {
        if (row.clip.y === scene.rows.start) drawLeaningTops(drawer, row, row.clip.y + 1)
      }
      this.#headers.draw(selections)
    }
    this.drawEmptyPivotTable()
    if (this.#includeHeader) this.drawTopLayer()
  }

  /** Only the headers, for a selection that has changed. */
  drawHeader(selections: readonly SelectedArea[]): void {
    if (!this.isEmpty()) this.#headers.redraw(selections)
  }

  /** See `SheetHeaders.drawTopLayer` */
  drawTopLayer(clip?: SheetBound): void {
    this.#headers.drawTopLayer(clip)
  }

  drawGridLine(): void {
    drawGridLines(this.#drawer, this.#scene)
  }

  drawGroup(): void {
    this.#bands.draw(this.#drawer, this.#scene)
  }

  drawEmptyPivotTable(): void {
    drawEmptyPivotTable(this.#drawer, this.#scene, this.getAreaBound(), this.#uiBridge)
  }

  /** The cell, or the next one that is drawn. */
  getRenderInfo(row: number, col: number): CellRenderInfo | null {
    const { rows, cols } = this.#scene
    return this.#scene.infoAt(rows.placeFrom(row), cols.placeFrom(col)) ?? null
  }

  getClipBound(row: number, col: number): SheetBound | null {
    const info = this.getRenderInfo(row, col)
    return info && (info.clipBound ?? info.cellBound)
  }

  /** -1 is the corner where the headers meet. */
  getHeaderBound(axis: Axis, index: number): SheetBound | null {
    const { rows, cols } = this.#scene
    if (index === -1) {
      const row = rows.headers[0]?.cellBound
      const col = cols.headers[0]?.cellBound
      return row && col ? { x: row.x, y: col.y, width: row.width, height: col.height } : null
    }
    const lines = this.#scene.linesOf(axis)
    return lines.headers[lines.placeOf(index)]?.clipBound ?? null
  }

  /** -1 is the band before the first line. */
  getGroupInfo(axis: Axis, index: number): readonly GroupLevel[] | null {
    if (index === -1) return this.#bands.groupsAt(axis, -1)
    const place = this.#scene.linesOf(axis).placeOf(index)
    return place === -1 ? null : this.#bands.groupsAt(axis, place)
  }

  getMergedInfo(rowPlace: number, colPlace: number): MergedCellInfo | null {
    return this.#scene.merged.at(rowPlace, colPlace)
  }

  getAreaBound(): PaneBounds {
    const { start: x } = this.#scene.cols
    const { start: y } = this.#scene.rows
    const width = this.getFixedWidth()
    const height = this.getFixedHeight()
    const restWidth = this.getRightOffset() - x - width
    const restHeight = this.getBottomOffset() - y - height
    return {
      topLeft: { x, y, width, height },
      topRight: { x: x + width, y, width: restWidth, height },
      bottomLeft: { x, y: y + height, width, height: restHeight },
      bottomRight: { x: x + width, y: y + height, width: restWidth, height: restHeight },
    }
  }

  getFixedWidth(): number {
    return this.#scene.cols.fixedSize
  }

  getFixedHeight(): number {
    return this.#scene.rows.fixedSize
  }

  getRightOffset(): number {
    return this.#scene.cols.end
  }

  getBottomOffset(): number {
    return this.#scene.rows.end
  }

  isEmpty(): boolean {
    return !this.#isReady || this.#scene.infos.length === 0
  }

  isHistory(): boolean {
    return this.#scene.mode === 'history'
  }

  isPrint(): boolean {
    return this.#scene.mode === 'print'
  }

  /** The arrow points to hidden rows after the row, or before it. */
  redrawRowSpreader(row: number, after: boolean, hover: boolean): void {
    this.#headers.redrawSpreader(this.#scene.rows, row, after, hover)
  }

  redrawColSpreader(col: number, after: boolean, hover: boolean): void {
    this.#headers.redrawSpreader(this.#scene.cols, col, after, hover)
  }

  redrawFilterDropdown(row: number, col: number, hover: boolean): void {
    if (isFilterHeader(this.#scene, row, col)) {
      const { rows, cols } = this.#scene
      paintBesideBars(this.#drawer, this.#scene, () =>
        drawHeaderButton(this.#drawer, this.#scene, rows.placeOf(row), cols.placeOf(col), hover),
      )
      return
    }
    const info = this.#shownInfo(row, col)
    const button = info?.foreInfo?.dropdown
    if (!info || !(button instanceof FilterDropdownButton)) return
    button.setHover(hover)
    const { cellBound, backInfo, clipBound } = info
    paintBesideBars(this.#drawer, this.#scene, () =>
      drawFilterDropdown(this.#drawer, cellBound, button, backInfo.fill, clipBound),
    )
  }

  redrawValidationDropdown(row: number, col: number, hover: boolean): void {
    const info = this.#shownInfo(row, col)
    const button = info?.foreInfo?.dropdown
    if (!info || !(button instanceof ValidationDropdownButton)) return
    button.setHover(hover)
    const { cellBound, textBound, backInfo, clipBound } = info
    paintBesideBars(this.#drawer, this.#scene, () =>
      drawValidationDropdown(this.#drawer, cellBound, textBound, button, backInfo.fill, clipBound),
    )
  }

  reDrawPivotFold(row: number, col: number, hover: boolean): void {
    const info = this.#shownInfo(row, col)
    const fore = info?.foreInfo
    if (!info || !fore?.fold) return
    fore.fold.hover = hover
    const { textBound, backInfo, clipBound } = info
    paintBesideBars(this.#drawer, this.#scene, () =>
      drawPivotFold(this.#drawer, fore, textBound, backInfo.fill, clipBound),
    )
  }

  /** The cell if it is drawn, or the start of its merged cell. */
  #shownInfo(row: number, col: number): CellRenderInfo | undefined {
    const { rows, cols } = this.#scene
    return this.#scene.contentAt(rows.placeOf(row), cols.placeOf(col))
  }

  /** The bands of the groups, and what the sheet leaves free to the right and at the bottom. */
  #fillAroundCells(): void {
    const { width, height } = this.#drawer
    const right = this.getRightOffset()
    const bottom = this.getBottomOffset()
    const fill = (x: number, y: number, wide: number, high: number): void => {
      const bound = { x, y, width: wide, height: high }
      if (wide > 0 && high > 0) this.#drawer.fillBound(bound, emptyBackground)
    }
    fill(0, 0, this.#bands.width, height)
    fill(0, 0, width, this.#bands.height)
    fill(right, 0, width - right, height)
    fill(0, bottom, width, height - bottom)
  }
}
