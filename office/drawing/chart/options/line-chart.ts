import type { PlotAreaConfig } from '../config/plot-area.ts'
import type { SeriesConfig } from '../config/series.ts'
import { BLANK_AS } from '../config/vocabulary.ts'
import type { Options, PreparedSeries } from './converter.ts'
import { getDash } from './line-dash.ts'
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
  return {
    type: 'line',
    ...getMarkerSymbol(series),
    lineStyle: {
      type: getDash(lineStyle.getType()),
      width: lineStyle.getWidth(),
      ...(series.getChartInfo().ensureChart().getIsImported() && { join: 'round' }),
      ...(lineStyle.getCap() === 'round' && { cap: 'round' }),
    },
    ...(series.getLineSmooth() && { smooth: true }),
    ...(plotArea.getBlankAs() === BLANK_AS.SPAN && { connectNulls: true }),
  }
}
