/*
 * Builds a bar chart, with a line chart over it where shares are plotted, out of the description
 * of a newer chart. The series are made first, with their cells filled in, because the plotting
 * step computes spacers, sums and steps from their values. That step also decides on stacking,
 * direction and replaced axes, which the plot area and the legend then follow.
 */
import type { OfficePackage } from '../../../container/office-package.ts'
import { makeElement, value } from '../../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  type XmlElement,
} from '../../../xml/xml-element.ts'
import { axisId, makeAxis, makeShareAxes } from './make-axes.ts'
import { makeAllSeries } from './make-series.ts'
import { makeTitle } from './make-title.ts'
import { type PlottedSeries, plotSeries } from './plot-series.ts'
import { makeTextLook, renamed } from './text-look.ts'

/**
 * Makes the usual `c:chartSpace` of `cx:chartSpace`, in which newer programs describe waterfalls, funnels,
 * histograms and the like: those of which nothing else is known are columns of the same data.
 * `fill` adds the values of cells where they are missing.
 */
export function makePlainChart(
  space: XmlElement,
  file: OfficePackage,
  fill: (chart: XmlElement) => XmlElement,
): XmlElement | undefined {
  const chart = childElement(space, 'cx:chart')
  const plot = childElement(chart, 'cx:plotArea')
  const described = childrenNamed(childElement(plot, 'cx:plotAreaRegion'), 'cx:series')
  const series = makeAllSeries(described, childElement(space, 'cx:chartData'), file, fill)
  const [first] = described
  // Plotting takes the first made series for granted, so a chart whose series all lack data must
  // end here.
  if (!chart || !first || !series.length) return undefined

  const plotted = plotSeries(first, { described, series })
  const isHistogram = described.some(one => descendant(one, 'cx:layoutPr', 'cx:binning'))
  const legend = childElement(chart, 'cx:legend')
  const ground = childElement(space, 'cx:spPr')
  return makeElement('c:chartSpace', {}, [
    makeElement('c:chart', {}, [
      makeTitle(childElement(chart, 'cx:title')),
      value('c:autoTitleDeleted', childElement(chart, 'cx:title') ? 0 : 1),
      makePlotArea(plotted, childrenNamed(plot, 'cx:axis'), isHistogram),
      legend && makeLegend(legend, plotted.unnamed ?? []),
      value('c:plotVisOnly', 1),
    ]),
    ground && renamed(ground, 'c:spPr'),
    makeTextLook(space),
  ])
}

function makePlotArea(
  { series, isLying = false, isStacked = false, across, up, line }: PlottedSeries,
  axes: readonly XmlElement[],
  isHistogram: boolean,
): XmlElement {
  // Stacked series overlap by 100 percent, or they would stand side by side, and the bins of a
  // histogram touch. Lying bars count from the bottom up, so their category axis is reversed to
  // have the first on top; the value axis then crosses at the far end, which puts it at the bottom
  // again. A line brings the second pair of axes.
  return makeElement('c:plotArea', {}, [
    makeElement('c:barChart', {}, [
      value('c:barDir', isLying ? 'bar' : 'col'),
      value('c:grouping', isStacked ? 'stacked' : 'clustered'),
      ...series,
      value('c:gapWidth', isHistogram ? 0 : gaps[isLying ? 'lying' : 'upright']),
      value('c:overlap', isStacked ? 100 : 0),
      value('c:axId', axisId.across),
      value('c:axId', axisId.up),
    ]),
    line &&
      makeElement('c:lineChart', {}, [
        value('c:grouping', 'standard'),
        line,
        value('c:axId', axisId.acrossShares),
        value('c:axId', axisId.shares),
      ]),
    makeAxis('c:catAx', across ?? axes[0], {
      id: axisId.across,
      crossed: axisId.up,
      isReversed: isLying,
    }),
    makeAxis('c:valAx', up ?? axes[1], {
      id: axisId.up,
      crossed: axisId.across,
      isAtEnd: isLying,
    }),
    ...(line ? makeShareAxes() : []),
  ])
}

function makeLegend(legend: XmlElement, unnamed: readonly number[]): XmlElement {
  // Each place in `unnamed` gets a deleted entry, as for the spacer of a funnel, which is drawn
  // but should not be named. Without a position the legend stands at the right.
  return makeElement('c:legend', {}, [
    value('c:legendPos', legend.attributes.pos ?? 'r'),
    makeTextLook(legend),
    ...unnamed.map(at =>
      makeElement('c:legendEntry', {}, [value('c:idx', at), value('c:delete', 1)]),
    ),
  ])
}

/** between two bars, in percent of their width */
const gaps = { lying: 10, upright: 50 } as const
