import { pushTo } from '#common/push-to.ts'
import type { ChartConfigJson, ChartJson, ChartKind } from './chart-json.ts'
import { listedFromFront, type PlotGroup } from './plot-group.ts'
import type { ReadSeries } from './read-series.ts'

/** The series in the order in which they are drawn, and their names in that of the legend. */
export function inOrder(read: ChartJson, series: readonly ReadSeries[]): ChartJson {
  const { config } = read
  const order = orderLegend(config, series)
  const listed = order
    ? { ...read, config: { ...config, legend: { ...config.legend, order } } }
    : read
  return isReversed(config) ? reverseSeries(listed) : listed
}

/** The kinds of series in mixed charts, in the order in which legends list them. */
const legendKinds: readonly ChartKind[] = ['area', 'bar', 'line', 'scatter', 'pie']

/**
 * The places of the series in the legend, where that doesn't list them in their own order: series of a kind stand
 * together, stacks are listed from the top, and bars in the order that they had before `reverseSeries`. Places are those
 * after it, so it leaves them as they are.
 */
function orderLegend(config: ChartConfigJson, series: readonly ReadSeries[]): number[] | undefined {
  if (config.barDir === 'bar') return orderLying(config, series)
  const isFromFront = series.some(({ group }) => listedFromFront in group.element.attributes)
  if (isReversed(config) || isFromFront) return series.map((_, at) => series.length - 1 - at)
  const isBeside = config.legend.position === 'l' || config.legend.position === 'r'
  const hasStacks = isBeside && series.some(({ group }) => group.stacking)
  if (!hasStacks && config.chartType !== 'hybrid') return undefined
  const order = hasStacks ? orderStacks(series) : series.map((_, at) => at)
  const rank = (at: number) => legendKinds.indexOf(series[at]!.group.kind)
  return order.toSorted((a, b) => rank(a) - rank(b))
}

/** The places of the series in a legend beside the chart, which lists a stack from its top. */
function orderStacks(series: readonly ReadSeries[]): number[] {
  const stacks = new Map<PlotGroup, number[]>()
  series.forEach(({ group }, at) => {
    pushTo(stacks, group, at)
  })
  return series.map(({ group }, at) => (group.stacking ? stacks.get(group)!.pop()! : at))
}

/** For charts of horizontal bars: lines among these are listed after them. */
function orderLying(config: ChartConfigJson, series: readonly ReadSeries[]): number[] | undefined {
  if (config.chartType !== 'hybrid') return undefined
  const listed = isReversed(config) ? series.toReversed() : series
  const rank = (at: number) => legendKinds.indexOf(listed[at]!.group.kind)
  return listed.map((_, at) => at).toSorted((a, b) => rank(a) - rank(b))
}

/**
 * Whether the last series is drawn first: office programs place horizontal bars from the bottom up, and reverse the
 * series together with the categories.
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
