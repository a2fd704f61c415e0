import { CHART_TYPE } from '../config/vocabulary.ts'
import type { ChartModel } from '../model.ts'
import { AreaChartOptionConverter } from './area-chart.ts'
import { BarChartOptionConverter } from './bar-chart.ts'
import { BarLineChartOptionConverter } from './bar-line-chart.ts'
import type { ChartOptionConverter } from './converter.ts'
import type { ChartOptions } from './library-options.ts'
import { LineChartOptionConverter } from './line-chart.ts'
import { PieChartOptionConverter } from './pie-chart.ts'
import { RadarChartOptionConverter } from './radar-chart.ts'
import { ScatterChartOptionConverter } from './scatter-chart.ts'

const converters = new Map<string, new (model: ChartModel) => ChartOptionConverter>([
  [CHART_TYPE.LINE, LineChartOptionConverter],
  [CHART_TYPE.AREA, AreaChartOptionConverter],
  [CHART_TYPE.BAR, BarChartOptionConverter],
  [CHART_TYPE.PIE, PieChartOptionConverter],
  [CHART_TYPE.SCATTER, ScatterChartOptionConverter],
  [CHART_TYPE.HYBRID, BarLineChartOptionConverter],
])

/** The chart library's options for a chart in a container of that size, by the chart's type. */
export function convertChart(
  model: ChartModel,
  width?: number,
  height?: number,
): ChartOptions | undefined {
  const chart = model.ensureChart()
  const Converter = chart.getIsRound() ? RadarChartOptionConverter : converters.get(chart.getType())
  if (!Converter) return undefined
  const converter = new Converter(model)
  converter.initData()
  return converter.convert(width, height)
}
