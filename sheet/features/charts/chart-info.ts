import type { CellValue, DataTable } from '#office/drawing/chart/chart-data.ts'
import type { FormatAxis } from '#office/drawing/chart/model.ts'
import type { ChartOptions } from '#office/drawing/chart/options/library-options.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { isError } from '../../syntax/error-values.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import { AxisFormats } from './axis-formats.ts'
import { CategoryShares } from './category-shares.ts'
import { type CellLine, type ChartCell, getLineCell, listCellLines } from './cell-lines.ts'
import { migrateLegacySeries } from './legacy-series.ts'
import { createCategoryReader, OwnCells, readNumber } from './own-cells.ts'
import { findRangeGrid, type RangeGrid } from './range-grid.ts'
import { scaleAnew } from './scale-anew.ts'
import { listSeriesReferences, type SeriesReferences } from './series-references.ts'
import { SheetChartModel } from './sheet-chart-model.ts'

/**
 * A chart over cells. Its table holds places instead of values, so that it always shows what stands in
 * them now.
 */
export class ChartInfo extends SheetChartModel {
  readonly sheet: Sheet
  rangeGrid: RangeGrid | undefined
  data: readonly CellLine[] = []
  /** What of `data` is shown. */
  drawableData: readonly CellLine[] = []
  /** Counts whatever changes the picture. */
  version = 0
  /** of a chart with a table of its own */
  readonly #ownCells: OwnCells | undefined

  // What is worked out of settings and cells. `fillDataByRanges`, which the constructor calls, begins all of it anew.

  /** Cells in the longest line of `drawableData`. */
  #width = 0
  #formats!: AxisFormats
  #shares!: CategoryShares
  #ownTable: DataTable | undefined
  #references: SeriesReferences | undefined

  /**
   * The values of the cells in `drawableData`, kept while `getChartOptions` runs. `getData` then reads no cells, and
   * ignores `isRaw`.
   */
  #values: readonly (readonly CellValue[])[] | undefined

  constructor(chartObj: FeatureJson, options: { readonly sheet: Sheet }) {
    super(migrateLegacySeries(chartObj, options.sheet), options)
    this.sheet = options.sheet
    if (this.ensureChart().getOwnData()) this.#ownCells = new OwnCells(chartObj, options.sheet)
    this.init()
  }

