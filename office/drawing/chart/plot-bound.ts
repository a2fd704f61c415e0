/*
 * Adds up the px taken on each side of the plot area: the fixed padding, the titles at the top,
 * the legend on the side that `getLegendSide` names, and a gap.
 */
import type { TitleConfig } from './config/title.ts'
import { LEGEND_POSITION } from './config/vocabulary.ts'
import type { ChartModel } from './model.ts'
import { getFontHeight, PLOT_STYLE, type PlotBound } from './plot-style.ts'
import { isEmpty } from './values.ts'

/** What titles and legend leave around the plot area, in px. A hidden title keeps its room. */
export function calcPlotBound(model: ChartModel): PlotBound {
  const { padding, titleGap, plotGap, legendWidth } = PLOT_STYLE
  const fontSize = model.ensureGlobalTextStyle().getFontSize()
  // A size that is missing or 0 falls back to the global text style: letters of 10 px take 14 px.
  const heightOf = (title: TitleConfig) =>
    isEmpty(title.getText()) ? 0 : getFontHeight(title.ensureTextStyle().getFontSize() || fontSize)

  const titleHeight = heightOf(model.ensureChartTitle())
  const subtitleHeight = heightOf(model.ensureChartSubtitle())
  // A copy, as the sums below would otherwise change the shared `PLOT_STYLE`.
  const bound: Record<keyof PlotBound, number> = { ...padding }
  bound.top += titleHeight + subtitleHeight + (titleHeight && subtitleHeight ? titleGap : 0)

  const legend = model.ensureChartLegend()
  if (!legend.getHidden()) {
    const side = getLegendSide(model)
    const legendFontSize = legend.ensureTextStyle().getFontSize() || fontSize
    const isRow = side === 'top' || side === 'bottom'
    // A row with letters of 10 px adds 14 + 12 = 26 px.
    bound[side] += isRow ? getFontHeight(legendFontSize) + plotGap : legendWidth
  }
  const { top, left, right, bottom } = bound
  // At the bottom only a legend has a gap, which is in its height above.
  return { top: top + plotGap, left: left + plotGap, right: right + plotGap, bottom }
}

/**
 * Any position other than top, bottom and left counts as right, a missing one too.
 */
export function getLegendSide(model: ChartModel): keyof PlotBound {
  const position = model.ensureChartLegend().getPosition()
  if (position === LEGEND_POSITION.TOP) return 'top'
  if (position === LEGEND_POSITION.BOTTOM) return 'bottom'
  return position === LEGEND_POSITION.LEFT ? 'left' : 'right'
}
