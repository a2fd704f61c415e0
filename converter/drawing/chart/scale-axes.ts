import { partition } from 'es-toolkit'
import { withoutDrift } from '#common/without-drift.ts'
import { scaleAxis } from '#office/drawing/chart/auto-scale.ts'
import { type Extent, extentOf, uniteExtents } from '#office/drawing/chart/value-extent.ts'
import type { ChartAxisJson } from './chart-json.ts'
import type { ChartPlot } from './chart-plot.ts'
import type { ReadAxes } from './plot-axes.ts'
import { isBubbles, type PlotGroup } from './plot-group.ts'
import type { ReadSeries } from './read-series.ts'
import { widenExtent } from './size-bubbles.ts'

/** Gives the axes the ends and steps that the file leaves open, by what the series need. */
export function scaleAxes(
  { xAxis, xAxis2, yAxis, yAxis2 }: ReadAxes,
  { kind, shown: series }: Pick<ChartPlot, 'kind' | 'shown'>,
): void {
  const groups = [...new Set(series.map(({ group }) => group))]
  const [onFirst, onSecond] = partition(groups, ({ axis2 }) => !axis2)
  for (const [axis, members] of [
    [yAxis, onFirst],
    [yAxis2, onSecond],
  ] as const) {
    if (members.some(({ stacking }) => stacking === 'shares')) countInPercent(axis)
    scaleAxis(axis, extentUp(members, series))
  }
  // Beside other series, points stand among the categories of these, and may have an axis of their own there.
  if (kind !== 'scatter') {
    const points = groups.filter(group => group.kind === 'scatter')
    if (xAxis2?.facesNames) scaleAxis(xAxis2, extentAcross(points, series))
    return
  }
  // Without an axis of their own the points of the second pair go by the first.
  scaleAxis(xAxis, extentAcross(xAxis2 ? onFirst : groups, series))
  scaleAxis(xAxis2, extentAcross(onSecond, series))
}

const extentUp = (groups: readonly PlotGroup[], series: readonly ReadSeries[]) =>
  uniteExtents(
    groups.map(group => {
      const rows = series.filter(one => one.group === group).map(({ values }) => values)
      return roomFor(group, extentOf(rows, group.stacking !== undefined))
    }),
  )

/** The extent of the points' x. */
const extentAcross = (groups: readonly PlotGroup[], series: readonly ReadSeries[]) =>
  uniteExtents(
    groups.map(group => {
      const members = series.filter(one => one.group === group)
      const places = members.map(({ categories }) => categories.map(Number))
      return roomFor(group, extentOf(places, false))
    }),
  )

/** Files count the ends and steps of shares in parts of the whole. */
function countInPercent(axis: ChartAxisJson | undefined): void {
  if (!axis) return
  const { scaling, step } = axis
  scaling.max = withoutDrift(100 * (scaling.max ?? 1))
  if (scaling.min !== undefined) scaling.min = withoutDrift(100 * scaling.min)
  if (step) axis.step = withoutDrift(100 * step)
}

const roomFor = (group: PlotGroup, extent: Extent | undefined) =>
  isBubbles(group) ? widenExtent(extent) : extent
