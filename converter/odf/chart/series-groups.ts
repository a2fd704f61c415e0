import { fullTurn } from '../../drawing/box.ts'
import { listedFromFront } from '../../drawing/chart/plot-group.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import { axisIds } from './chart-axes.ts'
import type { ChartCells } from './chart-cells.ts'
import { makeGround } from './chart-look.ts'
import type { ChartPlot } from './chart-plot.ts'
import { makePriceLines, markClose } from './price-lines.ts'
import { writeSeries } from './series.ts'
import type { SeriesSource } from './series-source.ts'

/** By the class of a chart or series, how modern files draw it. */
const groupNames: ReadonlyMap<string, string> = new Map([
  ['chart:bar', 'c:barChart'],
  ['chart:line', 'c:lineChart'],
  ['chart:stock', 'c:stockChart'],
  ['chart:area', 'c:areaChart'],
  ['chart:surface', 'c:areaChart'],
  ['chart:circle', 'c:pieChart'],
  ['chart:ring', 'c:doughnutChart'],
  ['chart:scatter', 'c:scatterChart'],
  ['chart:bubble', 'c:bubbleChart'],
  ['chart:radar', 'c:radarChart'],
  ['chart:filled-radar', 'c:radarChart'],
])

interface SeriesGroup {
  /** as modern files name it */
  readonly name: string
  /** It goes by the second axis of values. */
  readonly isSecond: boolean
  readonly series: XmlElement[]
}

/** Writes the series. Those that are drawn in the same way on the same axis stand together. */
export function makeGroups(
  plot: ChartPlot,
  cells: ChartCells,
  parts: DrawingParts,
  categoryFormat: string | undefined,
): XmlElement[] {
  const groups = new Map<string, SeriesGroup>()
  const source = sourceOf(plot, cells, parts, categoryFormat)
  const { hasFirstInFront, series: all } = plot
  for (const [at, series] of all.entries()) {
    const order = hasFirstInFront ? all.length - 1 - at : at
    const kind = kindOf(series, plot.kind)
    const name = groupNames.get(kind ?? '') ?? 'c:barChart'
    const isSecond = series.attributes['chart:attached-axis'] === 'secondary-y'
    const key = `${isSecond} ${name}`
    const group = groups.get(key) ?? { name, isSecond, series: [] }
    groups.set(key, group)
    const isFilled = kind === 'chart:filled-radar'
    group.series.push(writeSeries(series, { order, group: name, isFilled }, source))
  }
  return (
    [...groups.values()]
      // The axes of the first group count as those of the whole chart.
      .sort((a, b) => Number(a.isSecond) - Number(b.isSecond))
      .map(({ name, isSecond, series }) =>
        makeElement(name, hasFirstInFront ? { [listedFromFront]: 1 } : {}, [
          ...makeSettings(name, plot, series.length, parts),
          ...(name === 'c:stockChart' ? markClose(series) : series),
          value('c:axId', isSecond ? axisIds.secondaryX : axisIds.primaryX),
          value('c:axId', isSecond ? axisIds.secondaryY : axisIds.primaryY),
        ]),
      )
  )
}

/** The series of a ring may be named like those of a pie. */
function kindOf({ attributes }: XmlElement, ofChart: string | undefined): string | undefined {
  const own = attributes['chart:class']
  return ofChart === 'chart:ring' && own === 'chart:circle' ? ofChart : (own ?? ofChart)
}

function sourceOf(
  plot: ChartPlot,
  cells: ChartCells,
  parts: DrawingParts,
  categoryFormat: string | undefined,
): SeriesSource {
  const domain = childrenNamed(plot.series[0], 'chart:domain').at(-1)
  const categories = childrenNamed(plot.area, 'chart:axis').map(axis =>
    childElement(axis, 'chart:categories'),
  )
  return {
    styles: plot.styles,
    parts,
    cells,
    categories: categories.map(rangeOf).find(Boolean),
    sharedDomain: rangeOf(domain),
    categoryFormat,
    interpolation: plot.lookOf(plot.area).get('chart:interpolation'),
  }
}

const rangeOf = (element: XmlElement | undefined) => element?.attributes['table:cell-range-address']

/** Percent of a ring's width */
const usualHole = 50

/** What holds for all series of a group. `count` is how many these are. */
function makeSettings(
  name: string,
  plot: ChartPlot,
  count: number,
  parts: DrawingParts,
): (XmlElement | undefined)[] {
  const grouping = value('c:grouping', plot.grouping)
  const ground = (part: XmlElement | undefined) => makeGround(part, plot.styles, parts)
  switch (name) {
    case 'c:barChart':
      return [grouping, ...makeBarSettings(plot)]
    case 'c:pieChart':
      return [grouping, ...makeTurn(plot)]
    case 'c:doughnutChart':
      return [grouping, value('c:holeSize', usualHole), ...makeTurn(plot)]
    case 'c:stockChart':
      return [grouping, ...makePriceLines(plot.area, count, ground)]
    case 'c:lineChart':
      return [grouping, value('c:marker', 1)]
    case 'c:radarChart':
      return plot.kind === 'chart:filled-radar'
        ? [grouping, value('c:radarStyle', 'filled')]
        : [grouping]
    default:
      return [grouping]
  }
}

function makeBarSettings(plot: ChartPlot): (XmlElement | undefined)[] {
  const look = plot.lookOf(plot.axis('primary-y'))
  return [
    value('c:barDir', plot.isOn('chart:vertical') ? 'bar' : 'col'),
    value('c:gapWidth', look.get('chart:gap-width') ?? 100),
    value('c:overlap', look.get('chart:overlap') ?? 0),
    plot.isOn('chart:connect-bars') ? makeElement('c:serLines') : undefined,
  ]
}

/** Slices follow each other against the clock, unless the axis of the values is turned round. */
function makeTurn(plot: ChartPlot): XmlElement[] {
  const isOfValues = ({ attributes }: XmlElement) => attributes['chart:dimension'] === 'y'
  const look = plot.lookOf(childrenNamed(plot.area, 'chart:axis').find(isOfValues))
  const isClockwise = look.get('chart:reverse-direction') === 'true'
  // Degrees from the top on, clockwise; files count them from the right on the other way.
  const angle = Number(plot.lookOf(plot.area).get('chart:angle-offset') ?? 90) || 0
  return [
    value('c:firstSliceAng', fullTurn(90 - Math.round(angle))),
    // An element of ours: in modern files, slices always follow the clock.
    value('c:clockwise', isClockwise ? 1 : 0),
  ]
}
