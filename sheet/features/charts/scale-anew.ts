import { type ScaledAxis, scaleAxis } from '#office/drawing/chart/auto-scale.ts'
import type { AxisConfig } from '#office/drawing/chart/config/axis.ts'
import type { ChartModel } from '#office/drawing/chart/model.ts'
import { type Extent, extentOf, uniteExtents } from '#office/drawing/chart/value-extent.ts'
import { isNumber } from '#office/drawing/chart/values.ts'

/**
 * Sets the ends of a chart's axes by its present values, where the file leaves them open: formulas may give
 * other values than it has stored.
 */
export function scaleAnew(model: ChartModel): void {
  const count = model.getSeriesCount()
  const series = Array.from({ length: count }, (_, at) => model.ensureSeries(at))
  // Bubbles reach beyond their values.
  if (series.some(one => one.getPointSizes())) return
  const chart = model.ensureChart()
  const isMixed = chart.getType() === 'hybrid'
  for (const isSecond of [false, true]) {
    const axis = isSecond ? model.ensureYAxis2() : model.ensureYAxis()
    if (!followsValues(axis)) continue
    /** Values of series: by type those that are stacked on each other, under null those that start at the axis */
    const groups = new Map<string | null, (number | null)[][]>()
    series.forEach((one, at) => {
      if (one.getRightAxis() !== isSecond) return
      const isStacked = isMixed ? one.getStacked() : chart.getGrouping() === 'stacked'
      const key = isStacked ? String(one.getType()) : null
      const rows = groups.get(key) ?? []
      groups.set(key, rows)
      rows.push(toNumbers(model.getSeriesVal(at)))
    })
    const extents = [...groups].map(([key, rows]) => extentOf(rows, key !== null))
    follow(axis, uniteExtents(extents))
  }
  const across = model.ensureXAxis()
  if (chart.getType() === 'scatter' && followsValues(across)) {
    follow(across, extentOf([toNumbers(model.getSeriesCat())], false))
  }
}

const followsValues = (axis: AxisConfig) => axis.ensureScaling().getOpenEnds().length > 0

const toNumbers = (values: readonly unknown[]) =>
  values.map(value => (isNumber(value) ? value : null))

function follow(axis: AxisConfig, extent: Extent | undefined): void {
  if (!extent) return
  const scaling = axis.ensureScaling()
  const ends = scaling.getOpenEnds()
  const given = (end: 'min' | 'max', value: number | null) =>
    ends.includes(end) ? undefined : (value ?? undefined)
  const scaled: ScaledAxis = {
    scaling: {
      min: given('min', scaling.getMin()),
      max: given('max', scaling.getMax()),
      logBase: scaling.getLogBase() ?? undefined,
    },
    step: axis.getStep() ?? undefined,
  }
  scaleAxis(scaled, extent)
  const { min, max } = scaled.scaling
  scaling.setConfig('min', min)
  scaling.setConfig('max', max)
  axis.setTickNumber(scaled.tickNumber)
  axis.setStep(scaled.step)
}
