import { clamp } from 'es-toolkit'
import { colorOr } from '../colors.ts'
import type { ChartConfig } from '../config/chart.ts'
import type { SeriesConfig } from '../config/series.ts'
import { DIRECTION, type LabelPosition } from '../config/vocabulary.ts'
import { isNumber } from '../values.ts'
import { BELOW, BESIDE } from './axis-chart.ts'
import type { ChartOptions, Options, PreparedSeries, ShownValue } from './converter.ts'
import type { ChartFrame } from './frame.ts'
import { StackableChartOptionConverter } from './stackable-chart.ts'

/** Of bars narrower than a pixel only the longest is drawn: a hundred thousand would take seconds. */
export const barOptions = { type: 'bar', sampling: 'minmax' } as const

export class BarChartOptionConverter extends StackableChartOptionConverter {
  get #isUpright(): boolean {
    return this.model.ensureChart().getBarDir() === DIRECTION.COL
  }

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    return spaceBars(super.convertPlot(frame), this.model.ensureChart())
  }

  protected override convertAxes(): { xAxis: unknown; yAxis: unknown } {
    if (this.#isUpright) return super.convertAxes()
    return { xAxis: this.convertValueAxes(BELOW), yAxis: this.convertCategoryAxis(BESIDE) }
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): Options {
    return { ...super.convertSeries(series, config), ...barOptions, ...this.#colorPoints(config) }
  }

  #colorPoints(config: SeriesConfig): Options {
    const colors = config.getPointColors()
    if (!Array.isArray(colors)) return {}
    const colorAt = ({ dataIndex }: ShownValue) =>
      colorOr(this.getColor(config.index), colors[this.categoryIndexes[dataIndex]!])
    return { itemStyle: { color: colorAt } }
  }

  protected override get valueAxisIndex(): 'xAxisIndex' | 'yAxisIndex' {
    return this.#isUpright ? 'yAxisIndex' : 'xAxisIndex'
  }

  protected override getLabelPosition(position: LabelPosition): string {
    return getBarLabelPosition(position, this.#isUpright)
  }
}

export function getBarLabelPosition(position: LabelPosition, isUpright: boolean): string {
  if (position === 'inCenter') return 'inside'
  if (position === 'inBase') return isUpright ? 'insideBottom' : 'insideLeft'
  if (position === 'inEnd') return isUpright ? 'insideTop' : 'insideRight'
  return isUpright ? 'top' : 'right'
}

/**
 * Gives the bars their widths, where the chart says something of them. It counts its gaps in widths of a
 * bar, while the chart library counts the one between two categories in their distance.
 */
export function spaceBars(plot: ChartOptions, chart: ChartConfig): ChartOptions {
  const gapWidth = chart.getGapWidth()
  if (!isNumber(gapWidth)) return plot
  const gap = clamp(gapWidth, 0, 500)
  const overlap = clamp(Number(chart.getOverlap()) || 0, -100, 100)
  const isBar = ({ type }: Options) => type === barOptions.type
  const count = new Set(plot.series.filter(isBar).map(({ stack }, at) => stack ?? at)).size
  const bars = count * 100 - (count - 1) * overlap
  const spacing = { barGap: `${-overlap}%`, barCategoryGap: `${(100 * gap) / (bars + gap)}%` }
  return { ...plot, series: plot.series.map(one => (isBar(one) ? { ...one, ...spacing } : one)) }
}
