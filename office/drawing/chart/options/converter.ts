import { parseHexColor } from '../colors.ts'
import type { LabelConfig } from '../config/label.ts'
import { paletteColor } from '../config/palette.ts'
import type { SeriesConfig } from '../config/series.ts'
import type { TitleConfig } from '../config/title.ts'
import type { LabelPosition } from '../config/vocabulary.ts'
import type { CellValue } from '../data-table.ts'
import type { ChartModel, FormatAxis } from '../model.ts'
import { PLOT_STYLE, type PlotBound } from '../plot-style.ts'
import { ensureString, isEmpty, isNumber } from '../values.ts'
import { convertLegend, type LegendEntry } from './legend.ts'
import { addNamePrefix, removeNamePrefix } from './name-prefix.ts'
import { toTextOptions } from './text-style.ts'
import { tooltipOptions, toTooltipMarkup } from './tooltip.ts'

/** The options of one part of a chart, in the chart library's words. */
export type Options = Readonly<Record<string, unknown>>

/** What the chart library is given to draw a whole chart. */
export interface ChartOptions extends Options {
  readonly series: readonly Options[]
}

/** What the chart library tells of the value that it asks a text for. */
export interface ShownValue {
  readonly name: string
  readonly seriesName?: string
  readonly value: unknown
  readonly color?: unknown
  readonly dataIndex: number
  /** of a pie's slice */
  readonly percent?: number
}

export interface PreparedSeries {
  readonly name: string
  readonly data: readonly unknown[]
}

const DEFAULT_WIDTH = 560
const DEFAULT_HEIGHT = 410

export const emphasis = {
  itemStyle: { shadowColor: 'rgba(0,0,0,0.5)', shadowBlur: 6, shadowOffsetY: 2 },
} as const

/**
 * Turns a chart into the options of the chart library. Categories and series without content are left
 * out; colours and settings go by the place that a series had before.
 */
export abstract class ChartOptionConverter {
  protected readonly model: ChartModel
  /** the source places of the categories and series that are drawn */
  protected categoryIndexes: readonly number[] = []
  protected seriesIndexes: readonly number[] = []
  protected categories: readonly unknown[] = []
  protected series: readonly PreparedSeries[] = []
  protected width = DEFAULT_WIDTH
  protected height = DEFAULT_HEIGHT
  protected bound: PlotBound = { top: 0, left: 0, right: 0, bottom: 0 }

  constructor(model: ChartModel) {
    this.model = model
  }

  initData(): void {
    this.categoryIndexes = placesOfFalse(this.model.getEmptyCategory())
    this.seriesIndexes = placesOfFalse(this.model.getEmptySeries())
    const labels = this.model.getSeriesCat()
    const series = this.model.calcSeriesData()
    this.categories = this.prepareCategories(this.categoryIndexes.map(at => labels[at] ?? null))
    this.series = this.seriesIndexes.map((index, position) => {
      const { name, data } = series[index]!
      const values = this.categoryIndexes.map(at => data[at] ?? null)
      return { name: addNamePrefix(name, position), data: this.prepareValues(values) }
    })
  }

  convert(width?: number, height?: number): ChartOptions {
    this.width = width || DEFAULT_WIDTH
    this.height = height || DEFAULT_HEIGHT
    this.bound = this.getPlotBound()
    const chart = this.model.ensureChart()
    return {
      title: this.convertTitles(),
      legend: convertLegend(this.model, this.getLegendEntries(), this.bound, this.width),
      series: this.convertAllSeries(),
      color: this.getColors(),
      backgroundColor: parseHexColor(chart.getBackgroundColor()),
      textStyle: toTextOptions(this.model.ensureGlobalTextStyle()),
      tooltip: tooltipOptions,
      animation: false,
    }
  }

  protected prepareCategories(labels: readonly CellValue[]): unknown[] {
    return labels.map(label => (isEmpty(label) ? '' : label))
  }

  protected prepareValues(values: readonly CellValue[]): unknown[] {
    return values.map(value => (isNumber(value) ? value : null))
  }

  protected convertAllSeries(): Options[] {
    return this.series.map((series, position) => {
      return this.convertSeries(series, this.getSeriesConfig(position))
    })
  }

