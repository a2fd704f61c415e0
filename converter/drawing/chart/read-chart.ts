import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { AutomaticLook } from './automatic-look.ts'
import { readBarSpacing } from './bar-spacing.ts'
import { transparent } from './border.ts'
import type {
  ChartConfigJson,
  ChartJson,
  ChartKind,
  ChartSeriesJson,
  ChartTextStyle,
} from './chart-json.ts'
import { alignToRow, findColumns, toShares, toTable } from './chart-table.ts'
import { childValue, isOn } from './child-values.ts'
import { nameDates } from './name-dates.ts'
import { formatAxes, labelFormat, readAxes, scaleAxes } from './plot-axes.ts'
import {
  findAxes,
  findGroups,
  findSeries,
  hasSeries,
  isBubbles,
  type PlotGroup,
} from './plot-group.ts'
import { readFontFamily, readTextStyle, readTitle, readTitlePlace } from './read-chart-text.ts'
import { readGround } from './read-ground.ts'
import { orderStacks, readLegend } from './read-legend.ts'
import { readPlotPlace } from './read-plot-place.ts'
import { type ReadSeries, readSeries } from './read-series.ts'
import { readTableValues, readValueTable } from './read-value-table.ts'
import type { ChartSource } from './series-look.ts'
import { sizeBubbles } from './size-bubbles.ts'
import { spreadDates } from './spread-dates.ts'
import { readTrendLines } from './trend-lines.ts'
import { readSpans } from './value-spans.ts'

/** Reads `c:chartSpace`; undefined for a chart without series. */
export function readChart(space: XmlElement, colors: ColorSource): ChartJson | undefined {
  const chart = childElement(space, 'c:chart')
  const plot = childElement(chart, 'c:plotArea')
  const all = plot && findAxes(plot)
  const groups = all ? findGroups(plot, all).filter(hasSeries) : []
  const [first] = groups
  if (!chart || !plot || !first) return undefined

  const found = findSeries(groups)
  const source = { ...colors, look: new AutomaticLook(space, colors, found.length) }
  const own = found.map((one, at) => readSeries(one, at, source))
  const series = toShares(own)
  const [names] = first.axes
  const spread = spreadDates(series, names, labelFormat(names, series))
  const placed = spread?.series ?? series
  const isLying = groups.some(isSideways)
  const shown = [...placed, ...readTrendLines(placed, source)]
  const axes = readAxes(groups, all!, source)
  const dates = spread?.days ?? series.find(one => one.dates?.length)?.dates
  if (dates && axes.xAxis) axes.xAxis.named = nameDates(names, dates)
  scaleAxes(axes, shown)
  formatAxes(axes, shown, source)
  const columnOf = findColumns(shown, spread?.placeOf ?? (at => at))
  const spans = readSpans(series, axes.yAxis, columnOf, source)

  const chartType = shown.some(({ group }) => group.kind !== first.kind) ? 'hybrid' : first.kind
  const isUniform =
    chartType !== 'hybrid' && groups.every(({ stacking }) => stacking === first.stacking)
  const blanks = childValue(chart, 'c:dispBlanksAs')
  const data = toTable(shown, chartType === 'scatter', blanks === 'zero' && !spread)
  const backgroundColor = readBackground(space, source)
  const { backgroundGradient } = readGround(space, source)
  const textStyle = readTextStyle(childElement(space, 'c:txPr'), source)
  const valueTable = readValueTable(plot, own, source)
  const tableValues = valueTable ? own.map(one => readTableValues(one, spread !== undefined)) : []
  // Its columns are as wide as the places of their categories.
  if (valueTable && axes.xAxis) axes.xAxis.reachesEnds = undefined
  const config: ChartConfigJson = {
    chartType,
    isImported: true,
    barDir: isLying ? 'bar' : undefined,
    grouping: isUniform && first.stacking ? 'stacked' : undefined,
    showsShares: (isUniform && first.stacking === 'shares') || undefined,
    isRound: groups.every(({ element }) => element.name === 'c:radarChart') || undefined,
    ...readBarSpacing(groups),
    backgroundColor,
    backgroundGradient,
    title: readChartTitle(chart, series, textStyle, source),
    legend: readLegend(childElement(chart, 'c:legend'), source),
    textStyle: {
      fontSize: usualFontSize,
      fontFamily: readFontFamily('+mn-lt', source),
      color: source.look.textColor,
      ...textStyle,
    },
    plotArea: {
      ...readGround(plot, source),
      place: readPlotPlace(plot),
      valueTable,
      ...axes,
      series: shown.map(
        ({ group, values, config: { type, label, ...own } }, at): ChartSeriesJson => ({
          type: chartType === 'hybrid' ? type : undefined,
          stacked: (!isUniform && group.stacking !== undefined) || undefined,
          ...own,
          ...tableValues[at],
          label:
            chartType === 'scatter' && label.texts
              ? { ...label, texts: alignToRow(label.texts, values, data[at + 1]!) }
              : label,
        }),
      ),
      // Lines go on over the days without a point.
      blankAs: blanks === 'span' || spread ? 'span' : 'gap',
      spans: spans.length > 0 ? spans : undefined,
    },
  }
  const frame = {
    backgroundColor: source.look.background ?? transparent,
    ...readGround(space, source),
  }
  const read = { data, config, frame, ...(spread && { isSpread: true }) }
  if (isBubbles(first)) return sizeBubbles(shown, read, first.element)
  const order = orderLegend(config, shown)
  if (order) config.legend.order = order
  return isReversed(config) ? reverseSeries(read) : read
}

