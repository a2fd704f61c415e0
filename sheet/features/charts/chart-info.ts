import type { CellValue } from '#office/drawing/chart/data-table.ts'
import type { FormatAxis } from '#office/drawing/chart/model.ts'
import { isError } from '../../formula/syntax/error-values.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { RangeAddress } from '../../model/range/range-address.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { migrateLegacySeries } from './legacy-series.ts'
import { findRangeGrid, type RangeGrid } from './range-grid.ts'
import { listSeriesReferences, type SeriesReferences } from './series-references.ts'
import { SheetChartModel } from './sheet-chart-model.ts'

/** The cell that a place of the chart's table shows. */
export interface ChartCell {
  readonly row: number
  readonly col: number
  /** of the sheet */
  readonly id: string
}

type CellTable = (ChartCell | null)[][]

/** More cells than any chart can show; the rest of a larger range is left out. */
const mostCells = 200_000

/**
 * A chart over cells. Its table holds places instead of values, so that it always shows what stands in
 * them now. Hidden rows and columns are left out.
 */
export class ChartInfo extends SheetChartModel {
  readonly sheet: Sheet
  data: CellTable = []
  drawableData: CellTable = []
  rangeGrid: RangeGrid | undefined
  readonly #formats = new Map<FormatAxis, string>()
  #references: SeriesReferences | undefined

  constructor(chartObj: FeatureJson, options: { readonly sheet: Sheet }) {
    super(migrateLegacySeries(chartObj, options.sheet), options)
    this.sheet = options.sheet
    this.init()
  }

  init(): void {
    const ranges = this.#listRanges()
    this.rangeGrid = findRangeGrid(ranges)
    this.fillDataByRanges()
  }

  ensureDisplayRange(): string {
    return this.ensureChart().getDisplayRange()
  }

