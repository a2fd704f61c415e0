import { clamp } from 'es-toolkit'
import type { ChartConfig } from '../config/chart.ts'
import { isNumber } from '../values.ts'
import { unseen } from './axis-look.ts'
import type {
  AxisOptions,
  ChartOptions,
  ItemStyle,
  LabelPlace,
  SeriesOptions,
} from './library-options.ts'
import type { RangeData } from './value-spans.ts'

/** Makes bars of a series. */
export function toBars(series: SeriesOptions, itemStyle: ItemStyle): SeriesOptions {
  return {
    ...series,
    type: 'bar',
    // Of those narrower than a pixel only the longest is drawn: a hundred thousand would take seconds.
    sampling: 'minmax',
    itemStyle,
  }
}

/** Inside a bar that hangs down, its start is where others end. */
const turnedPlaces: ReadonlyMap<unknown, LabelPlace> = new Map([
  ['insideTop', 'insideBottom'],
  ['insideBottom', 'insideTop'],
  ['insideLeft', 'insideRight'],
  ['insideRight', 'insideLeft'],
])

/** Bars that hang down have their labels below them. */
function labelLosses({ label, data }: SeriesOptions): SeriesOptions {
  const isLoss = (value: unknown) => Number(value) < 0
  const values = data as readonly unknown[]
  if (!label || !values.some(isLoss)) return {}
  const turned = turnedPlaces.get(label.position)
  if (turned) {
    const place = { position: turned }
    return { data: values.map(value => (isLoss(value) ? { value, label: place } : value)) }
  }
  const isBeyond = label.position === 'top' || label.position === 'right'
  return isBeyond ? { label: { ...label, position: 'outside' } } : {}
}

const isBar = ({ type }: SeriesOptions) => type === 'bar'
const isOnSecond = ({ xAxisIndex, yAxisIndex }: SeriesOptions) =>
  xAxisIndex === 1 || yAxisIndex === 1

/** The chart library's own place for series. */
const usualLayer = 2
/** What is drawn over what. */
const layers: ReadonlyMap<unknown, number> = new Map([
  ['area', usualLayer],
  ['bar', usualLayer + 0.1],
  ['line', usualLayer + 0.2],
])
/** What is on the second axis of values lies so many layers in front of its like on the first. */
const secondAxisLayers = 0.5

/** Bars that stand beside each other in a category. */
interface BarGroup {
  readonly bars: readonly SeriesOptions[]
  /** between two bars, in percent of their width; negative where they overlap */
  readonly gap: number
  /** between the bars of two categories, in percent of the room for a category */
  readonly categoryGap: number
}

/**
 * Gives the bars their widths, where the chart says something of them. Those on the second axis then stand
 * before the others, not beside them. Without a gap width the plot stays as it is: layers, the labels of losses and the
 * places of error bars are only set together with the widths.
 */
export function spaceBars(plot: ChartOptions, chart: ChartConfig): ChartOptions {
  const gapWidth = chart.getGapWidth()
  if (!isNumber(gapWidth)) return plot
  const bars = plot.series.filter(isBar)
  const behind = makeGroup(
    bars.filter(one => !isOnSecond(one)),
    { gapWidth, overlap: chart.getOverlap() },
  )
  const before = makeGroup(bars.filter(isOnSecond), {
    gapWidth: chart.getGapWidth2(),
    overlap: chart.getOverlap2(),
  })
  const isTwofold = behind.bars.length > 0 && before.bars.length > 0
  const [below] = [plot.xAxis].flat()
  const across = below?.type === 'category' ? 'xAxis' : 'yAxis'
  const names = [plot[across] ?? []].flat()
  const series = plot.series.map(one => {
    const { standsOn } = one
    if (standsOn !== undefined) {
      const bar = standsOn < 0 ? undefined : plot.series[standsOn]
      return bar ? standOnBar(one, bar, isOnSecond(bar) ? before : behind) : one
    }
    const isBefore = isOnSecond(one)
    const kind = one.areaStyle ? 'area' : one.type
    const z = (layers.get(kind) ?? usualLayer) + (isBefore ? secondAxisLayers : 0)
    if (!isBar(one)) return { ...one, z }
    return {
      ...one,
      ...labelLosses(one),
      z,
      ...toSpacing(isBefore ? before : behind),
      ...(isBefore && isTwofold && { [`${across}Index`]: names.length }),
    }
  })
  if (!isTwofold) return { ...plot, series }
  // The library has all bars on one axis of categories side by side: those before the others get a copy of it.
  return { ...plot, series, [across]: [...names, copyUnseen(names[0]!)] }
}

/** Error bars of a series stand in the middle of its bars. */
function standOnBar(span: SeriesOptions, bar: SeriesOptions, group: BarGroup) {
  const stacks = [...new Set(group.bars.map(one => one.stack ?? one))]
  const at = stacks.indexOf(bar.stack ?? bar)
  if (at < 0) return span
  const [gap, categoryGap] = [group.gap / 100, group.categoryGap / 100]
  const width = (1 - categoryGap) / (stacks.length + (stacks.length - 1) * gap)
  const offset = (at - (stacks.length - 1) / 2) * width * (1 + gap)
  const ranges = span.data as readonly RangeData[]
  return { ...span, data: ranges.map(([place, from, to]) => [place, from, to, offset]) }
}

/** percent of a bar's width, as office programs allow */
const mostGap = 500

/**
 * The chart stores the gap between two categories in percent of a bar's width. The library wants it in percent of the
 * room that a category has with its gap.
 */
function makeGroup(
  bars: readonly SeriesOptions[],
  stored: { readonly gapWidth: unknown; readonly overlap: unknown },
): BarGroup {
  const gap = clamp(Number(stored.gapWidth) || 0, 0, mostGap)
  const overlap = clamp(Number(stored.overlap) || 0, -100, 100)
  const count = new Set(bars.map(({ stack }, at) => stack ?? at)).size
  const width = count * 100 - (count - 1) * overlap
  return { bars, gap: -overlap, categoryGap: (100 * gap) / (width + gap) }
}

const toSpacing = ({ gap, categoryGap }: BarGroup): SeriesOptions => ({
  barGap: `${gap}%`,
  barCategoryGap: `${categoryGap}%`,
})

const copyUnseen = ({ type, data, inverse }: AxisOptions): AxisOptions => ({
  type,
  data,
  inverse,
  ...unseen,
})
