import type { SeriesConfig } from '../config/series.ts'
import { DIRECTION, type LabelPosition } from '../config/vocabulary.ts'
import type { PreparedSeries } from './converter.ts'
import type { ChartFrame } from './frame.ts'
import type { ChartOptions, LabelPlace, SeriesOptions } from './library-options.ts'
import { spaceBars, toBars } from './space-bars.ts'
import { StackableChartOptionConverter } from './stackable-chart.ts'

export class BarChartOptionConverter extends StackableChartOptionConverter {
  get #isUpright(): boolean {
    return this.model.ensureChart().getBarDir() === DIRECTION.COL
  }

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    return spaceBars(super.convertPlot(frame), this.model.ensureChart())
  }

  protected override hasBars(): boolean {
    return true
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): SeriesOptions {
    return toBars(super.convertSeries(series, config), this.getBarStyle(config))
  }

  protected override get valueAxisIndex(): 'xAxisIndex' | 'yAxisIndex' {
    return this.#isUpright ? 'yAxisIndex' : 'xAxisIndex'
  }

  protected override getLabelPosition(position: LabelPosition): LabelPlace {
    return getBarLabelPosition(position, this.#isUpright)
  }
}

export function getBarLabelPosition(position: LabelPosition, isUpright: boolean): LabelPlace {
  if (position === 'inCenter') return 'inside'
  if (position === 'inBase') return isUpright ? 'insideBottom' : 'insideLeft'
  if (position === 'inEnd') return isUpright ? 'insideTop' : 'insideRight'
  return isUpright ? 'top' : 'right'
}
