/*
 * Chooses how a chart is converted and runs the conversion. Whether the chart was imported picks a
 * strategy, which pairs habits with a map from chart type to converter class. The class is
 * instantiated anew for each call with the model and those habits, and its `convert` returns the
 * options.
 */
import { CHART_TYPE } from '../config/vocabulary.ts'
import type { ChartModel } from '../model.ts'
import { AreaChartOptionConverter } from './area-chart.ts'
import { BarChartOptionConverter } from './bar-chart.ts'
import { BarLineChartOptionConverter } from './bar-line-chart.ts'
import type { ChartOptionConverter } from './converter.ts'
import type { ChartHabits } from './habits/chart-habits.ts'
import { officeCharts } from './habits/office-charts.ts'
import { OfficePieOptionConverter } from './habits/office-pie-chart.ts'
import { ownCharts } from './habits/own-charts.ts'
import type { ChartOptions } from './library-options.ts'
import { LineChartOptionConverter } from './line-chart.ts'
import { PieChartOptionConverter } from './pie-chart.ts'
import { RadarChartOptionConverter } from './radar-chart.ts'
import { ScatterChartOptionConverter } from './scatter-chart.ts'

type Converter = new (model: ChartModel, habits: ChartHabits) => ChartOptionConverter

/** How the charts of one origin are drawn. */
interface ChartStrategy {
  readonly habits: ChartHabits
  /** by the chart's type */
  readonly converters: ReadonlyMap<string, Converter>
}

const converters: ReadonlyMap<string, Converter> = new Map<string, Converter>([
  [CHART_TYPE.LINE, LineChartOptionConverter],
  [CHART_TYPE.AREA, AreaChartOptionConverter],
  [CHART_TYPE.BAR, BarChartOptionConverter],
  [CHART_TYPE.PIE, PieChartOptionConverter],
  [CHART_TYPE.SCATTER, ScatterChartOptionConverter],
  [CHART_TYPE.HYBRID, BarLineChartOptionConverter],
])

const own: ChartStrategy = { habits: ownCharts, converters }
/**
 * In a map built from entries the last one for a key wins, so imported charts share every
 * converter except that for pies.
 */
const imported: ChartStrategy = {
  habits: officeCharts,
  converters: new Map([...converters, [CHART_TYPE.PIE, OfficePieOptionConverter]]),
}

/** The chart library's options for a chart in a container of that size. */
export function convertChart(
  model: ChartModel,
  width?: number,
  height?: number,
): ChartOptions | undefined {
  const chart = model.ensureChart()
  const { habits, converters } = chart.getIsImported() ? imported : own
  // Roundness goes before the type: a round line chart becomes a radar chart, and the map isn't
  // asked.
  const Converter = chart.getIsRound() ? RadarChartOptionConverter : converters.get(chart.getType())
  // A type that the map lacks gives undefined, so callers must be ready for a chart without
  // options.
  return Converter && new Converter(model, habits).convert(width, height)
}
