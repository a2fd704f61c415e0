import type { CellTextDesc } from '../../cell/cell-text-desc.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import type {
  CopiedFormat,
  FillData,
  FillDirection,
  MergedFormatChanges,
} from '../plugin/editing-plugins.ts'
import type { HiddenLines, SheetPlugins, SpillingFormula } from '../plugin/sheet-plugins.ts'
import type { BorderChange } from '../style/border-patterns.ts'
import type { PlainFormats } from '../workbook/features.ts'
import type { RangeJson } from '../workbook/snapshot.ts'
import { getBackgroundColor, getTextColors } from './cell-colors.ts'
import type { CellModel } from './cell-model.ts'
import type { ConditionalStyle } from './cell-properties.ts'
import { expandDataRange, trimDataRange } from './data-range.ts'
import type { LineAttributes } from './line-attributes.ts'
import { SheetBase } from './sheet-base.ts'
import {
  getCellState,
  getCellStates,
  getColStates,
  getFormulaDimensions,
  getLineState,
  getModelCellState,
  getPluginState,
  getRowStates,
  getSpillCellState,
  getWorksheetState,
} from './sheet-state.ts'
import { coverAllShown, findClosestLine, hasShownOutside } from './shown-lines.ts'
import { getStoredValue } from './stored-value.ts'

declare module '../workbook/parts.ts' {
  interface WorkbookParts {
    sheet: Sheet
  }
}

/** A sheet with all that views ask of it: sizes, what is hidden, texts and colours. */
export class Sheet extends SheetBase {
  /** The plugin that hides lines, which sets this itself. It is asked for every row: a field is the fastest way. */
  hidden: HiddenLines | undefined
  /** The plugin of the sheet's formulas, which sets this itself */
  formula: SheetPlugins['orliFormula'] | undefined
  /** Its conditional formats, until the plugin for them has come. */
  plainFormats: PlainFormats | undefined

  getHiddenPlugin() {
    return this.hidden
  }

  getFilterPlugin() {
    return this.getPlugin('orliFilter')
  }

  getMergePlugin() {
    return this.getPlugin('orliMergeCell')
  }

  getValidationPlugin() {
    return this.getPlugin('orliValidation')
  }

  getCfPlugin() {
    return this.getPlugin('orliConditionalFormat')
  }

  getFreezePlugin() {
    return this.getPlugin('orliFreezeBar')
  }

  getRowResizePlugin() {
    return this.getPlugin('orliManualRowResize')
  }

  getColResizePlugin() {
    return this.getPlugin('orliManualColumnResize')
  }

  getDrawingPlugin() {
    return this.getPlugin('orliDrawingController')
  }

  getGroupPlugin() {
    return this.getPlugin('orliGroup')
  }

  getDefaultRowHeight(): number {
    return this.worksheet.getDefaultRowHeight()
  }

  getDefaultColWidth(): number {
    return this.worksheet.getDefaultColWidth()
  }

  /** px, 0 for a hidden column */
  getColWidth(col: number): number {
    const info = this.worksheet.getColInfo(col)
    return info?.hidden ? 0 : info?.w || this.getDefaultColWidth()
  }

  /** px, 0 for a hidden row. Rows without a height of their own are as high as their texts. */
  getRowHeight(row: number): number {
    if (this.isHiddenRow(row)) return 0
    const height = this.worksheet.getRowInfo(row)?.h || this.#measureRow(row)
    return Math.max(height, SheetConstants.MIN_ROW_HEIGHT)
  }

