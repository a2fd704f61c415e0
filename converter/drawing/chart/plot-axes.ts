import { partition } from 'es-toolkit'
import { withoutDrift } from '#common/without-drift.ts'
import { scaleAxis } from '#office/drawing/chart/auto-scale.ts'
import { type Extent, extentOf, uniteExtents } from '#office/drawing/chart/value-extent.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { ChartAxisJson, ChartPlotAreaJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, isOn } from './child-values.ts'
import { showDisplayUnit } from './display-units.ts'
import { plainNumbers, readNumberShape } from './number-shape.ts'
import { isBubbles, type PlotAxes, type PlotGroup } from './plot-group.ts'
import { readAxis, readNumberFormat } from './read-axis.ts'
import type { ReadSeries } from './read-series.ts'
import { widenExtent } from './size-bubbles.ts'

export type ReadAxes = Pick<ChartPlotAreaJson, 'xAxis' | 'xAxis2' | 'yAxis' | 'yAxis2'>

/**
 * Reads the axes that series go by: the first pair, and the one opposite each of them, at the top (`facing`) or at the
 * right. Ends, steps and number formats that the file leaves open are still missing: `scaleAxes` and `formatAxes` add them.
 */
export function readAxes(
  groups: readonly PlotGroup[],
  all: PlotAxes,
  source: ChartSource,
): ReadAxes {
  const read = (axis: XmlElement | undefined) =>
    readAxis(axis, all.get(childValue(axis, 'c:crossAx')), source)
  const [across, up] = groups[0]?.axes ?? []
  const second = groups.find(({ axis2 }) => axis2)
  const facing = second?.axes[0] ?? findFacing(groups, all)
  const isFacing = facing && facing !== across && !isOn(facing, 'c:delete') && !repeatsNames(facing)
  // Half a bar would stand beyond either end.
  const reachesEnds =
    childValue(up, 'c:crossBetween') === 'midCat' && groups.every(({ kind }) => kind !== 'bar')
  return {
    xAxis: across && {
      ...read(across),
      reachesEnds: (reachesEnds && across.name !== 'c:valAx') || undefined,
    },
    // Without a second axis, all series have the scale of the first.
    xAxis2: isFacing ? read(facing) : undefined,
    yAxis: up && read(up),
    yAxis2: second && read(second.axes[1]),
  }
}

/** Whether an axis of names stands at the left or below, where the first one has the same names. */
const repeatsNames = (axis: XmlElement) =>
  axis.name !== 'c:valAx' &&
  !/[tr]/.test(childValue(axis, 'c:axPos') ?? '') &&
  ['autoZero', 'min'].includes(childValue(axis, 'c:crosses') ?? '')

/** OpenDocument charts may repeat the names on top, by an axis that no series uses. */
function findFacing(groups: readonly PlotGroup[], all: PlotAxes): XmlElement | undefined {
  return [...all.values()].find(
    axis => childValue(axis, 'c:axPos') === 't' && groups.every(({ axes }) => !axes.includes(axis)),
  )
}

/** The number format of the categories. */
export const labelFormat = (
  axis: XmlElement | undefined,
  series: readonly ReadSeries[],
): string | undefined =>
  readNumberFormat(childElement(axis, 'c:numFmt')) ??
  series.find(({ categoryFormat }) => categoryFormat)?.categoryFormat

/** Gives the axes their number formats and units. An axis of values without a format has that of its first values. */
export function formatAxes(
  { xAxis, xAxis2, yAxis, yAxis2 }: ReadAxes,
  series: readonly ReadSeries[],
  source: ChartSource,
): void {
  for (const axis2 of [false, true]) {
    const axis = axis2 ? yAxis2 : yAxis
    const members = series.filter(({ group }) => group.axis2 === axis2)
    const [first] = members
    if (!axis || !first) continue
    if (first.group.stacking === 'shares') axis.numberFormat = '0"%"'
    formatLabels(axis, axis.numberFormat ?? first.format)
    showDisplayUnit(axis, first.group.axes[1], members, source)
  }
  if (series[0]?.group.kind !== 'scatter') return
  const second = series.find(({ group }) => group.axis2)
  for (const [axis, one] of [
    [xAxis, series[0]],
    [xAxis2, second],
  ] as const) {
    if (!axis) continue
    // The axis keeps the format, as a chart in a sheet may have a copy of its values, and then no cells to ask for it.
    if (!axis.numberFormat && one?.categoryFormat) axis.numberFormat = one.categoryFormat
    formatLabels(axis, axis.numberFormat)
    showDisplayUnit(axis, one?.group.axes[0], [], source)
  }
}

function formatLabels(axis: ChartAxisJson, format: string | undefined): void {
  axis.label.numbers = readNumberShape(format) ?? plainNumbers
}

/** Gives the axes the ends and steps that the file leaves open, by what the series need. */
export function scaleAxes(
  { xAxis, xAxis2, yAxis, yAxis2 }: ReadAxes,
  series: readonly ReadSeries[],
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
  if (groups[0]?.kind !== 'scatter') return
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
