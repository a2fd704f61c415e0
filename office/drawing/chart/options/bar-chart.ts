import { colorOr } from '../colors.ts'
import type { SeriesConfig } from '../config/series.ts'
import { DIRECTION, type LabelPosition } from '../config/vocabulary.ts'
import { BELOW, BESIDE } from './axis-chart.ts'
import type { Options, PreparedSeries, ShownValue } from './converter.ts'
import { StackableChartOptionConverter } from './stackable-chart.ts'

/** Of bars narrower than a pixel only the longest is drawn: a hundred thousand would take seconds. */
export const barOptions = { type: 'bar', sampling: 'minmax' } as const

export class BarChartOptionConverter extends StackableChartOptionConverter {
  get #isUpright(): boolean {
    return this.model.ensureChart().getBarDir() === DIRECTION.COL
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
