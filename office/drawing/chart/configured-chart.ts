import type { AxisConfig, MajorGridLinesConfig, ScalingConfig } from './config/axis.ts'
import type { ChartConfig } from './config/chart.ts'
import { chartConfigClasses } from './config/chart-config-classes.ts'
import type { ChartConfigClass, ChartConfigOwner } from './config/config-item.ts'
import type { LabelConfig } from './config/label.ts'
import type { LegendConfig } from './config/legend.ts'
import type { PlotAreaConfig, SeriesList } from './config/plot-area.ts'
import type { SeriesConfig } from './config/series.ts'
import type { TextStyleConfig } from './config/text-style.ts'
import type { TitleConfig } from './config/title.ts'
import { isDefined, isEmpty, isNumber, type JsonRecord } from './values.ts'

const titleKeys = ['title', 'subtitle', 'xTitle', 'yTitle', 'y2Title'] as const
export type TitleKey = (typeof titleKeys)[number]

/** Without the axis that faces "x": only files give a chart that one, and no command changes it. */
const axisKeys = ['x', 'y', 'y2'] as const
export type AxisKey = (typeof axisKeys)[number]

type SeriesVisitor = (series: SeriesConfig, index: number, count: number) => unknown

/**
 * What a chart is set to: its configuration, with a way to each item in it. `ensure…` makes an item that is missing; those
 * that take a key of any type give null for one that they don't know.
 */
export abstract class ConfiguredChart implements ChartConfigOwner {
  readonly #chart: ChartConfig
  readonly #optionCfg: unknown

  /** `optionCfg` is what a kind of chart needs beside its configuration: the attributes of its node, or its sheet. */
  constructor(chartCfg?: unknown, optionCfg?: unknown) {
    const RootClass = this.getConfigCls('chart') as new (
      ...args: ConstructorParameters<ChartConfigClass>
    ) => ChartConfig
    this.#chart = new RootClass(this, chartCfg)
    this.#optionCfg = optionCfg
  }

  getOptionCfg(): unknown {
    return this.#optionCfg
  }

  getConfig(): { readonly chartCfg: JsonRecord | null; readonly optionCfg: unknown } {
    return { chartCfg: this.getChartCfg(), optionCfg: this.getOptionCfg() }
  }

  /** The data only come along where `optionCfg` has them. */
  clone(): this {
    const ModelClass = this.constructor as new (chartCfg: unknown, optionCfg: unknown) => this
    return new ModelClass(this.getChartCfg(), this.getOptionCfg())
  }

  /** The constructor asks for it: an override can't use fields of its class. */
  getConfigMap(): Readonly<Record<string, ChartConfigClass>> {
    return chartConfigClasses
  }

  getConfigCls(name: string): ChartConfigClass | undefined {
    const classes = this.getConfigMap()
    return Object.hasOwn(classes, name) ? classes[name] : undefined
  }

  build(): JsonRecord | null {
    return this.#chart.build()
  }

  getChartCfg(): JsonRecord | null {
    return this.build()
  }

  compute(withData?: boolean): Record<string, unknown> {
    return this.#chart.compute(withData)
  }

  ensureChart(): ChartConfig {
    return this.#chart
  }

  ensureChartTitle(): TitleConfig {
    return this.#chart.ensureTitle()
  }

  ensureChartSubtitle(): TitleConfig {
    return this.#chart.ensureSubtitle()
  }

  ensureChartLegend(): LegendConfig {
    return this.#chart.ensureLegend()
  }

  ensureChartLegendStyle(): TextStyleConfig {
    return this.ensureChartLegend().ensureTextStyle()
  }

  ensureGlobalTextStyle(): TextStyleConfig {
    return this.#chart.ensureTextStyle()
  }

  ensurePlotArea(): PlotAreaConfig {
    return this.#chart.ensurePlotArea()
  }

  ensureSeries(index: number): SeriesConfig
  ensureSeries(): SeriesList
  ensureSeries(index?: number): SeriesConfig | SeriesList {
    const plotArea = this.ensurePlotArea()
    return isNumber(index) ? plotArea.ensureSeries(index) : plotArea.ensureSeries()
  }

  ensureSeriesLabel(index: number): LabelConfig {
    return this.ensureSeries(index).ensureLabel()
  }

  ensureSeriesLabelStyle(index: number): TextStyleConfig {
    return this.ensureSeriesLabel(index).ensureTextStyle()
  }

  /** The first series holds the settings of a pie. */
  ensurePieSeries(): SeriesConfig {
    return this.ensureSeries(0)
  }

