import { colorOr, parseHexColor } from '../colors.ts'
import type { PlotAreaConfig } from '../config/plot-area.ts'
import type { SeriesConfig } from '../config/series.ts'
import { BLANK_AS } from '../config/vocabulary.ts'
import type { PreparedSeries } from './converter.ts'
import { markedLine } from './legend.ts'
import type { SeriesOptions } from './library-options.ts'
import { getDash } from './line-dash.ts'
import { getMarkerIcon, getMarkerStyle, getMarkerSymbol, hasMarker } from './marker.ts'
import { StackableChartOptionConverter } from './stackable-chart.ts'

export class LineChartOptionConverter extends StackableChartOptionConverter {
  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): SeriesOptions {
    const options = super.convertSeries(series, config)
    return { ...options, ...getLineOptions(config, this.model.ensurePlotArea()) }
  }

  protected override getLegendIcon(position: number): string {
    const series = this.getSeriesConfig(position)
    return this.isImported && hasMarker(series) ? markedLine : getMarkerIcon(series)
  }
}

/** What makes a series a line. */
export function getLineOptions(series: SeriesConfig, plotArea: PlotAreaConfig): SeriesOptions {
  const lineStyle = series.ensureLineStyle()
  const markerStyle = getMarkerStyle(series)
  return {
    type: 'line',
    ...getMarkerSymbol(series),
    ...(markerStyle && { itemStyle: markerStyle }),
    lineStyle: {
      // Else the line would look like its marks.
      ...(markerStyle && { color: parseHexColor(colorOr('#000000', series.getColor())) }),
      type: getDash(lineStyle.getType()),
      width: lineStyle.getWidth(),
      ...(series.getChartInfo().ensureChart().getIsImported() && { join: 'round' }),
      ...(lineStyle.getCap() === 'round' && { cap: 'round' }),
    },
    ...(series.getLineSmooth() && { smooth: true }),
    ...(plotArea.getBlankAs() === BLANK_AS.SPAN && { connectNulls: true }),
  }
}
