import type { CellValue, DataTable } from './chart-data.ts'
import { CHART_TYPE } from './config/vocabulary.ts'
import { ConfiguredChart } from './configured-chart.ts'
import { ensureString, isEmpty, isNumber } from './values.ts'

/** Charts whose categories don't stand side by side. */
const placelessTypes: ReadonlySet<string> = new Set([CHART_TYPE.PIE, CHART_TYPE.SCATTER])

interface SeriesData {
  readonly name: string
  readonly data: readonly CellValue[]
}

/**
 * The data of a chart. Rows of its table are series, columns are categories; the first row may hold the categories'
 * labels, the first column the series' names. The table is only read through `getData` and its two counts, which a
 * subclass may answer from elsewhere.
 */
export abstract class ChartedTable extends ConfiguredChart {
  #rawData: DataTable | null = null

  setRawData(table: DataTable | null): void {
    this.#rawData = table
  }

  /** The cells of a chart in a sheet are places there, not values. */
  getRawData(): readonly (readonly unknown[])[] | null {
    return this.#rawData
  }

  cloneRawData(transpose = false): CellValue[][] | null {
    const table = this.#rawData
    if (!table) return table
    if (!transpose) return table.map(row => [...row])
    return (table[0] ?? []).map((_, col) => table.map(row => row[col] ?? null))
  }

  getData(row: number, col: number): CellValue {
    return this._getData(this.#rawData, row, col)
  }

  getDataRowNumber(): number {
    return this._getDataRowNumber(this.#rawData)
  }

  getDataColNumber(): number {
    return this._getDataColNumber(this.#rawData)
  }

  // The same for any table: a subclass may have others.

  protected _getData<Cell>(
    table: readonly (readonly Cell[])[] | null,
    row: number,
    col: number,
  ): Cell | null {
    return table?.[row]?.[col] ?? null
  }

  protected _getDataRowNumber(table: readonly (readonly unknown[])[] | null): number {
    return table?.length ?? 0
  }

  protected _getDataColNumber(table: readonly (readonly unknown[])[] | null): number {
    return table?.[0]?.length ?? 0
  }

  // The next two speak of the data as they are stored, `dataHasCat` and `dataHasTx` of the table that `getData` reads:
  // where rows and columns are switched, one has as rows what the other has as columns.

  getUseRowHeader(): boolean {
    return this.ensurePlotArea().getUseRowHeader()
  }

  getUseColumnHeader(): boolean {
    return this.ensurePlotArea().getUseColumnHeader()
  }

  getSwitchRowColumn(): boolean {
    return this.ensurePlotArea().getSwitchRowColumn()
  }

  /** Whether the first row holds the categories' labels. */
  dataHasCat(): boolean {
    return this.getSwitchRowColumn() ? this.getUseColumnHeader() : this.getUseRowHeader()
  }

  /** Whether the first column holds the series' names. */
  dataHasTx(): boolean {
    return this.getSwitchRowColumn() ? this.getUseRowHeader() : this.getUseColumnHeader()
  }

  /** `includeConfig` also counts series that have settings but no data. -1 for a table without the row of its categories. */
  getSeriesCount(includeConfig = false): number {
    const count = this.getDataRowNumber() - this.firstRow
    return includeConfig ? Math.max(count, this.ensureSeries().length) : count
  }

  /** The label of a category, or the label cells of all. */
  getSeriesCat(category: number): string

  getSeriesCat(): CellValue[]

  getSeriesCat(category?: number): string | CellValue[] {
    const hasCat = this.dataHasCat()
    const first = this.firstCol
    if (isNumber(category)) return hasCat ? ensureString(this.getData(0, first + category)) : ''
    return listOf(this.getDataColNumber() - first, at =>
      hasCat ? this.getData(0, first + at) : '',
    )
  }

  /** The name of a series, or the names of all. */
  getSeriesTx(index: number): string

  getSeriesTx(): string[]

  getSeriesTx(index?: number): string | string[] {
    if (!isNumber(index)) return listOf(this.getSeriesCount(), at => this.getSeriesTx(at))
    return this.dataHasTx() ? ensureString(this.getData(this.firstRow + index, 0)) : ''
  }

  /** The value of a series in a category, or those in all. */
  getSeriesVal(index: number, category: number): CellValue

  getSeriesVal(index: number): CellValue[]

  getSeriesVal(index: number, category?: number): CellValue | CellValue[] {
    const row = this.firstRow + index
    const first = this.firstCol
    if (isNumber(category)) return this.getData(row, first + category)
    return listOf(this.getDataColNumber() - first, at => this.getData(row, first + at))
  }

  /** What the computed configuration says of a series' data; the data itself unless overridden. */
  getSourceSeriesCat(): unknown {
    return this.getSeriesCat()
  }

  getSourceSeriesTx(index: number): unknown {
    return this.getSeriesTx(index)
  }

  getSourceSeriesVal(index: number, category?: number): unknown {
    return isNumber(category) ? this.getSeriesVal(index, category) : this.getSeriesVal(index)
  }

  calcSeriesData(): SeriesData[] {
    return listOf(this.getSeriesCount(), at => ({
      name: this.getSeriesTx(at),
      data: this.getSeriesVal(at),
    }))
  }

  /** For each series, whether it is without any content; a text counts as content. */
  getEmptySeries(): boolean[] {
    return listOf(this.getSeriesCount(), at => this.getSeriesVal(at).every(isEmpty))
  }

  /** The row of the first series. */
  protected get firstRow(): number {
    return this.dataHasCat() ? 1 : 0
  }

  /** The column of the first category. */
  protected get firstCol(): number {
    return this.dataHasTx() ? 1 : 0
  }

  /** What stands where the chart draws a share of it; undefined where that isn't known. */
  getWholeValue(_index: number, _category: number): CellValue | undefined {
    return undefined
  }

  /**
   * For each category, whether it has neither a label nor a number, and so is left out. On the axes of office files such
   * categories keep their place: none counts as empty.
   */
  getEmptyCategory(): boolean[] {
    const chart = this.ensureChart()
    const keepsPlaces = chart.getIsImported() && !placelessTypes.has(chart.getType())
    if (keepsPlaces) return this.getSeriesCat().map(() => false)
    const count = this.getSeriesCount()
    return this.getSeriesCat().map((label, category) => {
      if (!isEmpty(label)) return false
      for (let index = 0; index < count; index++) {
        if (isNumber(this.getSeriesVal(index, category))) return false
      }
      return true
    })
  }
}

function listOf<T>(length: number, make: (at: number) => T): T[] {
  return Array.from({ length: Math.max(0, length) }, (_, at) => make(at))
}
