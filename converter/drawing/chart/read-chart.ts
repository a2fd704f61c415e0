import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { extentOf, scaleAxis } from './auto-scale.ts'
import type { ChartConfigJson, ChartJson, ChartKind } from './chart-json.ts'
import { toShares, toTable } from './chart-table.ts'
import { childValue, isOn, readAxis, readNumber } from './read-axis.ts'
import { readFontFamily, readTextStyle, readTitle } from './read-chart-text.ts'
import { type PlotGroup, type ReadSeries, readSeries } from './read-series.ts'
import { sizeBubbles, widenExtent } from './size-bubbles.ts'

/** The kinds of chart that can be drawn, by the nearest of which each other one is shown. */
const kinds: ReadonlyMap<string, ChartKind> = new Map([
  ['c:barChart', 'bar'],
  ['c:bar3DChart', 'bar'],
  ['c:lineChart', 'line'],
  ['c:line3DChart', 'line'],
  ['c:stockChart', 'line'],
  ['c:radarChart', 'line'],
  ['c:areaChart', 'area'],
  ['c:area3DChart', 'area'],
  ['c:surfaceChart', 'area'],
  ['c:surface3DChart', 'area'],
  ['c:pieChart', 'pie'],
  ['c:pie3DChart', 'pie'],
  ['c:ofPieChart', 'pie'],
  ['c:doughnutChart', 'pie'],
  ['c:scatterChart', 'scatter'],
  ['c:bubbleChart', 'scatter'],
])

const MOST_SERIES = 255

/** Reads `c:chartSpace`; undefined for a chart without series. */
export function readChart(space: XmlElement, source: ColorSource): ChartJson | undefined {
  const chart = childElement(space, 'c:chart')
  const plot = childElement(chart, 'c:plotArea')
  const groups = plot ? findGroups(plot) : []
  const series = groups
    .flatMap(group =>
      childrenNamed(group.element, 'c:ser').map((one, at) => readSeries(one, group, at, source)),
    )
    .sort((a, b) => a.order - b.order)
    .slice(0, MOST_SERIES)
  const first = groups.find(({ element }) => childElement(element, 'c:ser'))
  if (!chart || !plot || !series.length || !first) return undefined

  const found = new Set(series.map(({ config }) => config.type!))
  const chartType = found.size > 1 ? 'hybrid' : first.kind
  const grouping = childValue(first.element, 'c:grouping')
  const isStacked = chartType !== 'hybrid' && /stacked/i.test(grouping ?? '')
  const blanks = childValue(chart, 'c:dispBlanksAs')
  const own = readTextStyle(childElement(space, 'c:txPr'), source)
  const titleSize = own?.fontSize ? Math.round(own.fontSize * 1.2) : USUAL_TITLE_SIZE
  const showsShares = grouping === 'percentStacked' && isStacked
  const shown = showsShares ? toShares(series) : series
  const axes = readAxes(plot, groups, source)
  if (showsShares && axes.yAxis) {
    axes.yAxis.scaling.max ??= 100
    axes.yAxis.numberFormat = '0"%"'
  }
  const valuesOn = (axis2: boolean) =>
    shown.filter(({ config }) => Boolean(config.axis2) === axis2).map(({ values }) => values)
  const bubbles = first.element.name === 'c:bubbleChart' ? first.element : undefined
  const firstExtent = extentOf(valuesOn(false), isStacked)
  scaleAxis(axes.yAxis, bubbles ? widenExtent(firstExtent) : firstExtent)
  scaleAxis(axes.yAxis2, extentOf(valuesOn(true), isStacked))
  if (chartType === 'scatter') {
    const places = shown.map(({ categories }) => categories.map(Number))
    const extent = extentOf(places, false)
    scaleAxis(axes.xAxis, bubbles ? widenExtent(extent) : extent)
  }
  const config: ChartConfigJson = {
    chartType,
    ...(childValue(first.element, 'c:barDir') === 'bar' && { barDir: 'bar' }),
    ...(isStacked && { grouping: 'stacked' }),
    ...(showsShares && { showsShares }),
    ...readBarSpacing(groups.find(({ kind }) => kind === 'bar')),
    backgroundColor: readBackground(space, source),
    title: withSize(readChartTitle(chart, series, source), titleSize),
    legend: readLegend(childElement(chart, 'c:legend'), source),
    textStyle: {
      fontSize: USUAL_FONT_SIZE,
      fontFamily: readFontFamily('+mn-lt', source),
      ...own,
    },
    plotArea: {
      ...axes,
      series: shown.map(({ config: { type, ...own } }) => ({
        ...(chartType === 'hybrid' && { type }),
        ...own,
      })),
      blankAs: blanks === 'span' ? 'span' : 'gap',
    },
  }
  const data = toTable(shown, chartType === 'scatter', blanks === 'zero')
  if (bubbles) return sizeBubbles(shown, { data, config }, bubbles)
  return isReversed(config) ? reverseSeries({ data, config }) : { data, config }
}

