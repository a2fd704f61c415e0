import type { OfficePackage } from '../../../container/office-package.ts'
import { readFlag } from '../../../drawing/read-values.ts'
import { makeElement, value } from '../../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  ownText,
  type XmlElement,
} from '../../../xml/xml-element.ts'
import { makeFunnel } from './funnel.ts'
import { makeAllSeries } from './make-series.ts'
import { makePareto } from './pareto.ts'
import { findTextLook, makeTextLook, renamed } from './text-look.ts'
import { makeWaterfall } from './waterfall.ts'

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
  return makeElement('c:legend', {}, [
    value('c:legendPos', legend.attributes.pos ?? 'r'),
    makeTextLook(legend),
    ...unnamed.map(at =>
      makeElement('c:legendEntry', {}, [value('c:idx', at), value('c:delete', 1)]),
    ),
  ])
}

/** By which columns, lines and axes name each other */
const axisId = { across: 1, up: 2, acrossShares: 3, shares: 4 } as const

/** between two bars, in percent of their width */
const gaps = { lying: 10, upright: 50 } as const

/** What is drawn instead of the series of a newer chart. */
interface PlottedSeries {
  readonly series: readonly XmlElement[]
  readonly isLying?: boolean
  readonly isStacked?: boolean
  /** a `cx:axis` in place of the chart's own */
  readonly across?: XmlElement
  readonly up?: XmlElement
  /** for shares, which have an axis of their own */
  readonly line?: XmlElement
  /** the places of those that the legend leaves out */
  readonly unnamed?: readonly number[]
}

/** `described` are the `cx:series`, of which `first` is the first, and `series` the `c:ser` made of them. */
function plotSeries(
  first: XmlElement,
  {
    described,
    series,
  }: { readonly described: readonly XmlElement[]; readonly series: readonly XmlElement[] },
): PlottedSeries {
  const shares = described.find(({ attributes }) => attributes.layoutId === 'paretoLine')
  if (shares) {
    const look = childElement(shares, 'cx:spPr')
    const { columns, line } = makePareto(series[0]!, look && renamed(look, 'c:spPr'))
    return { series: [columns], line, unnamed: [1] }
  }
  switch (first.attributes.layoutId) {
    case 'waterfall':
      return { ...makeWaterfall(first, series[0]!), isStacked: true }
    case 'funnel': {
      const { series: stacks, longest } = makeFunnel(series[0]!)
      const scale = makeElement('cx:valScaling', { min: 0, max: longest || undefined })
      const up = makeElement('cx:axis', { hidden: 1 }, [scale])
      return { series: stacks, isLying: true, isStacked: true, up, unnamed: [0] }
    }
    case 'regionMap': {
      // A map has no axes that say whether they are shown: here they are, for the names of the countries.
      const axis = makeElement('cx:axis')
      return { series, isLying: true, across: axis, up: axis }
    }
    default:
      return { series }
  }
}

/** They run from 0 to 100 % at the other side. */
const makeShareAxes = (): XmlElement[] => [
  makeElement('c:catAx', {}, [
    value('c:axId', axisId.acrossShares),
    value('c:delete', 1),
    value('c:crossAx', axisId.shares),
  ]),
  makeElement('c:valAx', {}, [
    value('c:axId', axisId.shares),
    makeElement('c:scaling', {}, [value('c:max', 1), value('c:min', 0)]),
    value('c:delete', 0),
    makeElement('c:numFmt', { formatCode: '0%', sourceLinked: 0 }),
    value('c:majorTickMark', 'none'),
    value('c:crossAx', axisId.acrossShares),
    value('c:crosses', 'max'),
  ]),
]

function makeTitle(title: XmlElement | undefined): XmlElement | undefined {
  if (!title) return undefined
  const rich = descendant(title, 'cx:tx', 'cx:rich')
  const text = descendant(title, 'cx:tx', 'cx:txData', 'cx:v')
  const look = findTextLook(title)
  const words =
    text &&
    makeElement('a:p', {}, [
      makeElement('a:r', {}, [look, makeElement('a:t', {}, [ownText(text)])]),
    ])
  const body = rich ? renamed(rich, 'c:rich') : words && makeElement('c:rich', {}, [words])
  return makeElement('c:title', {}, [body && makeElement('c:tx', {}, [body]), makeTextLook(title)])
}

function makeAxis(
  name: string,
  axis: XmlElement | undefined,
  place: {
    readonly id: number
    readonly crossed: number
    readonly isReversed?: boolean
    /** It stands at the end of the other one. */
    readonly isAtEnd?: boolean
  },
): XmlElement {
  const isHidden = !axis || readFlag(axis.attributes.hidden)
  const scale = childElement(axis, 'cx:valScaling')?.attributes
  const format = childElement(axis, 'cx:numFmt')
  const hasLines = childElement(axis, 'cx:majorGridlines') !== undefined
  return makeElement(name, {}, [
    value('c:axId', place.id),
    makeElement('c:scaling', {}, [
      value('c:orientation', place.isReversed ? 'maxMin' : 'minMax'),
      ...(['max', 'min'] as const).map(end =>
        scale?.[end] && scale[end] !== 'auto' ? value(`c:${end}`, scale[end]) : undefined,
      ),
    ]),
    value('c:delete', isHidden ? 1 : 0),
    hasLines ? makeElement('c:majorGridlines') : undefined,
    makeTitle(childElement(axis, 'cx:title')),
    format && renamed(format, 'c:numFmt'),
    makeTextLook(axis),
    value('c:majorTickMark', 'none'),
    // Names stand below all columns, also those below zero.
    value('c:tickLblPos', name === 'c:catAx' ? 'low' : 'nextTo'),
    value('c:crossAx', place.crossed),
    value('c:crosses', place.isAtEnd ? 'max' : 'autoZero'),
  ])
}
