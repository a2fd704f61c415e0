import type { OfficePackage } from '../../../container/office-package.ts'
import { childValue } from '../../../drawing/chart/child-values.ts'
import { readLabels, readNumbers } from '../../../drawing/chart/read-cache.ts'
import { readFlag, readInteger } from '../../../drawing/read-values.ts'
import { makeElement, value } from '../../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  ownText,
  type XmlElement,
} from '../../../xml/xml-element.ts'
import { readWorkbook } from '../../read-workbook.ts'
import { makeFunnel } from './funnel.ts'
import { countBins } from './histogram-bins.ts'
import { makeName, makeNames, makeNumbers, makePoint } from './literals.ts'
import { makePareto } from './pareto.ts'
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

  const plotted = plotSeries(first, series, described)
  const isHistogram = described.some(one => descendant(one, 'cx:layoutPr', 'cx:binning'))
  const { isLying = false, isStacked = false, across, up, line, unnamed = [] } = plotted
  const axes = childrenNamed(plot, 'cx:axis')
  const legend = childElement(chart, 'cx:legend')
  const ground = childElement(space, 'cx:spPr')
  return makeElement('c:chartSpace', {}, [
    makeElement('c:chart', {}, [
      makeTitle(childElement(chart, 'cx:title')),
      value('c:autoTitleDeleted', childElement(chart, 'cx:title') ? 0 : 1),
      makeElement('c:plotArea', {}, [
        makeElement('c:barChart', {}, [
          value('c:barDir', isLying ? 'bar' : 'col'),
          value('c:grouping', isStacked ? 'stacked' : 'clustered'),
          ...plotted.series,
          value('c:gapWidth', isHistogram ? 0 : gaps[isLying ? 'lying' : 'upright']),
          value('c:overlap', isStacked ? 100 : 0),
          value('c:axId', 1),
          value('c:axId', 2),
        ]),
        line &&
          makeElement('c:lineChart', {}, [
            value('c:grouping', 'standard'),
            line,
            value('c:axId', 3),
            value('c:axId', 4),
          ]),
        makeAxis('c:catAx', across ?? axes[0], { id: 1, crossed: 2, isReversed: isLying }),
        makeAxis('c:valAx', up ?? axes[1], { id: 2, crossed: 1, isAtEnd: isLying }),
        ...(line ? makeShareAxes() : []),
      ]),
      legend &&
        makeElement('c:legend', {}, [
          value('c:legendPos', legend.attributes.pos ?? 'r'),
          makeTextLook(legend),
          ...unnamed.map(at =>
            makeElement('c:legendEntry', {}, [value('c:idx', at), value('c:delete', 1)]),
          ),
        ]),
      value('c:plotVisOnly', 1),
    ]),
    ground && renamed(ground, 'c:spPr'),
    makeTextLook(space),
  ])
}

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

function plotSeries(
  first: XmlElement,
  series: readonly XmlElement[],
  described: readonly XmlElement[],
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
      // Countries have names on a map, though no axis.
      const axis = makeElement('cx:axis')
      return { series, isLying: true, across: axis, up: axis }
    }
    default:
      return { series }
  }
}

/** They run from 0 to 100 % at the other side. */
const makeShareAxes = (): XmlElement[] => [
  makeElement('c:catAx', {}, [value('c:axId', 3), value('c:delete', 1), value('c:crossAx', 4)]),
  makeElement('c:valAx', {}, [
    value('c:axId', 4),
    makeElement('c:scaling', {}, [value('c:max', 1), value('c:min', 0)]),
    value('c:delete', 0),
    makeElement('c:numFmt', { formatCode: '0%', sourceLinked: 0 }),
    value('c:majorTickMark', 'none'),
    value('c:crossAx', 3),
    value('c:crosses', 'max'),
  ]),
]

const renamed = (element: XmlElement, name: string): XmlElement => ({ ...element, name })

type CellsOf = (formula: string) => string

/** The cells of such charts go by names that nobody sees, such as "_xlchart.v1.0". */
function readHiddenNames(file: OfficePackage): CellsOf {
  const workbook = file.readXml(file.mainPart)
  const names = workbook ? readWorkbook(file, workbook).names : []
  const formulas = new Map(names.map(({ name, formula }) => [name, formula]))
  return formula => formulas.get(formula) ?? formula
}

function makeAllSeries(
  described: readonly XmlElement[],
  data: XmlElement | undefined,
  file: OfficePackage,
  fill: (chart: XmlElement) => XmlElement,
): XmlElement[] {
  const dataById = new Map(childrenNamed(data, 'cx:data').map(one => [one.attributes.id, one]))
  const cellsOf = readHiddenNames(file)
  return described.flatMap(one => {
    const own = dataById.get(childValue(one, 'cx:dataId'))
    if (!own) return []
    const filled = fill(makeSeries(one, own, cellsOf))
    const binning = descendant(one, 'cx:layoutPr', 'cx:binning')
    return binning ? makeBins(filled, binning) : filled
  })
}

