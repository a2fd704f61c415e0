import type { TitleConfig } from './config/title.ts'
import { LEGEND_POSITION } from './config/vocabulary.ts'
import type { ChartModel } from './model.ts'
import { getFontHeight, PLOT_STYLE, type PlotBound } from './plot-style.ts'
import { isEmpty } from './values.ts'

/** What titles and legend leave around the plot area, in px. A hidden title keeps its room. */
export function calcPlotBound(model: ChartModel): PlotBound {
  const { padding, titleGap, plotGap, legendWidth } = PLOT_STYLE
  const fontSize = model.ensureGlobalTextStyle().getFontSize()
  const heightOf = (title: TitleConfig) =>
    isEmpty(title.getText()) ? 0 : getFontHeight(title.ensureTextStyle().getFontSize() || fontSize)

  const titleHeight = heightOf(model.ensureChartTitle())
  const subtitleHeight = heightOf(model.ensureChartSubtitle())
  let { top, bottom, left, right }: PlotBound = padding
  top += titleHeight + subtitleHeight + (titleHeight && subtitleHeight ? titleGap : 0)

  const legend = model.ensureChartLegend()
  if (!legend.getHidden()) {
    const legendHeight = getFontHeight(legend.ensureTextStyle().getFontSize() || fontSize) + plotGap
    const position = legend.getPosition()
    if (position === LEGEND_POSITION.TOP) top += legendHeight
    else if (position === LEGEND_POSITION.BOTTOM) bottom += legendHeight
    else if (position === LEGEND_POSITION.LEFT) left += legendWidth
    else right += legendWidth
  }
  return { top: top + plotGap, left: left + plotGap, right: right + plotGap, bottom }
}
