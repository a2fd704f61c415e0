import { ChartedTable } from './charted-table.ts'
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
import { convertChart } from './options/convert-chart.ts'
import type { ChartOptions } from './options/library-options.ts'
import { calcPlotBound } from './plot-bound.ts'
import { PLOT_STYLE, type PlotBound } from './plot-style.ts'
import { isFunction, isNumber } from './values.ts'

/** The axis by whose number format a value is shown: "y1" is the first axis of values, which commands call "y". */
export type FormatAxis = 'x' | 'y1' | 'y2'

const drawnTypes: ReadonlySet<string> = new Set(Object.values(CHART_TYPE))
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

/** A chart: what it is set to and its data, with the commands that change it. */
export class ChartModel extends ChartedTable {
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

  /** Whether there is a number to draw: for a pie, a positive one in its only series. */
  isDrawable(): boolean {
    const type = this.ensureChart().getType()
    if (!drawnTypes.has(type)) return false
    const isPie = type === CHART_TYPE.PIE
    const firstRow = this.firstRow
    const rowEnd = isPie ? Math.min(firstRow + 1, this.getDataRowNumber()) : this.getDataRowNumber()
    const colEnd = this.getDataColNumber()
    for (let row = firstRow; row < rowEnd; row++) {
      for (let col = this.firstCol; col < colEnd; col++) {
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
}
