import { mostSeries } from '#office/drawing/chart/chart-json.ts'
import { fullTurn } from '../../drawing/box.ts'
import { listedFromFront } from '../../drawing/chart/plot-group.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import { solidFill } from '../drawing/paint/color.ts'
import { makeFill } from '../drawing/paint/fill.ts'
import { makeLine } from '../drawing/paint/line.ts'
import { makeRunLook } from '../drawing/text/run-look.ts'
import { readEmu } from '../lengths.ts'
import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'
import { plainText } from '../plain-text.ts'
import { writeFormatCode } from '../sheets/number-format.ts'
import { ChartCells } from './chart-cells.ts'
import { makeTextLook, makeTextTurn } from './chart-text.ts'
import { type AxisEnds, endsAcross } from './ends-across.ts'
import { listPoints, type SeriesSource, writeSeries } from './series.ts'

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
/** The axis that each one crosses, by the ids that they are written with. */
const acrossIds: ReadonlyMap<number, number> = new Map([
  [1, 2],
  [2, 1],
  [3, 4],
  [4, 3],
])
const axisEnds: ReadonlyMap<string, string> = new Map([
  ['start', 'min'],
  ['end', 'max'],
])
const labelPlaces: ReadonlyMap<string | undefined, string> = new Map([
  ['outside-start', 'low'],
  ['outside-minimum', 'low'],
  ['outside-end', 'high'],
  ['outside-maximum', 'high'],
])

/** Of a day: the first, the lowest, the highest and the last one. Files may leave out the first. */
const pricesOfDay = 4
/** of a chart, by which rounding may have its parts reach beyond it */
const tolerance = 0.01