  #listRanges(): RangeAddress[] {
    return RangeAddress.createRanges(this.ensureDisplayRange(), this.sheet)
  }

  fillDataByRanges(): void {
    this.data = []
    const isSwitched = this.getSwitchRowColumn()
    if (this.rangeGrid) {
      let top = 0
      for (const blocks of this.rangeGrid.blocks) {
        let left = 0
        for (const block of blocks) {
          this.#place(block, isSwitched ? left : top, isSwitched ? top : left)
          left += block.getWidth()
        }
        top += blocks[0]!.getHeight()
      }
    } else {
      let offset = 0
      for (const range of this.#listRanges()) {
        this.#place(range, offset, 0)
        offset += isSwitched ? range.getWidth() : range.getHeight()
      }
    }
    padFirstRow(this.data)
    this.fillDrawableData()
    this.#formats.clear()
  }

  #place(range: RangeAddress, rowOffset: number, colOffset: number): void {
    const isSwitched = this.getSwitchRowColumn()
    const id = range.sheetInfo?.sheetId ?? this.sheet.sheetId
    const { from, to } = this.#cutToUsed(range, id)
    for (let row = from.row; row <= to.row; row++) {
      for (let col = from.col; col <= to.col; col++) {
        const down = isSwitched ? col - from.col : row - from.row
        const right = isSwitched ? row - from.row : col - from.col
        const line = this.data[rowOffset + down] ?? []
        this.data[rowOffset + down] = line
        line[colOffset + right] = { row, col, id }
      }
    }
  }

  /** Whole columns end where the sheet has no more cells. */
  #cutToUsed({ from, to }: RangeAddress, sheetId: string) {
    const used = this.sheet.getWorkbook().getSheetById(sheetId)?.getDataModel().getRowLength() ?? 0
    const width = to.col - from.col + 1
    const most = from.row + Math.ceil(mostCells / width) - 1
    const last = Math.min(to.row, Math.max(used - 1, from.row), most)
    return { from, to: { row: last, col: Math.min(to.col, from.col + mostCells) } }
  }

  fillDrawableData(): void {
    const hasNames = this.dataHasTx()
    const hasCategories = this.dataHasCat()
    const isLineHidden = new Map<string, boolean>()
    const isHidden = (cell: ChartCell): boolean => {
      const key = `${cell.id} ${cell.row} ${cell.col}`
      let hidden = isLineHidden.get(key)
      if (hidden === undefined) {
        const sheet = this.sheet.getWorkbook().getSheetById(cell.id)
        hidden = !sheet || sheet.isHiddenCell(cell.row, cell.col)
        isLineHidden.set(key, hidden)
      }
      return hidden
    }
    this.drawableData = this.data
      .map(row => row.filter((cell, at) => (at === 0 && hasNames) || (cell && !isHidden(cell))))
      .filter((row, at) => row.length > (hasNames ? 1 : 0) || (at === 0 && hasCategories))
    padFirstRow(this.drawableData)
  }

  override getRawData(isRaw = false): CellTable {
    return isRaw ? this.data : this.drawableData
  }

  getDataCoord(row: number, col: number, isRaw = false): ChartCell | null {
    return this.getRawData(isRaw)[row]?.[col] ?? null
  }

  override getData(row: number, col: number): CellValue {
    const cell = this.getDataCoord(row, col)
    if (!cell) return null
    const isScatter = this.ensureChart().getType() === 'scatter'
    const isHeader =
      (row === 0 && this.dataHasCat() && !isScatter) || (col === 0 && this.dataHasTx())
    return this.getSheetData(cell, isHeader)
  }

  override getDataRowNumber(): number {
    return this.drawableData.length
  }

  override getDataColNumber(): number {
    return this.drawableData[0]?.length ?? 0
  }

  getDrawableData(): CellValue[][] {
    return this.drawableData.map((row, at) => row.map((_, col) => this.getData(at, col)))
  }

  /** A cell's text or value. An error shows as its text. */
  getSheetData({ row, col, id }: ChartCell, asText: boolean): CellValue {
    const sheet = this.sheet.getWorkbook().getSheetById(id)
    if (!sheet) return ''
    if (asText) return sheet.getCellTextDesc(row, col)?.getText() ?? ''
    const value = getFirstValue(sheet.getCellFormulaValue(row, col))
    return isError(value) ? value.message : (value as CellValue)
  }

  override apply(name: string, args?: readonly unknown[] | null): boolean {
    const isDone =
      name === 'applyDisplayRange'
        ? this.applyDisplayRange(String(args?.[0] ?? ''))
        : super.apply(name, args)
    this.#formats.clear()
    this.#references = undefined
    return isDone
  }

  applyDisplayRange(text: string): true {
    this.ensureChart().setDisplayRange(text)
    this.#references = undefined
    this.init()
    return true
  }

  invertDisplayRange(): { args: [string] } {
    return { args: [this.ensureDisplayRange()] }
  }

  override applySwitchRowColumn(value: unknown): void {
    super.applySwitchRowColumn(value)
    this.init()
  }

  /** By axis; "General" where the first cell has no format. */
  getAxisFc(): Record<FormatAxis, string> {
    return { x: this.#formatOf('x'), y1: this.#formatOf('y1'), y2: this.#formatOf('y2') }
  }

  override dataFormatter(value: unknown, axis: FormatAxis): string {
    return String(this.sheet.getWorkbook().getLocale().getSSF().render(this.#formatOf(axis), value))
  }

  #formatOf(axis: FormatAxis): string {
    let format = this.#formats.get(axis)
    if (format === undefined) {
      const cell = this.#findFirstCell(axis)
      const sheet = cell && this.sheet.getWorkbook().getSheetById(cell.id)
      format = sheet?.getComputedCellStyle(cell!.row, cell!.col).getNumberFormat().fc ?? 'General'
      this.#formats.set(axis, format)
    }
    return format
  }

  #findFirstCell(axis: FormatAxis): ChartCell | null {
    const firstCol = this.dataHasTx() ? 1 : 0
    if (axis === 'x') return this.dataHasCat() ? this.getDataCoord(0, firstCol) : null
    const isSecond = axis === 'y2'
    for (let index = 0; index < this.getSeriesCount(); index++) {
      if (this.ensureSeries(index).getRightAxis() !== isSecond) continue
      return this.getDataCoord(index + (this.dataHasCat() ? 1 : 0), firstCol)
    }
    return null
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

  get #sources(): SeriesReferences {
    this.#references ??= listSeriesReferences(this.rangeGrid, this.#listRanges(), {
      isSwitched: this.getSwitchRowColumn(),
      hasCategories: this.dataHasCat(),
      hasNames: this.dataHasTx(),
    })
    return this.#references
  }
}

/** Its length tells how many columns the table has. */
function padFirstRow(table: CellTable): void {
  if (!table.length) return
  const first = table[0] ?? []
  table[0] = first
  const width = table.reduce((widest, row) => Math.max(widest, row?.length ?? 0), 0)
  while (first.length < width) first.push(null)
}
