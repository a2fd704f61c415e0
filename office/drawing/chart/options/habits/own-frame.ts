import type { Size } from '#common/size.ts'
import type { TitleConfig } from '../../config/title.ts'
import type { ChartModel } from '../../model.ts'
import { getLegendSide } from '../../plot-bound.ts'
import { getFontHeight, PLOT_STYLE, type PlotBound } from '../../plot-style.ts'
import {
  type ChartFrame,
  countTitleLines,
  getStoredBound,
  getTitleWidth,
  leastUsualSize,
  ofEachSide,
  scalePadding,
} from '../frame.ts'
import { type LegendContent, largestColumnShare, measureLegend } from '../legend-size.ts'
import { toTextOptions } from '../text-options.ts'

/** Beside the plot area of a small chart, the least width of a legend, as a share of the chart's width. */
const leastColumnShare = PLOT_STYLE.legendWidth / leastUsualSize.width

/**
 * The model's plot bound suits a chart of usual size with short texts. Here further lines of a title
 * and a larger legend take more of the plot area, and a small chart loses less of it to padding.
 * Margins that the chart sets itself stay as they are.
 */
export function createOwnFrame(model: ChartModel, listed: LegendContent, size: Size): ChartFrame {
  const padding = scalePadding(PLOT_STYLE.padding, size)
  const stored = getStoredBound(model)
  const usual = stored ?? getUsualBound(model, size.width, padding)
  const { legendWidth } = PLOT_STYLE
  const legend = measureLegend(model, listed, {
    ...size,
    padding,
    top: usual.top,
    leastColumn: Math.min(legendWidth, size.width * leastColumnShare),
    mostColumn: Math.max(legendWidth, size.width * largestColumnShare),
  })
  const side = getLegendSide(model)
  const bound = stored ?? { ...usual, [side]: usual[side] + legend.growth }
  const isInner = stored !== undefined && model.ensurePlotArea().ensureLayout().getIsInner()
  return { ...size, padding, bound, legend, isInner }
}

function getUsualBound(model: ChartModel, width: number, padding: PlotBound): PlotBound {
  const usual = model.calcPlotBound()
  const bound = ofEachSide(side => usual[side] - PLOT_STYLE.padding[side] + padding[side])
  const titleWidth = getTitleWidth(width, padding)
  const titles = [model.ensureChartTitle(), model.ensureChartSubtitle()]
  const further = titles.reduce((sum, title) => sum + getFurtherLinesHeight(title, titleWidth), 0)
  return { ...bound, top: bound.top + further }
}

function getFurtherLinesHeight(title: TitleConfig, width: number): number {
  if (title.getHidden()) return 0
  const { fontSize } = toTextOptions(title.ensureTextStyle())
  return (countTitleLines(title, width) - 1) * getFontHeight(fontSize)
}
