import type { PlotAreaConfig } from '../config/plot-area.ts'
import type { SeriesConfig } from '../config/series.ts'
import { BLANK_AS, LINE_DASH } from '../config/vocabulary.ts'
import type { Options, PreparedSeries } from './converter.ts'
import { getMarkerIcon, getMarkerSymbol } from './marker.ts'
import { StackableChartOptionConverter } from './stackable-chart.ts'

export class LineChartOptionConverter extends StackableChartOptionConverter {
  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): Options {
    const options = super.convertSeries(series, config)
    return { ...options, ...getLineOptions(config, this.model.ensurePlotArea()) }
  }

  protected override getLegendIcon(position: number): string {
    return getMarkerIcon(this.getSeriesConfig(position))
  }
}

/** What makes a series a line. */
export function getLineOptions(series: SeriesConfig, plotArea: PlotAreaConfig): Options {
  const lineStyle = series.ensureLineStyle()
  const dash = lineStyle.getType()
  const type = dash === LINE_DASH.DOT ? 'dotted' : dash === LINE_DASH.DASH ? 'dashed' : 'solid'
  return {
    type: 'line',
    ...getMarkerSymbol(series),
    lineStyle: { type, width: lineStyle.getWidth() },
    ...(series.getLineSmooth() && { smooth: true }),
    ...(plotArea.getBlankAs() === BLANK_AS.SPAN && { connectNulls: true }),
  }
}