function makeSeries(series: XmlElement, data: XmlElement, cellsOf: CellsOf): XmlElement {
  const sizes = childrenNamed(data, 'cx:numDim')
  const values = sizes.find(({ attributes }) => attributes.type !== 'colorStr') ?? sizes[0]
  const labels = childElement(data, 'cx:strDim')
  const name = descendant(series, 'cx:tx', 'cx:txData')
  const look = childElement(series, 'cx:spPr')
  const shown = childElement(series, 'cx:dataLabels')
  const visible = childElement(shown, 'cx:visibility')?.attributes
  return makeElement('c:ser', {}, [
    name &&
      makeElement('c:tx', {}, [
        makeReference('c:strRef', name, cellsOf, childElement(name, 'cx:v')),
      ]),
    look && renamed(look, 'c:spPr'),
    ...childrenNamed(series, 'cx:dataPt').map(({ attributes, children }) =>
      makeElement('c:dPt', {}, [
        value('c:idx', attributes.idx ?? 0),
        ...children.map(child => (typeof child === 'string' ? child : renamed(child, 'c:spPr'))),
      ]),
    ),
    shown &&
      makeElement('c:dLbls', {}, [
        makeTextLook(shown),
        value('c:showVal', readFlag(visible?.value ?? '1') ? 1 : 0),
        value('c:showCatName', readFlag(visible?.categoryName) ? 1 : 0),
        value('c:showSerName', readFlag(visible?.seriesName) ? 1 : 0),
      ]),
    labels && makeElement('c:cat', {}, [makeReference('c:strRef', labels, cellsOf)]),
    values && makeElement('c:val', {}, [makeReference('c:numRef', values, cellsOf)]),
  ])
}

/** `single` is a value that stands for itself. */
function makeReference(
  name: 'c:strRef' | 'c:numRef',
  dimension: XmlElement,
  cellsOf: CellsOf,
  single?: XmlElement,
): XmlElement {
  const formula = childElement(dimension, 'cx:f')
  const level = childElement(dimension, 'cx:lvl')
  const points = single
    ? [makePoint(0, ownText(single))]
    : childrenNamed(level, 'cx:pt').map(point =>
        makePoint(readInteger(point.attributes.idx), ownText(point)),
      )
  const cells = formula && lastColumn(cellsOf(ownText(formula)))
  return makeElement(name, {}, [
    cells ? makeElement('c:f', {}, [cells]) : undefined,
    points.length
      ? makeElement(name === 'c:strRef' ? 'c:strCache' : 'c:numCache', {}, [
          value('c:ptCount', level?.attributes.ptCount ?? points.length),
          ...points,
        ])
      : undefined,
  ])
}

/** Of labels in several columns the last has those of single values. */
const lastColumn = (cells: string): string =>
  cells.replace(
    /\$?[A-Z]{1,3}(\$?\d{1,7}):(\$?[A-Z]{1,3})(\$?\d{1,7})$/,
    (all, top, column, bottom) => (top === bottom ? all : `${column}${top}:${column}${bottom}`),
  )

/** A histogram: how many values lie between two ends each. No cells have that. */
function makeBins(series: XmlElement, binning: XmlElement): XmlElement {
  const values = readNumbers(childElement(series, 'c:val')).filter(value => value !== null)
  const bins = countBins(values, binning)
  const [name] = readLabels(childElement(series, 'c:tx'))
  const own = new Set(['c:tx', 'c:cat', 'c:val', 'c:dPt'])
  return makeElement('c:ser', {}, [
    name ? makeName(name) : undefined,
    ...elements(series).filter(child => !own.has(child.name)),
    makeNames(bins.map(bin => bin.name)),
    makeNumbers(bins.map(({ count }) => count)),
  ])
}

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

function makeTextLook(parent: XmlElement | undefined): XmlElement | undefined {
  const look = findTextLook(parent)
  const run = look && makeElement('a:r', {}, [look])
  return run && makeElement('c:txPr', {}, [makeElement('a:p', {}, [run])])
}

/** Newer charts describe their texts by the end of an empty paragraph, or by words that nobody sees. */
function findTextLook(parent: XmlElement | undefined): XmlElement | undefined {
  const paragraph = descendant(parent, 'cx:txPr', 'a:p')
  const look = childElement(paragraph, 'a:endParaRPr') ?? descendant(paragraph, 'a:r', 'a:rPr')
  return look && renamed(look, 'a:rPr')
}

/** The frame of a chart that a drawing shows in newer programs, and which others replace by words. */
export function findNewerChart(content: XmlElement): XmlElement | undefined {
  const [choice] = content.name === 'mc:AlternateContent' ? elements(content) : []
  const [frame] = choice ? elements(choice) : []
  const data = descendant(frame, 'a:graphic', 'a:graphicData')
  const isChart = data && elements(data).some(({ name }) => /^cx?:chart$/.test(name))
  return isChart ? frame : undefined
}
