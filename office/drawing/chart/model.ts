import type { CellValue, DataTable } from './chart-data.ts'
import { getAllColors } from './colors-in-use.ts'
import { type CommandRecord, inverseName, isCommandName } from './command-record.ts'
import type { AxisConfig } from './config/axis.ts'
import { chartSeriesPalette } from './config/palette.ts'
import {
  type BarDirection,
  CHART_TYPE,
  type ChartType,
  DEFAULT,
  type Grouping,
} from './config/vocabulary.ts'
import { ConfiguredChart } from './configured-chart.ts'
import { convertChart } from './options/convert-chart.ts'
import type { ChartOptions } from './options/library-options.ts'
import { calcPlotBound } from './plot-bound.ts'
import { PLOT_STYLE, type PlotBound } from './plot-style.ts'
import { ensureString, isEmpty, isFunction, isNumber } from './values.ts'

/** The axis by whose number format a value is shown: "y1" is the first axis of values, which commands call "y". */
export type FormatAxis = 'x' | 'y1' | 'y2'

const drawnTypes: ReadonlySet<string> = new Set(Object.values(CHART_TYPE))
/** Charts whose categories don't stand side by side. */
const placelessTypes: ReadonlySet<string> = new Set([CHART_TYPE.PIE, CHART_TYPE.SCATTER])
const groupedTypes: ReadonlySet<string> = new Set([
  CHART_TYPE.BAR,
  CHART_TYPE.LINE,
  CHART_TYPE.AREA,
])

export interface ChartSetting {
  readonly type: ChartType
  readonly barDir: BarDirection | null
  readonly grouping: Grouping | null
}

export interface SeriesData {
  readonly name: string
  readonly data: readonly CellValue[]
}

/**
 * A chart: its configuration and its data. Rows of the table are series, columns are categories; the
 * first row may hold the categories' labels, the first column the series' names. The model reads the
 * table through `getData` and its two counts alone, which a subclass may answer from elsewhere.
 */
export class ChartModel extends ConfiguredChart {
  #rawData: DataTable | null = null

  /** Puts a value into the words in which axes, labels and tooltips show it. */
  dataFormatter?(value: unknown, axis: FormatAxis): string

  constructor(chartCfg?: unknown, optionCfg?: unknown) {
    super(chartCfg, optionCfg)
    this.readOptionCfg(optionCfg)
  }

  /** Runs before the fields of a subclass are set: those it fills must be declared without a value. */
  protected readOptionCfg(_optionCfg: unknown): void {}

  /** Whether the chart is more than a picture, so that it can be pointed at. */
  hasTooltips(): boolean {
    return true
  }