function readBarSpacing(
  bars: PlotGroup | undefined,
): Pick<ChartConfigJson, 'gapWidth' | 'overlap'> {
  if (!bars) return {}
  const overlap = readNumber(childValue(bars.element, 'c:overlap'))
  return {
    gapWidth: readNumber(childValue(bars.element, 'c:gapWidth')) ?? 150,
    ...(overlap && { overlap }),
  }
}

/** Bars that lie side by side are stacked upwards by office programs, and so are their names. */
export function isReversed({
  barDir,
  chartType,
  grouping,
  plotArea: { xAxis },
}: ChartConfigJson): boolean {
  const isDownwards = xAxis?.scaling.orientation === 'maxMin'
  return barDir === 'bar' && chartType === 'bar' && grouping !== 'stacked' && !isDownwards
}

function reverseSeries({ data: [header, ...rows], config }: ChartJson): ChartJson {
  const { plotArea } = config
  return {
    data: [header!, ...rows.reverse()],
    config: { ...config, plotArea: { ...plotArea, series: plotArea.series.toReversed() } },
  }
}

/** px of 10 points */
const USUAL_FONT_SIZE = 13
/** px of 18 points */
const USUAL_TITLE_SIZE = 24

const withSize = (title: ChartConfigJson['title'], fontSize: number): ChartConfigJson['title'] =>
  title && { ...title, textStyle: { fontSize, ...title.textStyle } }

function findGroups(plot: XmlElement): PlotGroup[] {
  const valueAxes = new Set(childrenNamed(plot, 'c:valAx').map(axis => childValue(axis, 'c:axId')))
  const axesOf = (element: XmlElement) =>
    childrenNamed(element, 'c:axId').map(({ attributes }) => attributes.val)
  let firstAxis: string | undefined
  return elements(plot).flatMap(element => {
    const kind = kinds.get(element.name)
    if (!kind) return []
    // Of a scatter chart's two value axes the second one gives the height.
    const axis = axesOf(element)
      .filter(id => valueAxes.has(id))
      .at(-1)
    firstAxis ??= axis
    return [{ kind, element, axis2: axis !== firstAxis }]
  })
}

function readAxes(plot: XmlElement, groups: readonly PlotGroup[], source: ColorSource) {
  const axes = new Map(
    elements(plot)
      .filter(({ name }) => /^c:(?:cat|val|date|ser)Ax$/.test(name))
      .map(axis => [childValue(axis, 'c:axId'), axis]),
  )
  const ofGroup = (group: PlotGroup | undefined) =>
    childrenNamed(group?.element, 'c:axId').map(({ attributes }) => axes.get(attributes.val))
  const [across, up] = ofGroup(groups[0])
  const second = groups.find(({ axis2 }) => axis2)
  const read = (axis: XmlElement | undefined) =>
    readAxis(axis, axes.get(childValue(axis, 'c:crossAx')), source)
  return {
    ...(across && { xAxis: read(across) }),
    ...(up && { yAxis: read(up) }),
    ...(second && { yAxis2: read(ofGroup(second)[1]) }),
  }
}

function readBackground(space: XmlElement, source: ColorSource): string {
  const fill = findFill(childElement(space, 'c:spPr'))
  if (!fill) return '#ffffff'
  const paint = readPaint(fill, source)
  if (!paint) return '#ffffff00'
  const alpha = Math.round(paint.opacity * 255)
  return alpha === 255 ? paint.color : paint.color + alpha.toString(16).padStart(2, '0')
}

/** Without a text of its own a chart of one series is titled like the series. */
function readChartTitle(
  chart: XmlElement,
  series: readonly ReadSeries[],
  source: ColorSource,
): ChartConfigJson['title'] {
  if (isOn(chart, 'c:autoTitleDeleted')) return undefined
  const automatic = series.length === 1 ? series[0]!.name : ''
  const title = childElement(chart, 'c:title')
  return title ? readTitle(title, source, automatic) : automatic ? { text: automatic } : undefined
}

function readLegend(
  legend: XmlElement | undefined,
  source: ColorSource,
): ChartConfigJson['legend'] {
  if (!legend) return { hidden: true }
  const position = childValue(legend, 'c:legendPos') ?? 'r'
  const textStyle = readTextStyle(childElement(legend, 'c:txPr'), source)
  return {
    position: ['l', 't', 'b'].includes(position) ? position : 'r',
    ...(textStyle && { textStyle }),
  }
}
