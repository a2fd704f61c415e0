import type { ChartConfig } from '../config/chart.ts'
import { isNumber } from '../values.ts'
import { unseen } from './axis-look.ts'
import { makeGroup, standOnBar, toSpacing } from './bar-groups.ts'
import { labelLosses } from './label-losses.ts'
import type { AxisOptions, ChartOptions, SeriesOptions } from './library-options.ts'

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

/**
 * Lays the series over each other, and gives bars their widths, where the chart says something of these. Bars on the
 * second axis then stand before the others, not beside them. Without a gap width the plot stays as the library has it.
 */
export function arrangeSeries(plot: ChartOptions, chart: ChartConfig): ChartOptions {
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

const copyUnseen = ({ type, data, inverse }: AxisOptions): AxisOptions => ({
  type,
  data,
  inverse,
  ...unseen,
})