/** A chart as it stands on a page or slide. */
export const withFrame = ({ config, frame, ...chart }: ChartJson): ChartJson => ({
  ...chart,
  config: { ...config, ...frame },
})

/** Of mixed charts, in the order in which their legends list them. */
const legendKinds: readonly ChartKind[] = ['area', 'bar', 'line', 'scatter', 'pie']

/**
 * The places of the series in the legend, where that isn't their order: series of a kind stand together, a
 * stack is listed from its top, and bars that are turned round as if they weren't.
 */
function orderLegend(config: ChartConfigJson, series: readonly ReadSeries[]): number[] | undefined {
  if (config.barDir === 'bar') return orderLying(config, series)
  if (isReversed(config)) return series.map((_, at) => series.length - 1 - at)
  const isBeside = config.legend.position === 'l' || config.legend.position === 'r'
  const hasStacks = isBeside && series.some(({ group }) => group.stacking)
  if (!hasStacks && config.chartType !== 'hybrid') return undefined
  const order = hasStacks ? orderStacks(series) : series.map((_, at) => at)
  const rank = (at: number) => legendKinds.indexOf(series[at]!.group.kind)
  return order.toSorted((a, b) => rank(a) - rank(b))
}

/** Lines that lie beside bars are listed after them. */
function orderLying(config: ChartConfigJson, series: readonly ReadSeries[]): number[] | undefined {
  if (config.chartType !== 'hybrid') return undefined
  const listed = isReversed(config) ? series.toReversed() : series
  const rank = (at: number) => legendKinds.indexOf(listed[at]!.group.kind)
  return listed.map((_, at) => at).toSorted((a, b) => rank(a) - rank(b))
}

const isSideways = ({ element }: PlotGroup) => childValue(element, 'c:barDir') === 'bar'

/**
 * Whether the last series comes first: office programs stack lying bars upwards, with their names, and turn
 * them round together with the categories.
 */
export function isReversed({
  barDir,
  chartType,
  grouping,
  plotArea: { xAxis },
}: ChartConfigJson): boolean {
  const isBackwards = xAxis?.scaling.orientation === 'maxMin'
  if (chartType === 'hybrid') return barDir === 'bar' && !isBackwards
  return chartType === 'bar' && grouping !== 'stacked' && (barDir === 'bar') !== isBackwards
}

function reverseSeries({ data: [header, ...rows], config, ...rest }: ChartJson): ChartJson {
  const { plotArea, legend } = config
  const { valueTable } = plotArea
  const last = plotArea.series.length - 1
  const turn = (places: readonly number[] | undefined) => places?.map(at => last - at)
  const spans = plotArea.spans?.map(span =>
    span.series === undefined ? span : { ...span, series: last - span.series },
  )
  return {
    ...rest,
    data: [header!, ...rows.reverse()],
    config: {
      ...config,
      legend: { ...legend, leftOut: turn(legend.leftOut) },
      plotArea: {
        ...plotArea,
        series: plotArea.series.toReversed(),
        spans,
        valueTable: valueTable && { ...valueTable, series: turn(valueTable.series) },
      },
    },
  }
}

/** px of 10 points */
const usualFontSize = 13
/** px of 18 points */
const usualTitleSize = 24

function readBackground(space: XmlElement, source: ChartSource): string | undefined {
  const fill = findFill(childElement(space, 'c:spPr'))
  if (!fill) return source.look.background
  const paint = readPaint(fill, source)
  return paint ? cssColor(paint) : transparent
}

/** what office programs write where a title has no text of its own */
const unnamedTitle = 'Chart Title'

/**
 * Without a text of its own a chart of one series is titled like the series. `usual` is the style of all
 * its texts, which titles outgrow.
 */
function readChartTitle(
  chart: XmlElement,
  series: readonly ReadSeries[],
  usual: ChartTextStyle | undefined,
  source: ColorSource,
): ChartConfigJson['title'] {
  if (isOn(chart, 'c:autoTitleDeleted')) return undefined
  const [only, ...others] = series
  const automatic = only?.hasOwnName && !others.length ? only.name : ''
  const element = childElement(chart, 'c:title')
  const title = element
    ? readTitle(element, source, automatic || unnamedTitle)
    : automatic && { text: automatic }
  if (!title) return undefined
  const fontSize = usual?.fontSize ? Math.round(usual.fontSize * 1.2) : usualTitleSize
  return { ...title, ...readTitlePlace(element), textStyle: { fontSize, ...title.textStyle } }
}
