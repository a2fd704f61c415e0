import { usualChartSize } from '../chart-data.ts'
import { mostSeries } from '../chart-json.ts'
import { parseHexColor } from '../colors.ts'
import type { SeriesConfig } from '../config/series.ts'
import { toGroundGradient } from '../gradient.ts'
import type { FormatAxis } from '../model.ts'
import { mostMarkers, type PreparedSeries } from './drawn-data.ts'
import { getBorder } from './filling.ts'
import type { ChartFrame } from './frame.ts'
import { convertLegend, getLegendContent, type LegendEntry } from './legend.ts'
import type { ChartOptions, SeriesOptions, ShownValue } from './library-options.ts'
import { mostPointedAt, noSymbol } from './marker.ts'
import { removeNamePrefix } from './name-prefix.ts'
import { getValueAxis, SeriesLabelConverter } from './series-labels.ts'
import { toTextOptions } from './text-options.ts'
import { convertTitles } from './titles.ts'
import { tooltipOptions, toTooltipMarkup } from './tooltip.ts'

/** How a bar, mark or slice looks while it is pointed at. */
export const emphasis = {
  itemStyle: { shadowColor: 'rgba(0,0,0,0.5)', shadowBlur: 6, shadowOffsetY: 2 },
} as const

/** Turns a chart into the options of the chart library. */
export abstract class ChartOptionConverter extends SeriesLabelConverter {
  convert(width?: number, height?: number): ChartOptions {
    this.prepareData()
    const entries = this.#withoutLeftOut(this.getLegendEntries())
    const { habits } = this
    const listed = getLegendContent(this.model, entries, habits.legend)
    const size = { width: width || usualChartSize.width, height: height || usualChartSize.height }
    const frame = habits.createFrame(this.model, listed, size)
    const plot = this.convertPlot(frame)
    return {
      title: convertTitles(this.model, frame, habits.titleLine),
      legend: convertLegend(this.model, entries, frame, habits.legend),
      ...this.#frameChart(plot),
      // The library gives them in turn to the series without a colour of their own.
      color: this.getColors().filter((_, at) => !hasOwnColor(plot.series[at])),
      backgroundColor:
        toGroundGradient(this.model.ensureChart().getBackgroundGradient()) ??
        parseHexColor(this.getBackground()),
      textStyle: toTextOptions(this.model.ensureGlobalTextStyle()),
      tooltip: tooltipOptions,
      animation: false,
    }
  }

  /** A second grid, in which nothing stands, draws the line around the whole chart. */
  #frameChart(plot: ChartOptions): ChartOptions {
    const border = getBorder(this.model.ensureChart())
    if (!border.borderWidth) return plot
    const inset = Number(border.borderWidth) / 2
    const sides = { left: inset, top: inset, right: inset, bottom: inset }
    const edge = { ...sides, ...border, show: true, backgroundColor: 'transparent' }
    const grids = [plot.grid ?? { show: false }].flat()
    return { ...plot, grid: [...grids, edge] }
  }

  /** The series, and what stands around them in the plot area. */
  protected convertPlot(_frame: ChartFrame): ChartOptions {
    const series = this.series.map((one, position) => {
      const options = this.convertSeries(one, this.getSeriesConfig(position))
      // An unseen symbol takes as long to draw as others: there is one only where it holds a label or a tooltip.
      const hasTooltips = options.symbolSize !== 0 && this.#canPoint
      const isSeen = options.symbol !== noSymbol && options.symbolSize !== 0
      const needsSymbol = isSeen || hasTooltips || options.label
      return {
        ...options,
        ...this.#joinLine(options),
        ...(!needsSymbol && { symbol: 'none' }),
        // Of a line, the library leaves out points that stand close or have no name at the axis, and labels with them.
        ...(options.type === 'line' && (isSeen || options.label) && { showAllSymbol: true }),
      }
    })
    return { series }
  }

  /** Whether points that can't be seen can be pointed at: not where hundreds of lines run through each other. */
  get #canPoint(): boolean {
    const places = Math.min(this.categoryIndexes.length, mostPointedAt)
    return this.model.hasTooltips() && places * this.series.length <= mostMarkers
  }

  #joinLine({ lineStyle }: SeriesOptions): SeriesOptions {
    const join = this.habits.lineJoin
    return lineStyle && join ? { lineStyle: { ...lineStyle, join } } : {}
  }

  protected convertSeries({ name, data }: PreparedSeries, config: SeriesConfig): SeriesOptions {
    const formatter = (shown: ShownValue) => this.getTooltip(shown, config)
    const options = { name, data, emphasis, tooltip: { formatter } }
    const label = config.ensureLabel()
    return label.getHidden() || this.isCrowded
      ? options
      : { ...options, label: this.convertLabel(label, config) }
  }

  protected getTooltip(shown: ShownValue, config: SeriesConfig): string {
    return toTooltipMarkup({
      category: shown.name,
      series: removeNamePrefix(shown.seriesName ?? ''),
      value: this.formatTooltipValue(shown.value, getValueAxis(config)),
      color: shown.color,
      paletteColor: this.getColor(config.index),
    })
  }

  protected formatTooltipValue(value: unknown, axis: FormatAxis): string {
    return this.format(value, axis)
  }

  protected getLegendEntries(): LegendEntry[] {
    const entries = this.series.map(({ name }, at) => {
      const index = this.seriesIndexes[at]!
      return { name, icon: this.getLegendIcon(at), color: this.getColor(index), index }
    })
    const order = this.model.ensureChartLegend().getOrder()
    if (!Array.isArray(order)) return entries
    const named = order
      .slice(0, mostSeries)
      .flatMap(index => entries[this.seriesIndexes.indexOf(index)] ?? [])
    return [...new Set([...named, ...entries])]
  }

  #withoutLeftOut(entries: LegendEntry[]): LegendEntry[] {
    const leftOut = this.model.ensureChartLegend().getLeftOut()
    if (!Array.isArray(leftOut)) return entries
    const indexes = new Set(leftOut)
    return entries.filter(({ index }) => !indexes.has(index))
  }

  protected getLegendIcon(_position: number): string {
    return 'rect'
  }
}

/** Bars that are coloured one by one still take a colour for the legend. */
function hasOwnColor(series: SeriesOptions | undefined): boolean {
  const color = series?.itemStyle?.color
  return color !== undefined && typeof color !== 'function'
}
