import { AxisConfig, MajorGridLinesConfig, ScalingConfig } from './axis.ts'
import { ChartConfig } from './chart.ts'
import type { ChartConfigClass } from './config-item.ts'
import { LabelConfig } from './label.ts'
import { LegendConfig } from './legend.ts'
import { LayoutConfig, PlotAreaConfig } from './plot-area.ts'
import { LineStyleConfig, MarkerConfig, SeriesConfig } from './series.ts'
import { TextStyleConfig } from './text-style.ts'
import { TitleConfig } from './title.ts'
import { ValueTableConfig } from './value-table.ts'

/** By `configName`. A model whose charts hold more gives a map with its own classes. */
export const chartConfigClasses: Readonly<Record<string, ChartConfigClass>> = {
  chart: ChartConfig,
  plotArea: PlotAreaConfig,
  axis: AxisConfig,
  scaling: ScalingConfig,
  majorGridLines: MajorGridLinesConfig,
  series: SeriesConfig,
  marker: MarkerConfig,
  lineStyle: LineStyleConfig,
  legend: LegendConfig,
  label: LabelConfig,
  title: TitleConfig,
  textStyle: TextStyleConfig,
  layout: LayoutConfig,
  valueTable: ValueTableConfig,
}
