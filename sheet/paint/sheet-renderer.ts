import { FilterDropdownButton, ValidationDropdownButton } from '../cell/dropdown-buttons.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { Axis } from '../model/range/coord.ts'
import type { UIBridge } from '../model/workbook/ui-bridge.ts'
import { SheetConstants } from '../shared/constants.ts'
import {
  CELL_DEFAULTS,
  FREEZE_BAR_COLOR,
  HEADER_COLORS_DARK,
  HEADER_COLORS_LIGHT,
  type HeaderColors,
} from '../shared/grid-look.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import { drawFilterDropdown, drawPivotFold, drawValidationDropdown } from './cell-buttons.ts'
import { CellPaddingSet } from './cell-padding-set.ts'
import type { CellRenderInfo } from './cell-render-info.ts'
import { createRenderInfos } from './create-render-infos.ts'
import { drawLineHeader, markSelectedLines } from './draw-headers.ts'
import { drawGroupInfoArray } from './draw-outline.ts'
import { drawEmptyPivotTable } from './empty-pivot-tables.ts'
import { drawArrowSpreader } from './header-spreader.ts'
import { measureTexts } from './measure-texts.ts'
import { MergedAreas, type MergedCellInfo } from './merged-areas.ts'
import {
  colGroupRenderInfo,
  type GroupLevel,
  outlineHeaderWidth,
  rowGroupRenderInfo,
} from './outline-levels.ts'
import type { RenderScene } from './render-scene.ts'
import type {
  MeasuredHeight,
  PaneBounds,
  RenderDrawers,
  RenderOptions,
  SelectedArea,
  SheetBound,
} from './render-types.ts'
import { RenderedLines } from './rendered-lines.ts'
import { TextOverflow } from './text-overflow.ts'

const { ROW_HEADER_WIDTH, COL_HEADER_HEIGHT } = SheetConstants

const emptyBackground = '#ECEEF0'
const white = '#FFFFFF'
const freezeBarWidth = 3

/**
 * Paints the rows and columns of a sheet that are in view. Made anew for each full render; until the next
 * one it answers where things are and repaints single buttons.
 *
 * Call in this order: `measureGrid`, perhaps `trimRow`, `generateRenderInfo`, `drawAll`.
 */
export class SheetRenderer {
  readonly #drawer: CanvasDrawer
  readonly #topDrawer: CanvasDrawer | undefined
  readonly #uiBridge: UIBridge | undefined
  readonly #includeHeader: boolean
  readonly #headerColors: HeaderColors
  /** px of the bands that show groups, beside the row headers and above the column headers */
  readonly #outlineWidth: number
  readonly #outlineHeight: number
  readonly #scene: RenderScene
  readonly #selected: Record<Axis, boolean[]> = { row: [], col: [] }
  /** By place, and at last for the band before the first line. */
  #groups: Record<Axis, GroupLevel[][]> = { row: [], col: [] }
  #isReady = false

