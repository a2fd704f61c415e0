import { mostSeries } from '#office/drawing/chart/chart-json.ts'
import { fullTurn } from '../../drawing/box.ts'
import { listedFromFront } from '../../drawing/chart/plot-group.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import { makeFill } from '../drawing/paint/fill.ts'
import { makeLine } from '../drawing/paint/line.ts'
import { readEmu } from '../lengths.ts'
import type { OdfStyles, Properties } from '../odf-styles.ts'
import { ChartAxes } from './chart-axes.ts'
import { ChartCells } from './chart-cells.ts'
import { chartLook, usualLook } from './chart-look.ts'
import { makeTextLook } from './chart-text.ts'
import { makeChartTitle } from './chart-title.ts'
import { listPoints } from './own-points.ts'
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
const legendPlaces: ReadonlyMap<string, string> = new Map([
  ['start', 'l'],
  ['top', 't'],
  ['bottom', 'b'],
])
/** of a chart, by which rounding may have its parts reach beyond it */
const tolerance = 0.01

/** of the whole chart, and of what stands behind its bars */
const usualGround: Properties = new Map([
  ['draw:fill-color', '#ffffff'],
  ['draw:stroke', 'none'],
])
const usualLegend: Properties = new Map([...usualLook, ['draw:fill-color', '#ffffff']])

/** Writes `chart:chart` as the part of a modern chart (`c:chartSpace`). */
export function makeChartPart(
  chart: XmlElement,
  styles: OdfStyles,
  parts: DrawingParts,
): XmlElement {
  return new ChartWriter(chart, styles, parts).write()
}

class ChartWriter {
  readonly #chart: XmlElement
  readonly #plot: XmlElement | undefined
  readonly #styles: OdfStyles
  readonly #parts: DrawingParts
  readonly #cells: ChartCells
  readonly #axes: ChartAxes

  constructor(chart: XmlElement, styles: OdfStyles, parts: DrawingParts) {
    this.#chart = chart
    this.#plot = childElement(chart, 'chart:plot-area')
    this.#styles = styles
    this.#parts = parts
    this.#cells = new ChartCells(chart)
    this.#axes = new ChartAxes(chart, styles, this.#cells)
  }

