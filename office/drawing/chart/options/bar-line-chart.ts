/*
 * Turns a chart that mixes bars, lines and areas into library options. The inherited conversion
 * builds the series through `convertSeries`, and `arrangeSeries` then works on the finished plot
 * as a whole. The type of a series is read in two ways: with `true` where it decides what is
 * drawn, without it for labels and legend icons.
 */
import { hasUprightBars } from '../config/chart.ts'
import type { SeriesConfig } from '../config/series.ts'
import { CHART_TYPE, type LabelPosition } from '../config/vocabulary.ts'
import type { FormatAxis } from '../model.ts'
import { getAreaOptions } from './area-chart.ts'
import { arrangeSeries } from './arrange-series.ts'
import { AxisChartOptionConverter } from './axis-chart.ts'
import { getBarLabelPosition } from './bar-chart.ts'
import { toBars } from './bar-groups.ts'
import type { PreparedSeries } from './drawn-data.ts'
import type { ChartFrame } from './frame.ts'
import type { ChartOptions, LabelPlace, SeriesOptions } from './library-options.ts'
import { getLineOptions } from './line-chart.ts'
import { getValueAxis } from './series-labels.ts'
import { fillStackGaps } from './stackable-chart.ts'

/**
 * Bars and lines in one chart. The command that makes one stores a type for the bars alone, so a series without a type
 * is drawn as a line. Its label and its legend entry follow the default type all the same, which is the bar.
 */
export class BarLineChartOptionConverter extends AxisChartOptionConverter {
  protected override convertPlot(frame: ChartFrame): ChartOptions {
    return arrangeSeries(super.convertPlot(frame), this.model.ensureChart())
  }

  /**
   * Where the habits lay no lines, values run upwards even if the chart's bars lie. Otherwise the
   * bars decide for the lines too.
   */
  get #isUpright(): boolean {
    return !this.habits.laysLines || hasUprightBars(this.model.ensureChart())
  }

  protected override get valueAxisIndex(): 'xAxisIndex' | 'yAxisIndex' {
    return this.#isUpright ? 'yAxisIndex' : 'xAxisIndex'
  }

  /**
   * Series without a stored type don't count here, since they are drawn as lines.
   */
  protected override hasBars(key: FormatAxis): boolean {
    const configs = this.series.map((_, position) => this.getSeriesConfig(position))
    return configs.some(one => one.getType(true) === CHART_TYPE.BAR && getValueAxis(one) === key)
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): SeriesOptions {
    const type = config.getType(true)
    // The name holds type and axis, so stacked bars never pile onto lines, nor one axis onto the
    // other.
    const stack = `${type} ${config.getRightAxis()}`
    const options = {
      ...super.convertSeries(series, config),
      ...(config.getStacked() && { stack, data: fillStackGaps(series.data) }),
    }
    if (type === CHART_TYPE.BAR) return toBars(options, this.getBarStyle(config))
    // Later spreads win: line settings replace shared ones of the same key, and area settings
    // replace both.
    const line = { ...options, ...getLineOptions(config, this.model.ensurePlotArea()) }
    return type === CHART_TYPE.AREA
      ? { ...line, ...getAreaOptions(config) }
      : this.colorMarks(line, config)
  }

  protected override getLabelPosition(position: LabelPosition, config: SeriesConfig): LabelPlace {
    if (config.getType() !== CHART_TYPE.BAR) return super.getLabelPosition(position, config)
    return getBarLabelPosition(position, hasUprightBars(this.model.ensureChart()))
  }

  protected override getLegendIcon(position: number): string {
    const series = this.getSeriesConfig(position)
    return series.getType() === CHART_TYPE.LINE ? this.habits.legend.lineIcon(series) : 'rect'
  }
}
