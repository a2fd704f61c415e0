import type { SeriesConfig } from '../config/series.ts'
import type { Options, PreparedSeries } from './converter.ts'
import { LineChartOptionConverter } from './line-chart.ts'

export class AreaChartOptionConverter extends LineChartOptionConverter {
  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): Options {
    const options = super.convertSeries(series, config)
    return { ...options, areaStyle: { opacity: config.getAreaOpacity() } }
  }
}