  init(): void {
    this.rangeGrid = findRangeGrid(this.#listRanges())
    this.fillDataByRanges()
  }

  /** For `JSON.stringify`, which would else go through the whole workbook. */
  toJSON(): object {
    return this.getChartCfg() ?? {}
  }

  ensureDisplayRange(): string {
    return this.ensureChart().getDisplayRange()
  }

  /** All cells whose changes it shows. */
  listSources(): string {
    return this.ensureDisplayRange() || (this.#ownData && this.#ownCells?.label) || ''
  }

  fillDataByRanges(): void {
    const workbook = this.sheet.getWorkbook()
    const isSwitched = this.getSwitchRowColumn()
    this.data = listCellLines(this.rangeGrid, this.#listRanges(), isSwitched, workbook)
    this.fillDrawableData()
    this.version++
    this.#width = findWidth(this.drawableData)
    this.#formats = new AxisFormats(this, this.sheet, (row, col) => this.getDataCoord(row, col))
    this.#shares = new CategoryShares(col => this.#listValuesAt(col))
    this.#ownTable = undefined
    this.#references = undefined
  }

  /** Called by the constructor, so an override can't use fields of its own. */
  protected fillDrawableData(): void {
    this.drawableData = this.data
  }

  /** The cells that are shown, or with `isRaw` all behind the chart. A table of its own has values instead. */
  override getRawData(isRaw = false): readonly (readonly unknown[])[] {
    if (this.#ownData) return this.#ownData
    const lines = isRaw ? this.data : this.drawableData
    // The first line names a category for each place that any other has.
    return lines.map(({ across }, row) => {
      const length = row === 0 ? findWidth(lines) : across.length
      return Array.from({ length }, (_, col) => this.getDataCoord(row, col, isRaw))
    })
  }

  getDataCoord(row: number, col: number, isRaw = false): ChartCell | null {
    const line = (isRaw ? this.data : this.drawableData)[row]
    const cell = line && getLineCell(line, col)
    return cell ? { ...cell, id: line.sheetId } : null
  }

  /** The conversion goes through the table several times, so all cells are read once before it. */
  override getChartOptions(width?: number, height?: number): ChartOptions | undefined {
    this.#values = this.getDrawableData()
    try {
      scaleAnew(this)
      this.#nameAnew()
      return super.getChartOptions(width, height)
    } finally {
      this.#values = undefined
    }
  }

  override getData(row: number, col: number, isRaw = false): CellValue {
    const own = this.#values ?? this.#ownData
    if (own) return own[row]?.[col] ?? null
    const cell = this.getDataCoord(row, col, isRaw)
    if (!cell) return null
    const isCategory = row === 0 && this.dataHasCat()
    // The categories of a scatter chart are no labels, but numbers on its axis.
    if (isCategory && this.ensureChart().getType() !== 'scatter') return this.#getLabel(cell)
    const isName = col === 0 && this.dataHasTx()
    if (!isName && !isCategory && this.#holdsWord(cell)) return 0
    const value = this.getSheetData(cell.id, cell.row, cell.col, isName)
    const isShare = typeof value === 'number' && this.ensureChart().getShowsShares()
    return isShare ? this.#shares.toPercentage(value, col) : value
  }

  /** Office programs draw words as 0, also the empty ones that formulas give. */
  #holdsWord({ id, row, col }: ChartCell): boolean {
    if (!this.ensureChart().getIsImported()) return false
    const sheet = this.sheet.getWorkbook().getSheetById(id)
    const isFilled = (sheet?.getCellModel(row, col)?.value ?? '') !== ''
    return isFilled && typeof getFirstValue(sheet!.getCellFormulaValue(row, col)) === 'string'
  }

  override getWholeValue(index: number, category: number): CellValue | undefined {
    if (this.#ownData) return undefined
    const row = index + (this.dataHasCat() ? 1 : 0)
    const cell = this.getDataCoord(row, category + (this.dataHasTx() ? 1 : 0))
    return cell ? this.getSheetData(cell.id, cell.row, cell.col, false) : undefined
  }

  override getDataRowNumber(isRaw = false): number {
    return (this.#ownData ?? (isRaw ? this.data : this.drawableData)).length
  }

  override getDataColNumber(isRaw = false): number {
    const own = this.#ownData
    if (own) return own[0]?.length ?? 0
    return isRaw ? findWidth(this.data) : this.#width
  }

  getDrawableData(): CellValue[][] {
    const width = this.getDataColNumber()
    return Array.from({ length: this.getDataRowNumber() }, (_, row) =>
      Array.from({ length: width }, (_, col) => this.getData(row, col)),
    )
  }

  /** A cell's text or value. An error shows as its text. */
  getSheetData(sheetId: string, row: number, col: number, asText: boolean): CellValue {
    const sheet = this.sheet.getWorkbook().getSheetById(sheetId)
    if (!sheet) return ''
    if (asText) return sheet.getCellTextDesc(row, col)?.getText() ?? ''
    const value = getFirstValue(sheet.getCellFormulaValue(row, col))
    return isError(value) ? value.message : (value as CellValue)
  }

  override apply(name: string, args?: readonly unknown[] | null): boolean {
    const isDone = super.apply(name, args)
    // A setting may have changed which cells are labels, and these are never hidden.
    if (isDone) this.fillDataByRanges()
    return isDone
  }

  applyDisplayRange(text: unknown): void {
    const chart = this.ensureChart()
    chart.setDisplayRange(String(text ?? ''))
    chart.setOwnData(null)
    this.init()
  }

  invertDisplayRange(): { args: [string] } {
    return { args: [this.ensureDisplayRange()] }
  }

  /** Apps also call it without `apply`. */
  override applySwitchRowColumn(value: unknown): void {
    super.applySwitchRowColumn(value)
    this.fillDataByRanges()
  }

  /** By axis: its own format, else that of its first cell. */
  getAxisFc(): Record<FormatAxis, string> {
    const formats = this.#formats
    return { x: formats.getCode('x'), y1: formats.getCode('y1'), y2: formats.getCode('y2') }
  }

  override dataFormatter(value: unknown, axis: FormatAxis): string {
    return this.#formats.render(axis, value)
  }

  override getSourceSeriesCat(): unknown {
    return this.#sources.cat
  }

  override getSourceSeriesTx(index: number): unknown {
    return this.#sources.series[index]?.tx
  }

  override getSourceSeriesVal(index: number): unknown {
    return this.#sources.series[index]?.val
  }

  /** The title in a file is out of date where the program that wrote it hasn't computed the title's cell. */
  #nameAnew(): void {
    const [cell] = RangeAddress.createRanges(this.ensureChart().getTitleCell() ?? '', this.sheet)
    if (!cell?.sheetInfo || !this.sheet.formula) return
    const { row, col } = cell.from
    const text = this.getSheetData(cell.sheetInfo.sheetId, row, col, true)
    if (text) this.ensureChart().ensureTitle().setText(String(text))
  }

  get #ownData(): DataTable | null {
    const chart = this.ensureChart()
    const stored = chart.getOwnData()
    // Without the formula engine the cells have nothing newer. Shares stay those of the file.
    if (!stored || !this.sheet.formula || chart.getShowsShares()) return stored
    this.#ownTable ??= this.#ownCells?.readAnew(
      stored,
      chart.getType() === 'scatter'
        ? readNumber
        : createCategoryReader(this.#formats.getOwnCode('x')),
    )
    return this.#ownTable ?? stored
  }

  #listRanges(): RangeAddress[] {
    return RangeAddress.createRanges(this.ensureDisplayRange(), this.sheet)
  }

  /** A number follows the format of the axis where that has its own. */
  #getLabel({ id, row, col }: ChartCell): CellValue {
    const hasFormat = this.#formats.getOwnCode('x')
    const value = hasFormat ? this.getSheetData(id, row, col, false) : null
    return typeof value === 'number'
      ? this.#formats.render('x', value)
      : this.getSheetData(id, row, col, true)
  }

  /** What all series have in one category, `col` of the table */
  #listValuesAt(col: number): CellValue[] {
    const series = this.drawableData.slice(this.dataHasCat() ? 1 : 0)
    return series.map(line => {
      const cell = getLineCell(line, col)
      return cell ? this.getSheetData(line.sheetId, cell.row, cell.col, false) : null
    })
  }

  get #sources(): SeriesReferences {
    this.#references ??= listSeriesReferences(this.rangeGrid, this.#listRanges(), {
      isSwitched: this.getSwitchRowColumn(),
      hasCategories: this.dataHasCat(),
      hasNames: this.dataHasTx(),
    })
    return this.#references
  }
}

function findWidth(lines: readonly CellLine[]): number {
  return lines.reduce((widest, { across }) => Math.max(widest, across.length), 0)
}
