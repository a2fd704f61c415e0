import type { ChartAxisJson } from './chart-json.ts'
import type { ChartPlot } from './chart-plot.ts'
import { showDisplayUnit } from './display-units.ts'
import { plainNumbers, readNumberShape } from './number-shape.ts'
import type { ReadAxes } from './plot-axes.ts'

/** Gives the axes their number formats and units. An axis of values without a format has that of its first values. */
export function formatAxes(
  { xAxis, xAxis2, yAxis, yAxis2 }: ReadAxes,
  { kind, shown: series, source }: Pick<ChartPlot, 'kind' | 'shown' | 'source'>,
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
  const isScatter = kind === 'scatter'
  const facing = series.find(({ group }) => (isScatter ? group.axis2 : group.kind === 'scatter'))
  for (const [axis, one] of [
    [isScatter ? xAxis : undefined, series[0]],
    [isScatter || xAxis2?.facesNames ? xAxis2 : undefined, facing],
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