  write(): XmlElement {
    const look = this.#lookOf(this.#chart)
    const plotLook = this.#lookOf(this.#plot)
    const title = childElement(this.#chart, 'chart:title')
    const legend = childElement(this.#chart, 'chart:legend')
    const blanks = plotLook.get('chart:treat-empty-cells') ?? look.get('chart:treat-empty-cells')
    const hidden = look.get('chart:include-hidden-cells')
    const isRound = this.#isRound
    return makeElement('c:chartSpace', {}, [
      makeElement('c:chart', {}, [
        title && makeChartTitle(title, this.#styles, this.#cells),
        value('c:autoTitleDeleted', title ? 0 : 1),
        makeElement('c:plotArea', {}, [
          isRound ? undefined : this.#makePlotPlace(),
          ...this.#makeGroups(plotLook),
          ...this.#axes.write(),
          // Pies have none, though files describe it.
          isRound
            ? undefined
            : this.#makeGround(childElement(this.#plot, 'chart:wall'), usualGround),
        ]),
        legend && this.#makeLegend(legend),
        value('c:plotVisOnly', hidden === 'false' ? 1 : 0),
        value(
          'c:dispBlanksAs',
          blanks === 'use-zero' ? 'zero' : blanks === 'ignore' ? 'span' : 'gap',
        ),
      ]),
      this.#makeGround(this.#chart, usualGround),
      makeTextLook(look, this.#styles),
    ])
  }

  /** Of areas that aren't stacked, the first one hides the others. */
  get #hasFirstInFront(): boolean {
    const series = childrenNamed(this.#plot, 'chart:series')
    const isArea = ({ attributes }: XmlElement) =>
      (attributes['chart:class'] ?? 'chart:area') === 'chart:area'
    const isOnly = this.#chart.attributes['chart:class'] === 'chart:area' && series.every(isArea)
    return isOnly && this.#grouping === 'standard'
  }

  get #isRound(): boolean {
    return /circle|ring/.test(this.#chart.attributes['chart:class'] ?? '')
  }

  #lookOf(element: XmlElement | undefined, usual?: Properties): Properties {
    return chartLook(element, this.#styles, usual)
  }

  /** The place between the axes, as the program saw it last: texts may lie beside or above it. */
  #makePlotPlace(): XmlElement | undefined {
    // Older programs have a name of their own for it.
    const names = ['chart:coordinate-region', 'chartooo:coordinate-region']
    const region = names.map(name => childElement(this.#plot, name)).find(Boolean)
    const place = this.#readPlace(region)
    return (
      place && makeElement('c:layout', {}, [makePlace([value('c:layoutTarget', 'inner')], place)])
    )
  }

  /** In shares of the chart; undefined for one that doesn't lie within it. */
  #readPlace(element: XmlElement | undefined): Record<'x' | 'y' | 'w' | 'h', number> | undefined {
    const { 'svg:width': width, 'svg:height': height } = this.#chart.attributes
    const share = (name: string, whole: string | undefined) => {
      // Older programs have a name of their own for the size of a legend.
      const { [`svg:${name}`]: own, [`chartooo:${name}`]: older } = element?.attributes ?? {}
      return (readEmu(own ?? older) ?? Number.NaN) / (readEmu(whole) ?? Number.NaN)
    }
    const [x, y] = [share('x', width), share('y', height)]
    const [w, h] = [share('width', width), share('height', height)]
    const end = 1 + tolerance
    const isWithin = x >= 0 && y >= 0 && w > 0 && h > 0 && x + w <= end && y + h <= end
    return isWithin ? { x, y, w, h } : undefined
  }

  /** Series that are drawn in the same way on the same axis stand together. */
  #makeGroups(plotLook: Properties): XmlElement[] {
    const groups = new Map<string, { name: string; axis2: boolean; series: XmlElement[] }>()
    const usual = this.#chart.attributes['chart:class']
    const source: SeriesSource = {
      styles: this.#styles,
      parts: this.#parts,
      cells: this.#cells,
      categories: this.#findCategories(),
      sharedDomain: childrenNamed(childElement(this.#plot, 'chart:series'), 'chart:domain').at(-1)
        ?.attributes['table:cell-range-address'],
      categoryFormat: this.#axes.categoryFormat,
      interpolation: plotLook.get('chart:interpolation'),
    }
    const isFromFront = this.#hasFirstInFront
    childrenNamed(this.#plot, 'chart:series')
      .slice(0, mostSeries)
      .forEach((series, at, { length }) => {
        const order = isFromFront ? length - 1 - at : at
        const { attributes } = series
        const own = attributes['chart:class']
        // The series of a ring may be named like those of a pie.
        const kind = usual === 'chart:ring' && own === 'chart:circle' ? usual : (own ?? usual)
        const name = groupNames.get(kind ?? '') ?? 'c:barChart'
        const axis2 = attributes['chart:attached-axis'] === 'secondary-y'
        const key = `${axis2} ${name}`
        const group = groups.get(key) ?? { name, axis2, series: [] }
        groups.set(key, group)
        group.series.push(writeSeries(series, order, name, source, kind === 'chart:filled-radar'))
      })
    return [...groups.values()]
      .sort((a, b) => Number(a.axis2) - Number(b.axis2))
      .map(({ name, axis2, series }) =>
        makeElement(name, isFromFront ? { [listedFromFront]: 1 } : {}, [
          ...this.#makeSettings(name, plotLook, series.length),
          ...(name === 'c:stockChart' ? markClose(series) : series),
          value('c:axId', axis2 ? 3 : 1),
          value('c:axId', axis2 ? 4 : 2),
        ]),
      )
  }

  /** Whether the plot says so, or its first series. */
  #isOn(key: string): boolean {
    const own = this.#lookOf(this.#plot).get(key)
    return (own ?? this.#lookOf(childElement(this.#plot, 'chart:series')).get(key)) === 'true'
  }

  get #grouping(): string {
    if (this.#isOn('chart:percentage')) return 'percentStacked'
    return this.#isOn('chart:stacked') ? 'stacked' : 'standard'
  }

  #makeSettings(name: string, plotLook: Properties, count: number): XmlElement[] {
    const isOn = (key: string) => this.#isOn(key)
    return [
      value('c:grouping', this.#grouping),
      ...(name === 'c:barChart' ? [value('c:barDir', isOn('chart:vertical') ? 'bar' : 'col')] : []),
      ...(name === 'c:barChart' ? this.#makeBarSpacing() : []),
      ...(name === 'c:barChart' && isOn('chart:connect-bars') ? [makeElement('c:serLines')] : []),
      ...(name === 'c:doughnutChart' ? [value('c:holeSize', 50)] : []),
      ...(/pie|doughnut/.test(name) ? this.#makeTurn(plotLook) : []),
      ...(name === 'c:stockChart'
        ? makePriceLines(this.#plot, count, part => this.#makeGround(part))
        : []),
      ...(name === 'c:lineChart' ? [value('c:marker', 1)] : []),
      ...(this.#chart.attributes['chart:class'] === 'chart:filled-radar'
        ? [value('c:radarStyle', 'filled')]
        : []),
    ]
  }

  /** Slices follow each other against the clock, unless the axis of the values is turned round. */
  #makeTurn(plotLook: Properties): XmlElement[] {
    const isUp = ({ attributes }: XmlElement) => attributes['chart:dimension'] === 'y'
    const look = this.#lookOf(childrenNamed(this.#plot, 'chart:axis').find(isUp))
    const isClockwise = look.get('chart:reverse-direction') === 'true'
    return [
      value('c:firstSliceAng', readFirstAngle(plotLook)),
      value('c:clockwise', isClockwise ? 1 : 0),
    ]
  }

  #makeBarSpacing(): XmlElement[] {
    const isUp = ({ attributes }: XmlElement) => attributes['chart:name'] === 'primary-y'
    const look = this.#lookOf(childrenNamed(this.#plot, 'chart:axis').find(isUp))
    return [
      value('c:gapWidth', look.get('chart:gap-width') ?? 100),
      value('c:overlap', look.get('chart:overlap') ?? 0),
    ]
  }

  #makeGround(element: XmlElement | undefined, usual?: Properties): XmlElement | undefined {
    if (!element) return undefined
    const look = this.#lookOf(element, usual)
    return makeElement('c:spPr', {}, [
      makeFill(look, this.#styles, this.#parts, true),
      makeLine(look, this.#styles, true),
    ])
  }

  #findCategories(): string | undefined {
    for (const axis of childrenNamed(this.#plot, 'chart:axis')) {
      const range = childElement(axis, 'chart:categories')?.attributes['table:cell-range-address']
      if (range) return range
    }
    return undefined
  }

  /** The places of the series, or of the slices of a pie, that the legend leaves out. */
  #listUnnamed(): number[] {
    const series = childrenNamed(this.#plot, 'chart:series').slice(0, mostSeries)
    const isUnnamed = ({ attributes }: XmlElement) => attributes['loext:hide-legend'] === 'true'
    if (!this.#isRound) {
      const listed = this.#hasFirstInFront ? series.toReversed() : series
      return listed.flatMap((one, at) => (isUnnamed(one) ? [at] : []))
    }
    const points = series[0] ? [...listPoints(series[0], this.#styles)] : []
    return points.flatMap(({ idx, element }) => (isUnnamed(element) ? [idx] : []))
  }

  #makeLegend(legend: XmlElement): XmlElement {
    const side = legend.attributes['chart:legend-position'] ?? 'end'
    const isMoved = legend.attributes['style:legend-expansion'] === 'custom'
    const place = isMoved ? this.#readPlace(legend) : undefined
    return makeElement('c:legend', {}, [
      value('c:legendPos', legendPlaces.get(side.split('-')[0]!) ?? 'r'),
      place && makeElement('c:layout', {}, [makePlace(edges, place)]),
      ...this.#listUnnamed().map(at =>
        makeElement('c:legendEntry', {}, [value('c:idx', at), value('c:delete', 1)]),
      ),
      this.#makeGround(legend, usualLegend),
      makeTextLook(this.#lookOf(legend), this.#styles),
    ])
  }
}

const edges = ['c:xMode', 'c:yMode'].map(name => value(name, 'edge'))

function makePlace(mode: XmlElement[], place: Readonly<Record<string, number>>): XmlElement {
  const shares = Object.entries(place).map(([name, share]) => value(`c:${name}`, share))
  return makeElement('c:manualLayout', {}, [...mode, ...shares])
}

/** Degrees from the top on, clockwise; files count them from the right on the other way. */
function readFirstAngle(plotLook: Properties): number {
  const angle = Number(plotLook.get('chart:angle-offset') ?? 90) || 0
  return fullTurn(90 - Math.round(angle))
}