  ensurePieLabel(): LabelConfig {
    return this.ensureSeriesLabel(0)
  }

  ensurePieLabelStyle(): TextStyleConfig {
    return this.ensureSeriesLabelStyle(0)
  }

  ensureXAxis(): AxisConfig {
    return this.ensurePlotArea().ensureXAxis()
  }

  ensureYAxis(): AxisConfig {
    return this.ensurePlotArea().ensureYAxis()
  }

  ensureYAxis2(): AxisConfig {
    return this.ensurePlotArea().ensureYAxis2()
  }

  ensureTitle(key: unknown): TitleConfig | null {
    if (key === 'title') return this.ensureChartTitle()
    if (key === 'subtitle') return this.ensureChartSubtitle()
    if (key === 'xTitle') return this.ensureXAxis().ensureTitle()
    if (key === 'yTitle') return this.ensureYAxis().ensureTitle()
    if (key === 'y2Title') return this.ensureYAxis2().ensureTitle()
    return null
  }

  ensureTitleStyle(key: unknown): TextStyleConfig | null {
    return this.ensureTitle(key)?.ensureTextStyle() ?? null
  }

  ensureAxis(key: unknown): AxisConfig | null {
    if (key === 'x') return this.ensureXAxis()
    if (key === 'y') return this.ensureYAxis()
    if (key === 'y2') return this.ensureYAxis2()
    return null
  }

  ensureAxisScaling(key: unknown): ScalingConfig | null {
    return this.ensureAxis(key)?.ensureScaling() ?? null
  }

  ensureAxisMajorGridLines(key: unknown): MajorGridLinesConfig | null {
    return this.ensureAxis(key)?.ensureMajorGridLines() ?? null
  }

  ensureAxisLabel(key: unknown): LabelConfig | null {
    return this.ensureAxis(key)?.ensureLabel() ?? null
  }

  ensureAxisLabelStyle(key: unknown): TextStyleConfig | null {
    return this.ensureAxisLabel(key)?.ensureTextStyle() ?? null
  }

  /** Without a key, every title. */
  handleTitle(
    key: unknown,
    visit: (title: TitleConfig, key: TitleKey) => unknown,
    thisArg?: unknown,
  ): void {
    for (const each of isEmpty(key) ? titleKeys : titleKeys.filter(one => one === key)) {
      visit.call(thisArg, this.ensureTitle(each)!, each)
    }
  }

  /** Without a key, every axis that has one. */
  handleAxis(
    key: unknown,
    visit: (axis: AxisConfig, key: AxisKey) => unknown,
    thisArg?: unknown,
  ): void {
    for (const each of isEmpty(key) ? axisKeys : axisKeys.filter(one => one === key)) {
      visit.call(thisArg, this.ensureAxis(each)!, each)
    }
  }

  /** Without an index, every series of the data. */
  handleSeries(
    index: unknown,
    visit: (series: SeriesConfig, index: number) => unknown,
    thisArg?: unknown,
  ): void {
    if (isNumber(index)) {
      visit.call(thisArg, this.ensureSeries(index), index)
      return
    }
    for (let each = 0; each < this.getSeriesCount(); each++) {
      visit.call(thisArg, this.ensureSeries(each), each)
    }
  }

  /** Ends at the first visit that gives something, and gives that. */
  forEachSeries(visit: SeriesVisitor, thisArg?: unknown, includeConfig = false): unknown {
    const count = this.getSeriesCount(includeConfig)
    for (let index = 0; index < count; index++) {
      const result = visit.call(thisArg, this.ensureSeries(index), index, count)
      if (isDefined(result)) return result
    }
    return undefined
  }

  /** Visits every series of the data, and those that have settings but no data. */
  forEachStoredSeries(visit: (series: SeriesConfig, index: number) => void): void {
    const visitOnly: SeriesVisitor = (series, index) => {
      visit(series, index)
    }
    this.forEachSeries(visitOnly, null, true)
  }

  /** Ends at the first visit that gives false. */
  eachSeries(visit: SeriesVisitor): void {
    this.forEachSeries((series, index, count) =>
      visit(series, index, count) === false ? false : undefined,
    )
  }

  // The items ask for these, which depend on the data.
  abstract getSeriesCount(includeConfig?: boolean): number
  abstract getSeriesThemeColors(): readonly string[]
  abstract dataHasCat(): boolean
  abstract dataHasTx(): boolean
  abstract getSourceSeriesCat(): unknown
  abstract getSourceSeriesTx(index: number): unknown
  abstract getSourceSeriesVal(index: number): unknown
}
