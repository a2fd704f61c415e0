import type { SeriesConfig } from '../config/series.ts'
import type { PreparedSeries } from './drawn-data.ts'
import { getBorder } from './filling.ts'
import type { SeriesOptions } from './library-options.ts'
import { LineChartOptionConverter } from './line-chart.ts'
import { getMarkerIcon } from './marker.ts'

export class AreaChartOptionConverter extends LineChartOptionConverter {
  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): SeriesOptions {
    return { ...super.convertSeries(series, config), ...getAreaOptions(config) }
  }

  /** The line above an area may be hidden. */
  protected override getLegendIcon(position: number): string {
    return getMarkerIcon(this.getSeriesConfig(position))
  }
}

/**
 * What fills the room below a line. Where the area has a border, that is drawn in the place of the line, whose own look
 * no longer counts.
 */
export function getAreaOptions(series: SeriesConfig): SeriesOptions {
  const { borderColor, borderWidth } = getBorder(series)
  return {
    areaStyle: { opacity: series.getAreaOpacity() },
    ...(borderWidth !== undefined && { lineStyle: { color: borderColor, width: borderWidth } }),
  }
}