  protected convertSeries({ name, data }: PreparedSeries, config: SeriesConfig): Options {
    const formatter = (shown: ShownValue) => this.getTooltip(shown, config)
    const options = { name, data, emphasis, tooltip: { formatter } }
    const label = config.ensureLabel()
    return label.getHidden() ? options : { ...options, label: this.convertLabel(label, config) }
  }

  protected convertLabel(label: LabelConfig, config: SeriesConfig): Options {
    const position = this.getLabelPosition(label.getPosition(), config)
    const background = this.model.ensureChart().getBackgroundColor()
    return {
      ...toTextOptions(label.ensureTextStyle()),
      show: true,
      position,
      textBorderWidth: 3,
      textBorderColor: position.startsWith('inside') ? 'auto' : background,
      formatter: ({ value }: ShownValue) => this.formatLabelValue(value, getValueAxis(config)),
    }
  }

  protected getLabelPosition(position: LabelPosition, _config: SeriesConfig): string {
    if (position === 'r') return 'right'
    if (position === 'b') return 'bottom'
    return position === 'l' ? 'left' : 'top'
  }

  protected getTooltip(shown: ShownValue, config: SeriesConfig): string {
    return toTooltipMarkup({
      category: shown.name,
      series: removeNamePrefix(shown.seriesName ?? ''),
      value: this.formatTooltipValue(shown.value, getValueAxis(config)),
      color: shown.color,
      paletteColor: paletteColor(this.model.getSeriesThemeColors(), config.index),
    })
  }

  protected formatLabelValue(value: unknown, axis: FormatAxis): string {
    return this.format(value, axis)
  }

  protected formatTooltipValue(value: unknown, axis: FormatAxis): string {
    return this.format(value, axis)
  }

  protected format(value: unknown, axis: FormatAxis): string {
    return ensureString(this.model.dataFormatter ? this.model.dataFormatter(value, axis) : value)
  }

  protected getColors(): string[] {
    return this.seriesIndexes.map(index => this.getColor(index))
  }

  protected getColor(index: number): string {
    const { model } = this
    return model.getSeriesColor(index) || paletteColor(model.getSeriesThemeColors(), index)
  }

  /** The settings of the series that is drawn at this position. */
  protected getSeriesConfig(position: number): SeriesConfig {
    return this.model.ensureSeries(this.seriesIndexes[position]!)
  }

  protected getLegendEntries(): LegendEntry[] {
    const colors = this.getColors()
    return this.series.map(({ name }, at) => {
      return { name, icon: this.getLegendIcon(at), color: colors[at]! }
    })
  }

  protected getLegendIcon(_position: number): string {
    return 'rect'
  }

  private getPlotBound(): PlotBound {
    const layout = this.model.ensurePlotArea().ensureLayout()
    if (!layout.getEnabled()) return this.model.calcPlotBound()
    const toPx = (centimetres: number | null) => (centimetres ?? 0) * PLOT_STYLE.cm2pxMultiplier
    return {
      top: toPx(layout.getTop()),
      left: toPx(layout.getLeft()),
      right: toPx(layout.getRight()),
      bottom: toPx(layout.getBottom()),
    }
  }

  private convertTitles(): Options {
    const { padding, titleGap } = PLOT_STYLE
    const title = this.model.ensureChartTitle()
    const subtitle = this.model.ensureChartSubtitle()
    const style = (item: TitleConfig) => toTextOptions(item.ensureTextStyle())
    return {
      top: padding.top,
      left: 'center',
      itemGap: titleGap,
      ...(title.getHidden() ? {} : { text: title.getText(), textStyle: style(title) }),
      ...(subtitle.getHidden()
        ? {}
        : { subtext: subtitle.getText(), subtextStyle: style(subtitle) }),
    }
  }
}

/** The value axis that a series is measured on. */
function getValueAxis(series: SeriesConfig): FormatAxis {
  return series.getRightAxis() ? 'y2' : 'y1'
}

function placesOfFalse(flags: readonly boolean[]): number[] {
  return flags.flatMap((flagged, at) => (flagged ? [] : [at]))
}