/** of grids and axes that say nothing of it */
const usualLook: Properties = new Map([['svg:stroke-color', '#000000']])
const levelTitle: Properties = new Map([['style:rotation-angle', '0']])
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

  constructor(chart: XmlElement, styles: OdfStyles, parts: DrawingParts) {
    this.#chart = chart
    this.#plot = childElement(chart, 'chart:plot-area')
    this.#styles = styles
    this.#parts = parts
    this.#cells = new ChartCells(chart)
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
        title && this.#makeTitle(title),
        value('c:autoTitleDeleted', title ? 0 : 1),
        makeElement('c:plotArea', {}, [
          isRound ? undefined : this.#makePlotPlace(),
          ...this.#makeGroups(plotLook),
          ...this.#makeAxes(),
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

  get #isOfBars(): boolean {
    return this.#chart.attributes['chart:class'] === 'chart:bar'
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

  #lookOf(element: XmlElement | undefined, usual = usualLook): Properties {
    return overlay(
      usual,
      this.#styles.propertiesOf('chart', element?.attributes['chart:style-name']),
    )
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
      categoryFormat: this.#formatOf(this.#axisAcross()),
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
          ...(name === 'c:stockChart' && series.length < pricesOfDay ? markClose(series) : series),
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
      ...(name === 'c:stockChart' ? this.#makePriceLines(count) : []),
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

  /** From the lowest price to the highest, and boxes from the first to the last one, where both are among `count`. */
  #makePriceLines(count: number): XmlElement[] {
    const find = (name: string) => childElement(this.#plot, `chart:stock-${name}`)
    const boxes = [
      ['c:upBars', find('gain-marker')],
      ['c:downBars', find('loss-marker')],
    ] as const
    const makeBox = ([name, marker]: (typeof boxes)[number]) =>
      makeElement(name, {}, [this.#makeGround(marker)])
    return [
      makeElement('c:hiLowLines', {}, [this.#makeGround(find('range-line'))]),
      ...(count >= pricesOfDay && boxes.some(([, marker]) => marker)
        ? [makeElement('c:upDownBars', {}, boxes.map(makeBox))]
        : []),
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

  #makeAxes(): XmlElement[] {
    const axes = childrenNamed(this.#plot, 'chart:axis')
    // Some programs write "secondary-X".
    const find = (name: string) =>
      axes.find(({ attributes }) => attributes['chart:name']?.toLowerCase() === name)
    const isPlotted = /scatter|bubble/.test(this.#chart.attributes['chart:class'] ?? '')
    const acrossName = isPlotted ? 'c:valAx' : 'c:catAx'
    const isOfTime = find('primary-x')?.attributes['chartooo:axis-type'] === 'date'
    return [
      this.#makeAxis(isOfTime ? 'c:dateAx' : acrossName, 1, find('primary-x')),
      this.#makeAxis('c:valAx', 2, find('primary-y')),
      this.#makeAxis(acrossName, 3, find('secondary-x')),
      this.#makeAxis('c:valAx', 4, find('secondary-y')),
    ]
  }

  #makeAxis(name: string, id: number, axis: XmlElement | undefined): XmlElement {
    const look = this.#lookOf(axis)
    const get = (key: string) => look.get(`chart:${key}`)
    const title = childElement(axis, 'chart:title')
    const grids = childrenNamed(axis, 'chart:grid')
    const isLogarithmic = get('logarithmic') === 'true'
    const isMinor = ({ attributes }: XmlElement) => attributes['chart:class'] === 'minor'
    const [grid, minor] = [grids.find(one => !isMinor(one)), grids.find(isMinor)]
    const isOpen = !['minimum', 'maximum', 'interval-major'].some(get) && !isLogarithmic
    const ends = isOpen && id === 1 && name === 'c:valAx' ? this.#endsAcross() : undefined
    const limit = (element: string, key: string, usual?: number) => {
      const text = get(key) ?? usual
      return text === undefined ? undefined : value(element, text)
    }
    return makeElement(name, {}, [
      value('c:axId', id),
      makeElement('c:scaling', {}, [
        isLogarithmic ? value('c:logBase', 10) : undefined,
        value('c:orientation', get('reverse-direction') === 'true' ? 'maxMin' : 'minMax'),
        limit('c:min', 'minimum', ends?.min),
        limit('c:max', 'maximum', ends?.max),
      ]),
      value('c:delete', !axis || get('visible') === 'false' ? 1 : 0),
      // Of dates, it becomes one of time by itself.
      value('c:auto', axis?.attributes['chartooo:axis-type'] === 'auto' ? 1 : 0),
      // It stands there, though no series goes by it.
      id === 3 ? value('c:axPos', 't') : undefined,
      limit('c:majorUnit', 'interval-major', ends?.step),
      grid && makeElement('c:majorGridlines', {}, [this.#makeGridLook(grid)]),
      minor && makeElement('c:minorGridlines', {}, [this.#makeGridLook(minor)]),
      ...makeCrossing(id, id === 1 && this.#isOfBars ? beginBarsAtZero(get) : get),
      id === 2 ? value('c:crossBetween', this.#reachesEnds() ? 'midCat' : 'between') : undefined,
      axis && this.#makeGridLook(axis),
      title && this.#makeTitle(title),
      this.#makeFormat(axis, look),
      makeTextLook(look, this.#styles),
    ])
  }

  #endsAcross(): AxisEnds | undefined {
    // Bubbles need more room.
    if (this.#chart.attributes['chart:class'] !== 'chart:scatter') return undefined
    const series = childrenNamed(this.#plot, 'chart:series').slice(0, mostSeries)
    const ranges = series.flatMap(one => {
      const domains = childrenNamed(one, 'chart:domain')
      return domains.at(-1)?.attributes['table:cell-range-address'] ?? []
    })
    return endsAcross([...new Set(ranges)].flatMap(range => this.#cells.numbersOf(range)))
  }

  /** Whether the first and the last category stand at the very ends of their axis. */
  #reachesEnds(): boolean {
    const axis = this.#axisAcross()
    const look = this.#lookOf(axis)
    const kind = this.#chart.attributes['chart:class']
    if (kind === 'chart:area' || look.get('chart:tick-mark-position') === 'at-labels') return true
    // Programs that tell kinds of axes apart begin lines there, unless they say how far from it.
    const tellsKinds = axis?.attributes['chartooo:axis-type'] !== undefined
    return kind === 'chart:line' && tellsKinds && !Number(look.get('loext:major-origin'))
  }

  #axisAcross(): XmlElement | undefined {
    const isAcross = ({ attributes }: XmlElement) => attributes['chart:name'] === 'primary-x'
    return childrenNamed(this.#plot, 'chart:axis').find(isAcross)
  }

  #makeGridLook(grid: XmlElement): XmlElement {
    return makeElement('c:spPr', {}, [makeLine(this.#lookOf(grid), this.#styles, true)])
  }

  #makeFormat(axis: XmlElement | undefined, look: Properties): XmlElement {
    const isLinked = look.get('chart:link-data-style-to-source') === 'true'
    return makeElement('c:numFmt', {
      formatCode: this.#formatOf(axis) ?? 'General',
      sourceLinked: isLinked ? 1 : 0,
    })
  }

  #formatOf(axis: XmlElement | undefined): string | undefined {
    const style = axis?.attributes['chart:style-name']
    const format = this.#styles.attributeOf('chart', style, 'style:data-style-name')
    const code = writeFormatCode(format, this.#styles)
    return code && code !== '0' && code !== 'General' ? code : undefined
  }

  #makeTitle(title: XmlElement): XmlElement {
    // Programs that don't say where a title stands don't say either that it is turned.
    const isPlaced = title.attributes['svg:x'] !== undefined
    const look = this.#lookOf(title, isPlaced ? levelTitle : undefined)
    const range = title.attributes['table:cell-range']
    const words = plainText(title)
    if (!words && range) {
      const reference = this.#cells.reference('c:tx', range, true)
      return makeElement('c:title', {}, [reference, makeTextLook(look, this.#styles)])
    }
    const run = makeElement('a:r', {}, [
      makeRunLook('a:rPr', look, this.#styles, undefined),
      makeElement('a:t', {}, [words]),
    ])
    const rich = makeElement('c:rich', {}, [makeTextTurn(look), makeElement('a:p', {}, [run])])
    return makeElement('c:title', {}, [makeElement('c:tx', {}, [rich])])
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

/** The last price of each day is a mark on the line between the others. */
function markClose(series: readonly XmlElement[]): XmlElement[] {
  const look = makeElement('c:spPr', {}, [makeElement('a:ln', {}, [solidFill('000000')])])
  const marker = makeElement('c:marker', {}, [value('c:symbol', 'dash'), value('c:size', 6), look])
  return series.map((one, at) =>
    at < series.length - 1 ? one : { ...one, children: [marker, ...one.children] },
  )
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

/** In modern files, bars grow from their axis, here from zero. So only the labels of one at the far end stand there. */
function beginBarsAtZero(get: (key: string) => string | undefined) {
  if (get('axis-position') !== 'end') return get
  const moved = new Map([
    ['axis-position', '0'],
    ['axis-label-position', 'outside-end'],
  ])
  return (key: string) => moved.get(key) ?? get(key)
}

/** Where an axis stands, and on which side it has its marks and labels. */
function makeCrossing(id: number, get: (key: string) => string | undefined): XmlElement[] {
  const place = get('axis-position')
  const end = place === undefined ? 'autoZero' : axisEnds.get(place)
  const isMarked = (side: string) => get(`tick-marks-major-${side}`) === 'true'
  const labelPlace = labelPlaces.get(get('axis-label-position')) ?? 'nextTo'
  const hasNoMarks = get('tick-marks-major-outer') === 'false' && !isMarked('inner')
  return [
    value('c:majorTickMark', isMarked('inner') ? 'in' : hasNoMarks ? 'none' : 'out'),
    value('c:tickLblPos', get('display-label') === 'false' ? 'none' : labelPlace),
    value('c:crossAx', acrossIds.get(id) ?? 0),
    end ? value('c:crosses', end) : value('c:crossesAt', Number(place) || 0),
  ]
}