  setRawData(table: DataTable | null): void {
    this.#rawData = table
  }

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
    const count = this.getDataRowNumber() - this.#firstRow
    return includeConfig ? Math.max(count, this.ensureSeries().length) : count
  }

  /** The label of a category, or the label cells of all. */
  getSeriesCat(category: number): string
  getSeriesCat(): CellValue[]
  getSeriesCat(category?: number): string | CellValue[] {
    const hasCat = this.dataHasCat()
    const first = this.#firstCol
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
    return this.dataHasTx() ? ensureString(this.getData(this.#firstRow + index, 0)) : ''
  }

  /** The value of a series in a category, or those in all. */
  getSeriesVal(index: number, category: number): CellValue
  getSeriesVal(index: number): CellValue[]
  getSeriesVal(index: number, category?: number): CellValue | CellValue[] {
    const row = this.#firstRow + index
    const first = this.#firstCol
    if (isNumber(category)) return this.getData(row, first + category)
    return listOf(this.getDataColNumber() - first, at => this.getData(row, first + at))
  }

  /** What stands where the chart draws a share of it; undefined where that isn't known. */
  getWholeValue(_index: number, _category: number): CellValue | undefined {
    return undefined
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

  /** For each series, whether it is without any content; a text counts as content. */
  getEmptySeries(): boolean[] {
    return listOf(this.getSeriesCount(), at => this.getSeriesVal(at).every(isEmpty))
  }

  /** Whether there is a number to draw: for a pie, a positive one in its only series. */
  isDrawable(): boolean {
    const type = this.ensureChart().getType()
    if (!drawnTypes.has(type)) return false
    const isPie = type === CHART_TYPE.PIE
    const firstRow = this.#firstRow
    const rowEnd = isPie ? Math.min(firstRow + 1, this.getDataRowNumber()) : this.getDataRowNumber()
    const colEnd = this.getDataColNumber()
    for (let row = firstRow; row < rowEnd; row++) {
      for (let col = this.#firstCol; col < colEnd; col++) {
        const value = this.getData(row, col)
        if (isNumber(value) && (!isPie || value > 0)) return true
      }
    }
    return false
  }

  getSeriesThemeColors(): readonly string[] {
    return chartSeriesPalette
  }

  /** Of a pie the colour of a slice, null while the pie stores none. */
  getSeriesColor(index: number): string | null {
    if (this.ensureChart().getType() === CHART_TYPE.PIE)
      return this.ensurePieSeries().getPieColor(index)
    return this.ensureSeries(index).getColor()
  }

  /** Which value axes the series use: -1 the first, 1 the second, 0 both, NaN without series. */
  calcAxisBias(): number {
    let onSecond = 0
    const count = this.getSeriesCount()
    this.eachSeries(series => {
      if (series.getRightAxis()) onSecond++
    })
    if (count <= 0) return Number.NaN
    if (onSecond === 0) return -1
    return onSecond === count ? 1 : 0
  }

  /** The axis of values that the horizontal one crosses: the second where all series go by it. */
  getCrossedAxis(): AxisConfig {
    return this.calcAxisBias() > 0 ? this.ensureYAxis2() : this.ensureYAxis()
  }

  /** The distances between the chart's edges and its plot area, in px or centimetres. */
  calcPlotBound(inCentimetres = false): PlotBound {
    const bound = calcPlotBound(this)
    if (!inCentimetres) return bound
    const { cm2pxMultiplier } = PLOT_STYLE
    return {
      top: bound.top / cm2pxMultiplier,
      left: bound.left / cm2pxMultiplier,
      right: bound.right / cm2pxMultiplier,
      bottom: bound.bottom / cm2pxMultiplier,
    }
  }

  getAllColors(): string[] {
    return getAllColors(this)
  }

  /** What the chart library draws in a container of this size; nothing for an unknown chart type. */
  getChartOptions(width?: number, height?: number): ChartOptions | undefined {
    return convertChart(this, width, height)
  }

  /** Only charts that can be changed have commands: `commands.ts` adds them. */
  static checkCmdName(name: unknown): boolean {
    return isCommandName(name) && isFunction(Reflect.get(ChartModel.prototype, name))
  }

  /** Runs a command; false where there is none of that name. */
  apply(name: string, args?: readonly unknown[] | null): boolean {
    const command = isCommandName(name) && Reflect.get(this, name)
    if (!isFunction(command)) return false
    Reflect.apply(command, this, args ?? [])
    return true
  }

  /** The commands that will undo a command, read before it is applied; false where there is none. */
  invert(name: string, args?: readonly unknown[] | null): CommandRecord[] | false {
    const inverse = isCommandName(name) && Reflect.get(this, inverseName(name))
    if (!isFunction(inverse)) return false
    const undo: Partial<CommandRecord> | Partial<CommandRecord>[] = Reflect.apply(
      inverse,
      this,
      args ?? [],
    )
    return [undo].flat().map(record => ({ name, ...record }))
  }

  // Charts over cells gather their data anew after this command, so it is a method to override.
  applySwitchRowColumn(value: unknown): void {
    this.ensurePlotArea().setValue('switchRowColumn', value)
  }

  /** `invert` finds it by the name of the command. */
  invertSwitchRowColumn(): Partial<CommandRecord> {
    return { args: [this.ensurePlotArea().getSwitchRowColumn(true)] }
  }

  /** Drops what the chart type has no use for, or puts the default in its place. */
  filterChartSetting(
    type: ChartType,
    barDir: BarDirection | null,
    grouping: Grouping | null,
    fillDefaults = false,
  ): ChartSetting {
    const others = fillDefaults
      ? { barDir: DEFAULT.BAR_DIR, grouping: DEFAULT.GROUPING }
      : { barDir: null, grouping: null }
    return {
      type,
      barDir: type === CHART_TYPE.BAR ? barDir : others.barDir,
      grouping: groupedTypes.has(type) ? grouping : others.grouping,
    }
  }

  getChartSetting(): ChartSetting {
    const chart = this.ensureChart()
    return this.filterChartSetting(chart.getType(), chart.getBarDir(), chart.getGrouping(), true)
  }

  /** The row of the first series. */
  get #firstRow(): number {
    return this.dataHasCat() ? 1 : 0
  }

  /** The column of the first category. */
  get #firstCol(): number {
    return this.dataHasTx() ? 1 : 0
  }
}

function listOf<T>(length: number, make: (at: number) => T): T[] {
  return Array.from({ length: Math.max(0, length) }, (_, at) => make(at))
}
