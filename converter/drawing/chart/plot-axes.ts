import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { ChartPlotAreaJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, isOn } from './child-values.ts'
import type { PlotAxes, PlotGroup } from './plot-group.ts'
import { readAxis, readNumberFormat } from './read-axis.ts'
import type { ReadSeries } from './read-series.ts'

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
  const [first, up] = groups[0]?.axes ?? []
  // Points stand among the names of other series, wherever both have their axes.
  const across = groups.map(({ axes }) => axes[0]).find(hasNames) ?? first
  const second = groups.find(({ axis2 }) => axis2)
  const facing = across === first ? (second?.axes[0] ?? findFacing(groups, all)) : first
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
    xAxis2: isFacing
      ? { ...read(facing), facesNames: (hasNames(across) && !hasNames(facing)) || undefined }
      : undefined,
    yAxis: up && read(up),
    yAxis2: second && read(second.axes[1]),
  }
}

const hasNames = (axis: XmlElement | undefined): boolean =>
  axis !== undefined && axis.name !== 'c:valAx'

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