  #measureRow(row: number): number {
    const height = this.getDefaultRowHeight()
    return this.renderCache?.modifyRowHeight(row, height) ?? height
  }

  isHiddenRow(row: number): boolean {
    // Rows that a filter hides are in `hidden`, too. Only filter views keep their own.
    if (!this.getFilterPlugin()?.isInViewState()) return this.hidden?.isHiddenRow(row) ?? false
    return this.isHiddenRowExcludeFilter(row) || this.isFilteredRow(row)
  }

  isHiddenRowExcludeFilter(row: number): boolean {
    if (!this.hidden?.isHiddenRow(row)) return false
    return !this.getFilterPlugin()?.isFilteredRow(row, false)
  }

  /** Whether the auto filter, or the filter view in use, hides the row, and nobody has shown it since by hand. */
  isFilteredRow(row: number): boolean {
    const filters = this.getFilterPlugin()
    if (!filters) return false
    return filters.isInViewState()
      ? filters.isViewHidden(row) && filters.isFilteredRow(row, true)
      : Boolean(this.hidden?.isHiddenRow(row)) && filters.isFilteredRow(row, false)
  }

  isHiddenCol(col: number): boolean {
    return this.hidden?.isHiddenCol(col) ?? false
  }

  isHiddenLine(axis: Axis, line: number): boolean {
    return axis === 'row' ? this.isHiddenRow(line) : this.isHiddenCol(line)
  }

  isHiddenCell(row: number, col: number): boolean {
    return this.isHiddenRow(row) || this.isHiddenCol(col)
  }

  /** Whether a row would stay visible if these were hidden. */
  isRowHidable(first: number, last: number): boolean {
    return hasShownOutside(this, 'row', { from: first, to: last })
  }

  isColHidable(first: number, last: number): boolean {
    return hasShownOutside(this, 'col', { from: first, to: last })
  }

  /** Whether the runs, in ascending order, have every visible row or column. */
  containsAllVisibleRanges(runs: readonly Span[], axis: Axis): boolean {
    return coverAllShown(this, axis, runs)
  }

  /** The next visible cell, from this one on down and to the right; where there is none, the last one before. */
  findClosestCell(row: number, col: number): Coord {
    return { row: findClosestLine(this, 'row', row), col: findClosestLine(this, 'col', col) }
  }

  /** The block of data around the bounds: [top, left, bottom, right]. */
  getNonEmptyNeighborRange(bounds: RangeJson): RangeJson {
    return expandDataRange(this, bounds)
  }

  /** The data of the range without an empty or hidden edge. */
  findSuggestionDataRange(range: SheetRange): SheetRange | null {
    return trimDataRange(this, range)
  }

  /** Brings what these ranges show up to date. */
  calcRenderRanges(ranges: readonly SheetRange[]): void {
    for (const range of ranges) range.forAll((row, col) => this.#prepareCell(row, col))
    this.getDrawingPlugin()?.updateAllChartData()
  }

  #prepareCell(row: number, col: number): void {
    const cell = this.getCellModel(row, col)
    if (!cell) return
    if (isEmptyValue(cell.value)) {
      this.prepareLook(row, col, cell)
      return
    }
    const item = cell.getFormulaItem()
    if (item) this.formula?.updateItem(item)
    this.renderCache?.renderData(row, col, cell)
  }

  /** Brings up to date what rules say of a cell, and the direction of its text. An empty cell has rules, too. */
  prepareLook(row: number, col: number, cell: CellModel): void {
    const properties = cell.getProperties()
    this.getCfPlugin()?.afterDataRenderer(row, col, cell, properties)
    this.getValidationPlugin()?.afterDataRenderer(row, col, cell, properties)
    this.getPlugin('orliCellDirection')?.afterDataRenderer(row, col, cell, properties)
  }

  /** Takes over the heights that the grid measured. */
  setRenderHeights(heights: readonly { row: number; col: number; height: number }[]): void {
    this.renderCache?.setRenderHeights(heights)
  }

  /** six hex digits */
  getComputedBackgroundColor(row: number, col: number): string {
    return getBackgroundColor(this, row, col)
  }

  /** Each colour of the cell's text once. */
  getComputedTextColors(row: number, col: number): string[] {
    return getTextColors(this, row, col)
  }

  /** What all cells show, or those up to the last row and column with a text. */
  getAllTexts(trim = false): string[][] {
    const lastRow = this.countRows() - 1
    const texts = this.getRangeTexts(new SheetRange(0, 0, lastRow, this.countCols() - 1))
    if (!trim) return texts
    const lengths = texts.map(line => line.findLastIndex(text => text !== '') + 1)
    const width = lengths.reduce((longest, length) => Math.max(longest, length), 0)
    return texts
      .slice(0, lengths.findLastIndex(length => length > 0) + 1)
      .map(line => line.slice(0, width))
  }

  /**
   * Without hidden rows and columns; `nfId` is the number format that suits them. Undefined where the workbook can't
   * compute.
   */
  getVisibleRangeValues(
    range: SheetRange,
  ): { readonly values: unknown; readonly nfId: number | undefined } | undefined {
    const { workbook } = this
    if (!workbook.canCompute()) return undefined
    const item = workbook.createBaseFormulaItem()
    const values = workbook.getFormulaParser().getRangeValues(
      range,
      { sheetId: this.sheetId, item },
      {
        keepNull: true,
        keepNfId: true,
        skipHiddenRow: true,
        skipHiddenCol: true,
        skipFiltered: true,
      },
    )
    return { values, nfId: item.nfId }
  }

  /** The cells that one formula fills, this one among them. */
  getSpillRange(row: number, col: number): SheetRange | null {
    const area = this.formula?.getSpillItem(row, col)?.spillRange?.getRange()
    return area ? SheetRange.fromRange(area) : null
  }

  /** What becomes of merged cells when the data is pasted into the range or, given a direction, filled in. */
  getMergedCellFormatChanges(
    range: SheetRange,
    data: FillData,
    fillDirection?: FillDirection,
  ): MergedFormatChanges {
    return this.controller.getMergedCellFormatChanges(range, data, fillDirection)
  }

  modifyByMerged(range: SheetRange, format: CopiedFormat): BorderChange[] | undefined {
    return this.controller.modifyByMerged(range, format)
  }

  getCellFormulaValue(row: number, col: number): unknown {
    return this.formula
      ? this.formula.getCellValue(row, col)
      : getStoredValue(this.getCellModel(row, col))
  }

  /** What conditional formats lay over a cell. */
  getCfStyle(row: number, col: number): ConditionalStyle | null {
    const readValue = () => this.getCellFormulaValue(row, col)
    return this.plainFormats
      ? this.plainFormats.getStyle(row, col, readValue)
      : (this.getCfPlugin()?.getComputedCfStyle(row, col) ?? null)
  }

  getStateJSON() {
    return { worksheet: getWorksheetState(this), plugins: getPluginState(this) }
  }

  getPartialStateJSON(keys: readonly string[]) {
    return getWorksheetState(this, keys)
  }

  getPluginStateJSON(keys: readonly string[]) {
    return getPluginState(this, keys)
  }

  getDimensionStateJSON() {
    return { rowCount: this.countRows(), colCount: this.countCols() }
  }

  getRowsStateJSON() {
    return getRowStates(this)
  }

  getColsStateJSON() {
    return getColStates(this)
  }

  getDimStateJSON(attributes?: LineAttributes) {
    return getLineState(attributes)
  }

  getCellsStateJSON() {
    return getCellStates(this)
  }

  getCellStateJSON(row: number, col: number) {
    return getCellState(this, row, col)
  }

  getScatterCellsStateJSON(cells: readonly Coord[]) {
    return cells.map(({ row, col }) => getCellState(this, row, col))
  }

  getModelCellStateJSON(cell: CellModel) {
    return getModelCellState(this, cell)
  }

  getSpillCellStateJSON(item: SpillingFormula, row: number, col: number) {
    return getSpillCellState(this, item, row, col)
  }

  getFormulaDimensions() {
    return getFormulaDimensions(this)
  }

  getCellTextDesc(row: number, col: number): CellTextDesc | undefined {
    return this.renderCache?.getCellTextDesc(row, col)
  }

  /** What the cells show, or every second, third … of them. */
  getRangeTexts(range: SheetRange, { rowStep = 1, colStep = 1 } = {}): string[][] {
    const [top, left, bottom, right] = range.toArray()
    const texts: string[][] = []
    for (let row = top; row <= bottom; row += rowStep) {
      const line: string[] = []
      for (let col = left; col <= right; col += colStep) {
        line.push(this.renderCache?.getCellText(row, col) ?? '')
      }
      texts.push(line)
    }
    return texts
  }
}