  /** Rows and columns in ascending order without hidden ones, those that are frozen first. */
  constructor(
    { drawer, topDrawer }: RenderDrawers,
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
    this.#topDrawer = topDrawer
    this.#uiBridge = uiBridge
    this.#includeHeader = includeHeader
    this.#headerColors = options.isFilterView ? HEADER_COLORS_DARK : HEADER_COLORS_LIGHT
    const groups = mode === 'print' ? undefined : sheet.getGroupPlugin()
    this.#outlineWidth = outlineHeaderWidth(groups?.getMaxRowGroupLevel() ?? 0)
    this.#outlineHeight = outlineHeaderWidth(groups?.getMaxColGroupLevel() ?? 0)
    const rows = new RenderedLines(sheet, 'row', {
      indices: rowIndices,
      fixedIndex: options.fixedRowIndex ?? false,
      start: options.startY ?? (includeHeader ? COL_HEADER_HEIGHT + this.#outlineHeight : 1),
      shift: options.bottomRightOffsetY ?? 0,
      headerStart: this.#outlineWidth,
      headerSize: ROW_HEADER_WIDTH,
    })
    const cols = new RenderedLines(sheet, 'col', {
      indices: colIndices,
      fixedIndex: options.fixedColIndex ?? false,
      start: options.startX ?? (includeHeader ? ROW_HEADER_WIDTH + this.#outlineWidth : 1),
      shift: options.bottomRightOffsetX ?? 0,
      headerStart: this.#outlineHeight,
      headerSize: COL_HEADER_HEIGHT,
    })
    const filterRange =
      mode === 'normal' ? sheet.getFilterPlugin()?.getActiveFilterJSON()?.range : undefined
    this.#scene = {
      sheet,
      mode,
      gridColor,
      rows,
      cols,
      merged: new MergedAreas(sheet, rows, cols),
      filterPadding: filterRange
        ? CellPaddingSet.ofFilter(filterRange, sheet.getMergePlugin())
        : null,
      texts: [],
      infos: [],
    }
  }

  /** Lays the texts out. The sheet wants to know the heights before anything is placed. */
  measureGrid(): MeasuredHeight[] {
    return measureTexts(this.#scene)
  }

  /** Leaves out what fell below the view because rows got higher. */
  trimRow(count: number): void {
    const { rows, cols, texts } = this.#scene
    rows.keepFirst(count)
    texts.length = Math.min(texts.length, count * cols.count)
  }

  generateRenderInfo(): void {
    const { rows, cols } = this.#scene
    rows.placeHeaders()
    cols.placeHeaders()
    createRenderInfos(this.#scene)
    new TextOverflow(this.#scene).spread()
    this.#isReady = true
  }

  drawAll(selections: readonly SelectedArea[]): void {
    if (this.isEmpty()) return
    this.#drawer.drawCanvasBackground(this.isPrint() ? white : emptyBackground)
    if (!this.isPrint()) this.drawGroup()
    this.#drawBackgrounds()
    this.drawGridLine()
    this.#drawMergedBackgrounds()
    this.#drawBorders()
    // All texts come last, as they may run over any number of neighbours.
    this.#drawForegrounds()
    this.#drawFilterDropdowns()
    if (this.#includeHeader) {
      this.#drawOuterLines()
      this.drawHeader(selections)
      this.drawTopLayer()
    }
    this.drawEmptyPivotTable()
  }

  /** Also alone, when the selection changed. */
  drawHeader(selections: readonly SelectedArea[]): void {
    const corner = {
      x: this.#outlineWidth,
      y: this.#outlineHeight,
      width: ROW_HEADER_WIDTH,
      height: COL_HEADER_HEIGHT,
    }
    this.#drawer.fillBound(corner, this.#headerColors.normal.fill)
    for (const lines of [this.#scene.rows, this.#scene.cols]) {
      this.#selected[lines.axis] = markSelectedLines(lines, selections)
      for (let place = 0; place < lines.count; place++) this.#drawLineHeader(lines, place)
    }
  }

  /** What stands still while the cells are scrolled. */
  drawTopLayer(): void {
    const drawer = this.#topDrawer
    if (!drawer) return
    const { gridColor, rows, cols } = this.#scene
    const right = this.getRightOffset()
    const bottom = this.getBottomOffset()
    drawer.clear()
    if (gridColor) {
      const headerBottom = this.#outlineHeight + COL_HEADER_HEIGHT
      const headerRight = this.#outlineWidth + ROW_HEADER_WIDTH
      drawer.drawAxisLine(this.#outlineWidth, headerBottom, right, headerBottom, gridColor)
      drawer.drawAxisLine(headerRight, this.#outlineHeight, headerRight, bottom, gridColor)
    }
    const rowEdge = findFreezeEdge(rows)
    if (rowEdge !== undefined) {
      drawer.drawHorizontalLine(rowEdge - 0.5, 0, right, FREEZE_BAR_COLOR, freezeBarWidth)
    }
    const colEdge = findFreezeEdge(cols)
    if (colEdge !== undefined) {
      drawer.drawVerticalLine(colEdge - 0.5, 0, bottom, FREEZE_BAR_COLOR, freezeBarWidth)
    }
  }

  drawGridLine(): void {
    const { gridColor, rows, cols } = this.#scene
    if (!gridColor) return
    const right = this.getRightOffset()
    const bottom = this.getBottomOffset()
    const drawRowLine = (y: number) =>
      this.#drawer.drawAxisLine(this.#outlineWidth, y, right, y, gridColor)
    const drawColLine = (x: number) =>
      this.#drawer.drawAxisLine(x, this.#outlineHeight, x, bottom, gridColor)
    drawRowLine(rows.start)
    for (const { clipBound } of rows.headers) drawRowLine(clipBound.y + clipBound.height)
    drawColLine(cols.start)
    for (const { clipBound } of cols.headers) drawColLine(clipBound.x + clipBound.width)
  }

  drawGroup(): void {
    const { sheet, rows, cols } = this.#scene
    this.#groups = {
      row: [...rowGroupRenderInfo(sheet, rows.indices), ...rowGroupRenderInfo(sheet, [-1])],
      col: [...colGroupRenderInfo(sheet, cols.indices), ...colGroupRenderInfo(sheet, [-1])],
    }
    // Groups that begin with the first row have their button beside the column headers.
    this.#drawGroupsOf(rows, cols.headers[0]?.cellBound)
    this.#drawGroupsOf(cols, rows.headers[0]?.cellBound)
  }

  drawEmptyPivotTable(): void {
    drawEmptyPivotTable(this.#drawer, this.#scene, this.getAreaBound(), this.#uiBridge)
  }

  /** The cell, or the next one that is drawn. */
  getRenderInfo(row: number, col: number): CellRenderInfo | null {
    const { rows, cols } = this.#scene
    return this.#infoAt(rows.placeFrom(row), cols.placeFrom(col)) ?? null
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
    const lines = this.#linesOf(axis)
    return lines.headers[lines.placeOf(index)]?.clipBound ?? null
  }

  /** -1 is the band before the first line. */
  getGroupInfo(axis: Axis, index: number): readonly GroupLevel[] | null {
    const groups = this.#groups[axis]
    if (index === -1) return groups.at(-1) ?? null
    return groups[this.#linesOf(axis).placeOf(index)] ?? null
  }

  getMergedInfo(rowIndex: number, colIndex: number): MergedCellInfo | null {
    return this.#scene.merged.at(rowIndex, colIndex)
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
    this.#redrawSpreader(this.#scene.rows, row, after, hover)
  }

  redrawColSpreader(col: number, after: boolean, hover: boolean): void {
    this.#redrawSpreader(this.#scene.cols, col, after, hover)
  }

  redrawFilterDropdown(row: number, col: number, hover: boolean): void {
    const { rows, cols, filterPadding } = this.#scene
    const [top, left, , right] = filterPadding?.range ?? []
    if (row === top && left! <= col && col <= right!) {
      this.#drawFilterDropdown(rows.placeOf(row), cols.placeOf(col), hover)
      return
    }
    const info = this.#shownInfo(row, col)
    const button = info?.foreInfo?.dropdown
    if (!info || !(button instanceof FilterDropdownButton)) return
    button.setHover(hover)
    drawFilterDropdown(this.#drawer, info.cellBound, button, info.backInfo.fill, info.clipBound)
  }

  redrawValidationDropdown(row: number, col: number, hover: boolean): void {
    const info = this.#shownInfo(row, col)
    const button = info?.foreInfo?.dropdown
    if (!info || !(button instanceof ValidationDropdownButton)) return
    button.setHover(hover)
    const { cellBound, textBound, backInfo, clipBound } = info
    drawValidationDropdown(this.#drawer, cellBound, textBound, button, backInfo.fill, clipBound)
  }

  reDrawPivotFold(row: number, col: number, hover: boolean): void {
    const info = this.#shownInfo(row, col)
    const fore = info?.foreInfo
    if (!info || !fore?.fold) return
    fore.fold.hover = hover
    drawPivotFold(this.#drawer, fore, info.textBound, info.backInfo.fill, info.clipBound)
  }

  #linesOf(axis: Axis): RenderedLines {
    return axis === 'row' ? this.#scene.rows : this.#scene.cols
  }

  #infoAt(rowPlace: number, colPlace: number): CellRenderInfo | undefined {
    const { rows, cols, infos } = this.#scene
    if (rowPlace < 0 || colPlace < 0 || rowPlace >= rows.count || colPlace >= cols.count) {
      return undefined
    }
    return infos[rowPlace * cols.count + colPlace]
  }

  /** The cell if it is drawn, or the start of its merged cell. */
  #shownInfo(row: number, col: number): CellRenderInfo | undefined {
    const { rows, cols, merged } = this.#scene
    const rowPlace = rows.placeOf(row)
    const colPlace = cols.placeOf(col)
    if (rowPlace === -1 || colPlace === -1) return undefined
    const area = merged.at(rowPlace, colPlace)
    return area
      ? this.#infoAt(area.startRowIndex, area.startColIndex)
      : this.#infoAt(rowPlace, colPlace)
  }

  /** Most cells are white: one fill does for all of them. */
  #drawBackgrounds(): void {
    const { rows, cols, merged, infos } = this.#scene
    const { start: x } = cols
    const { start: y } = rows
    this.#drawer.fillBound({ x, y, width: cols.end - x, height: rows.end - y }, white)
    for (let at = 0; at < infos.length; at++) {
      const info = infos[at]
      if (!info || info.backInfo.fill === white) continue
      if (merged.at(Math.floor(at / cols.count), at % cols.count)) continue
      this.#drawer.drawCellBackground(info.backInfo, info.clipBound ?? info.cellBound)
    }
  }

  /** Over the grid lines, which a merged cell doesn't have inside. */
  #drawMergedBackgrounds(): void {
    const { cols, merged, infos } = this.#scene
    if (merged.isEmpty) return
    for (let at = 0; at < infos.length; at++) {
      const info = infos[at]
      if (!info?.foreInfo || !merged.at(Math.floor(at / cols.count), at % cols.count)) continue
      this.#drawer.drawCellBackground(info.backInfo, info.clipBound ?? info.cellBound)
    }
  }

  #drawBorders(): void {
    for (const info of this.#scene.infos) {
      if (info) this.#drawer.drawCellBorder(info.backInfo, info.borderBound, info.clipBound)
    }
  }

  /** The headers cover the last pixel before the first cells, where these have their outer lines. */
  #drawOuterLines(): void {
    const { rows, cols, infos } = this.#scene
    for (const info of infos) {
      if (!info) continue
      const { borderLeftColor, borderTopColor } = info.backInfo
      const { x, y, width, height } = info.borderBound
      if (borderLeftColor && x === cols.start) {
        this.#drawer.drawAxisLine(x + 1, y, x + 1, y + height, borderLeftColor)
      }
      if (borderTopColor && y === rows.start) {
        this.#drawer.drawAxisLine(x, y + 1, x + width, y + 1, borderTopColor)
      }
    }
  }

  #drawForegrounds(): void {
    for (const info of this.#scene.infos) {
      if (!info?.foreInfo) continue
      const { foreInfo, cellBound, textBound, backInfo, textClipBound, clipBound } = info
      const clip = textClipBound ?? clipBound
      this.#drawer.drawCellForeground(foreInfo, cellBound, textBound, backInfo.fill, clip)
    }
  }

  #drawFilterDropdowns(): void {
    const { rows, cols, filterPadding } = this.#scene
    if (!filterPadding) return
    const [top, left, , right] = filterPadding.range
    const rowPlace = rows.placeOf(top)
    const last = cols.placeUpTo(right)
    for (let colPlace = cols.placeFrom(left); colPlace <= last; colPlace++) {
      this.#drawFilterDropdown(rowPlace, colPlace, false)
    }
  }

  /** Each column of a merged header has its own. */
  #drawFilterDropdown(rowPlace: number, colPlace: number, hover: boolean): void {
    const { sheet, rows, cols, merged } = this.#scene
    const area = merged.at(rowPlace, colPlace)
    const info = area
      ? this.#infoAt(area.startRowIndex, area.startColIndex)
      : this.#infoAt(rowPlace, colPlace)
    if (!info) return
    const { y, height } = rows.headers[rowPlace]!.cellBound
    const { x, width } = cols.headers[colPlace]!.cellBound
    const isActive = sheet.getFilterPlugin()?.hasCondition(cols.indices[colPlace]!) ?? false
    const button = new FilterDropdownButton(hover, isActive)
    const bound = { x, y, width, height }
    drawFilterDropdown(this.#drawer, bound, button, info.backInfo.fill, info.clipBound)
  }

  #drawLineHeader(lines: RenderedLines, place: number): void {
    const isSelected = this.#selected[lines.axis][place] ?? false
    drawLineHeader(this.#drawer, this.#scene, lines, place, this.#headerColors, isSelected)
  }

  #drawGroupsOf(lines: RenderedLines, band: SheetBound | undefined): void {
    const groups = this.#groups[lines.axis]
    if (band) drawGroupInfoArray(this.#drawer, lines.axis, groups.at(-1)!, band)
    for (const [place, { cellBound, clipBound }] of lines.headers.entries()) {
      const isCut = clipBound !== cellBound
      const clip = isCut ? this.#findBandPart(lines.axis, clipBound) : undefined
      drawGroupInfoArray(this.#drawer, lines.axis, groups[place]!, cellBound, clip)
    }
  }

  #findBandPart(axis: Axis, { x, y, width, height }: SheetBound): SheetBound {
    return axis === 'row'
      ? { x: 0, y, width: this.#outlineWidth, height }
      : { x, y: 0, width, height: this.#outlineHeight }
  }

  /** Hidden lines have an arrow on both headers beside them, which light up together. */
  #redrawSpreader(lines: RenderedLines, index: number, after: boolean, hover: boolean): void {
    const place = lines.placeOf(index)
    if (place === -1) return
    const before = after ? place : place - 1
    for (const [at, isAtEnd] of [
      [before, true],
      [before + 1, false],
    ] as const) {
      const header = lines.headers[at]
      if (!header) continue
      // Without the pointer the whole header is painted again, with both of its arrows.
      if (!hover) this.#drawLineHeader(lines, at)
      else {
        const { cellBound, clipBound } = header
        drawArrowSpreader(this.#drawer, lines.axis, isAtEnd, cellBound, clipBound, true)
      }
    }
  }
}

/** Where the frozen lines end, also when all of them are hidden. */
function findFreezeEdge({ axis, fixedIndex, headers, start }: RenderedLines): number | undefined {
  if (fixedIndex === false) return undefined
  const last = headers[fixedIndex]?.cellBound
  if (last) return axis === 'row' ? last.y + last.height : last.x + last.width
  const first = headers[0]?.cellBound
  if (!first) return start
  return axis === 'row' ? first.y : first.x
}
