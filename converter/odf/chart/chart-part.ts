/*
 * Turns a chart element into a `c:chartSpace` tree. One `ChartPlot` and one `ChartCells` are made
 * for the chart and handed down, so the title, series and axes read the same plot and cells. The
 * plot area is built from its series groups and axes, and the ground and text look of the whole
 * chart close the tree.
 */
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { ChartAxes } from './chart-axes.ts'
import { ChartCells } from './chart-cells.ts'
import { makePlotLayout } from './chart-layout.ts'
import { makeLegend } from './chart-legend.ts'
import { makeGround } from './chart-look.ts'
import { ChartPlot } from './chart-plot.ts'
import { makeTextLook } from './chart-text.ts'
import { makeChartTitle } from './chart-title.ts'
import { makeGroups } from './series-groups.ts'

/** of the whole chart, and of what stands behind its bars */
const usualGround: Properties = new Map([
  ['draw:fill-color', '#ffffff'],
  ['draw:stroke', 'none'],
])

/** What a line does where there is no value, by `chart:treat-empty-cells`. */
const blanks: ReadonlyMap<string | undefined, string> = new Map([
  ['use-zero', 'zero'],
  ['ignore', 'span'],
])

/** Writes `chart:chart` as the part of a modern chart (`c:chartSpace`). */
export function makeChartPart(
  chart: XmlElement,
  styles: OdfStyles,
  parts: DrawingParts,
): XmlElement {
  const plot = new ChartPlot(chart, styles)
  const cells = new ChartCells(chart)
  const look = plot.lookOf(chart)
  const title = childElement(chart, 'chart:title')
  const legend = childElement(chart, 'chart:legend')
  // The plot area's setting wins over the chart's. A missing or unlisted value ends as `gap`, so a
  // line breaks there.
  const blank =
    plot.lookOf(plot.area).get('chart:treat-empty-cells') ?? look.get('chart:treat-empty-cells')
  // Children stand in the order the schema of `c:chartSpace` asks for. Without a title,
  // `c:autoTitleDeleted` is 1, since readers may otherwise make one from the name of a lone
  // series.
  return makeElement('c:chartSpace', {}, [
    makeElement('c:chart', {}, [
      title && makeChartTitle(title, styles, cells),
      value('c:autoTitleDeleted', title ? 0 : 1),
      makePlotArea(plot, cells, parts),
      legend && makeLegend(legend, plot, parts),
      value('c:plotVisOnly', look.get('chart:include-hidden-cells') === 'false' ? 1 : 0),
      value('c:dispBlanksAs', blanks.get(blank) ?? 'gap'),
    ]),
    makeGround(chart, styles, parts, usualGround),
    makeTextLook(look, styles),
  ])
}

function makePlotArea(plot: ChartPlot, cells: ChartCells, parts: DrawingParts): XmlElement {
  const axes = new ChartAxes(plot, cells)
  // The axes are set up first because the series need their category format, yet the groups must
  // stand before the axes in `c:plotArea`.
  const content = [...makeGroups(plot, cells, parts, axes.categoryFormat), ...axes.write()]
  // Pies have no place between axes and no wall behind it, though files describe them.
  if (plot.isRound) return makeElement('c:plotArea', {}, content)
  const wall = childElement(plot.area, 'chart:wall')
  return makeElement('c:plotArea', {}, [
    makePlotLayout(plot),
    ...content,
    makeGround(wall, plot.styles, parts, usualGround),
  ])
}
