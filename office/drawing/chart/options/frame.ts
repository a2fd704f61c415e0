import type { TitleConfig } from '../config/title.ts'
import type { ChartModel } from '../model.ts'
import { getLegendSide } from '../plot-bound.ts'
import { getFontHeight, PLOT_STYLE, type PlotBound } from '../plot-style.ts'
import { cutName } from './cut-name.ts'
import { type LegendContent, type LegendSize, measureLegend } from './legend-size.ts'
import { countLines } from './measure-lines.ts'
import { toTextOptions } from './text-style.ts'

/** How the container of a chart is divided, in px. */
export interface ChartFrame {
  readonly width: number
  readonly height: number
  /** what titles and legend keep from the edges */
  readonly padding: PlotBound
  /** the distances between the edges and the plot area */
  readonly bound: PlotBound
  readonly legend: LegendSize
}

/** A smaller chart has smaller padding, in proportion. */
const leastUsualSize = { width: 400, height: 300 }

/**
 * The model's plot bound suits a chart of usual size with short texts. Here further lines of a title
 * and a larger legend take more of the plot area, and a small chart loses less of it to padding.
 * Margins that the chart sets itself stay as they are.
 */
export function createFrame(
  model: ChartModel,
  names: LegendContent,
  width: number,
  height: number,
): ChartFrame {
  const scale = Math.min(1, width / leastUsualSize.width, height / leastUsualSize.height)
  const usual = PLOT_STYLE[model.ensureChart().getIsImported() ? 'importedPadding' : 'padding']
  const padding = ofEachSide(side => usual[side] * scale)
  const ownBound = getOwnBound(model)
  const bound = ownBound ?? getUsualBound(model, width, padding)
  const legend = measureLegend(model, names, { width, height, padding, top: bound.top })
  if (!ownBound) bound[getLegendSide(model)] += legend.growth
  return { width, height, padding, bound, legend }
}

/** The margins that the chart sets itself, which it stores in centimetres. */
function getOwnBound(model: ChartModel) {
  const layout = model.ensurePlotArea().ensureLayout()
  if (!layout.getEnabled()) return null
  const toPx = (centimetres: number | null) => (centimetres ?? 0) * PLOT_STYLE.cm2pxMultiplier
  return {
    top: toPx(layout.getTop()),
    left: toPx(layout.getLeft()),
    right: toPx(layout.getRight()),
    bottom: toPx(layout.getBottom()),
  }
}

function getUsualBound(model: ChartModel, width: number, padding: PlotBound) {
  const usual = model.calcPlotBound()
  const bound = ofEachSide(side => usual[side] - PLOT_STYLE.padding[side] + padding[side])
  const titleWidth = getTitleWidth(width, padding)
  bound.top += getFurtherLinesHeight(model.ensureChartTitle(), titleWidth)
  bound.top += getFurtherLinesHeight(model.ensureChartSubtitle(), titleWidth)
  return bound
}

export function getTitleWidth(width: number, padding: PlotBound): number {
  return width - padding.left - padding.right
}

function getFurtherLinesHeight(title: TitleConfig, width: number): number {
  if (title.getHidden()) return 0
  const style = toTextOptions(title.ensureTextStyle())
  return (countLines(cutName(title.getText()), style, width) - 1) * getFontHeight(style.fontSize)
}

function ofEachSide(pxOf: (side: keyof PlotBound) => number) {
  return {
    top: pxOf('top'),
    left: pxOf('left'),
    right: pxOf('right'),
    bottom: pxOf('bottom'),
  }
}
