import { type CellValue, usualChartSize } from '../chart-data.ts'
import { mostSeries } from '../chart-json.ts'
import { colorOr, parseHexColor } from '../colors.ts'
import type { LabelConfig } from '../config/label.ts'
import { paletteColor } from '../config/palette.ts'
import type { SeriesConfig } from '../config/series.ts'
import { BLANK_AS, DEFAULT, LABEL_POSITION, type LabelPosition } from '../config/vocabulary.ts'
import { type LinearGradient, toGroundGradient, toLinearGradient } from '../gradient.ts'
import type { ChartModel, FormatAxis } from '../model.ts'
import { type NumberShape, writeNumber } from '../number-shape.ts'
import { ensureString, isEmpty, isNumber, isString } from '../values.ts'
import { colorNumbers } from './color-numbers.ts'
import { cutName } from './cut-name.ts'
import { getBorder, getLabelGround, letterEdge } from './filling.ts'
import type { ChartFrame } from './frame.ts'
import type { ChartHabits } from './habits/chart-habits.ts'
import { type LabelText, readLabelText } from './label-text.ts'
import { convertLegend, getLegendContent, type LegendEntry } from './legend.ts'
import type {
  ChartOptions,
  LabelOptions,
  LabelPlace,
  SeriesOptions,
  ShownValue,
} from './library-options.ts'
import { hasMarker, mostPointedAt, noSymbol } from './marker.ts'
import { addNamePrefix, removeNamePrefix } from './name-prefix.ts'
import { styleSingleLabels } from './own-label-styles.ts'
import { toTextOptions } from './text-options.ts'
import { thinCategories } from './thin-categories.ts'
import { convertTitles } from './titles.ts'
import { tooltipOptions, toTooltipMarkup } from './tooltip.ts'

export interface PreparedSeries {
  readonly name: string
  readonly data: readonly unknown[]
}

/** More can't be read, and each takes longer than its point. */
const mostLabels = 4000
/** In the labels of all series together: each letter is drawn with an edge. */
const mostLabelLetters = 40_000

/** Points without marks: there is no room to tell more apart, and each takes its time. */
const mostUnmarked = 10_000
/** Each takes twice as long as a point of a line, and covers a few of them. */
const mostMarkers = 5000

/** How a bar, mark or slice looks while it is pointed at. */
export const emphasis = {
  itemStyle: { shadowColor: 'rgba(0,0,0,0.5)', shadowBlur: 6, shadowOffsetY: 2 },
} as const

/**
 * Turns a chart into the options of the chart library. Categories and series without content are left
 * out; colours and settings go by the place that a series had before. In converters, that is its `index`, and `position` its
 * place among those that are drawn; likewise for categories.
 */
export abstract class ChartOptionConverter {
  protected readonly model: ChartModel
  protected readonly habits: ChartHabits
  /** the source places of the categories and series that are drawn */
  protected categoryIndexes: readonly number[] = []
  protected seriesIndexes: readonly number[] = []
  protected categories: readonly unknown[] = []
  protected series: readonly PreparedSeries[] = []
  #crowded: boolean | undefined

  constructor(model: ChartModel, habits: ChartHabits) {
    this.model = model
    this.habits = habits
  }

  /** How many points are drawn at most, in all series together. */
  protected get mostPoints(): number {
    const hasMarkers = this.seriesIndexes.some(index => hasMarker(this.model.ensureSeries(index)))
    return hasMarkers ? mostMarkers : mostUnmarked
  }

  /**
   * Finds out which series and categories are drawn, and their values. The series come first: how many categories have
   * room goes by them (`mostPoints`, `thin`).
   */
  protected prepareData(): void {
    this.seriesIndexes = placesOfFalse(this.model.getEmptySeries()).slice(0, mostSeries)
    const labels = this.model.getSeriesCat()
    const series = this.model.calcSeriesData()
    this.categoryIndexes = this.thin(
      placesOfFalse(this.model.getEmptyCategory()),
      labels,
      this.seriesIndexes.map(index => series[index]!.data),
    )
    this.categories = this.prepareCategories(
      this.categoryIndexes.map(at => toShownName(labels[at] ?? null)),
    )
    this.series = this.seriesIndexes.map((index, position) => {
      const { name, data } = series[index]!
      const values = this.categoryIndexes.map(at => data[at] ?? null)
      return { name: addNamePrefix(cutName(name), position), data: this.prepareValues(values) }
    })
  }

  /** Leaves out categories that nobody would see. */
  protected thin(
    places: readonly number[],
    _labels: readonly CellValue[],
    series: readonly (readonly CellValue[])[],
  ): readonly number[] {
    return thinCategories(places, series, this.mostPoints)
  }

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
        parseHexColor(this.#getBackground()),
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

  protected prepareCategories(labels: readonly CellValue[]): unknown[] {
    return labels.map(label => (isEmpty(label) ? '' : label))
  }

  protected prepareValues(values: readonly CellValue[]): unknown[] {
    const isZero = this.model.ensurePlotArea().getBlankAs() === BLANK_AS.ZERO
    const missing = isZero && this.habits.fillsGaps ? 0 : null
    return values.map(value => (isNumber(value) ? value : missing))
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

  /** There are too many labels, or too long ones, to be read or drawn. */
  protected get isCrowded(): boolean {
    this.#crowded ??=
      this.categoryIndexes.length * this.series.length > mostLabels ||
      this.#countLetters() > mostLabelLetters
    return this.#crowded
  }

  #countLetters(): number {
    const places = this.categoryIndexes.map((_, at) => at)
    return this.seriesIndexes.reduce((all, index) => {
      const label = this.model.ensureSeries(index).ensureLabel()
      if (label.getHidden() || !label.getTexts()) return all
      return places.reduce((sum, at) => sum + (this.getOwnText(label, at)?.text.length ?? 0), all)
    }, 0)
  }

  protected convertLabel(label: LabelConfig, config: SeriesConfig): LabelOptions {
    const position = this.getLabelPosition(label.getPosition(), config)
    const isInside = position.startsWith('inside')
    const ground = getLabelGround(label)
    const outerEdge = ground ? 0 : letterEdge
    const text = toTextOptions(label.ensureTextStyle())
    const write = ({ value, dataIndex }: ShownValue) => this.writeLabel(value, dataIndex, config)
    const ownStyles = label.getOwnStyles()
    const styles = Array.isArray(ownStyles) ? this.categoryIndexes.map(at => ownStyles[at]) : []
    return {
      ...text,
      show: true,
      position,
      ...(label.getRotate() && { rotate: label.getRotate() }),
      ...ground,
      textBorderWidth: isInside ? this.habits.innerEdge : outerEdge,
      textBorderColor: isInside ? 'auto' : this.#getBackground(),
      ...styleSingleLabels(colorNumbers(label.getNumbers(), write), styles, text, write),
    }
  }

  /** `position` is that of the category among those that are drawn. */
  protected writeLabel(drawn: unknown, position: number, config: SeriesConfig): string {
    const category = this.categoryIndexes[position]!
    // A gap in a stack is drawn as nothing.
    const isGap = isEmpty(this.model.getSeriesVal(config.index, category))
    if (isGap && !this.habits.labelsGaps) return ''
    const label = config.ensureLabel()
    const { text, value } = this.getOwnText(label, position) ?? { text: '', value: null }
    if (value === undefined) return text
    // A number in a label is the value of the point's cell, where the chart draws another, such as a percentage. It is
    // a copy: the cell itself counts where the chart knows it.
    const written =
      value === null ? drawn : (this.model.getWholeValue(config.index, category) ?? value)
    return text + this.formatLabelValue(written, getValueAxis(config), label.getNumbers())
  }

  /** What the chart has written at a point itself. */
  protected getOwnText(label: LabelConfig, position: number): LabelText | undefined {
    return readLabelText(label.getTexts()?.[this.categoryIndexes[position]!])
  }

  protected getLabelPosition(position: LabelPosition, _config: SeriesConfig): LabelPlace {
    if (position === LABEL_POSITION.RIGHT) return 'right'
    if (position === LABEL_POSITION.BOTTOM) return 'bottom'
    if (position === LABEL_POSITION.INSIDE_CENTER) return this.habits.middlePlace
    return position === LABEL_POSITION.LEFT ? 'left' : 'top'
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

  /** A label may have a format of its own. */
  protected formatLabelValue(
    value: unknown,
    axis: FormatAxis,
    numbers: NumberShape | null,
  ): string {
    return writeNumber(value, numbers) ?? this.format(value, axis)
  }

  protected formatTooltipValue(value: unknown, axis: FormatAxis): string {
    return this.format(value, axis)
  }

  protected format(value: unknown, axis: FormatAxis): string {
    return ensureString(this.model.dataFormatter ? this.model.dataFormatter(value, axis) : value)
  }

  /** The colours of what is drawn, in its order. */
  protected getColors(): (string | LinearGradient)[] {
    return this.seriesIndexes.map(index => {
      return toLinearGradient(this.model.ensureSeries(index).getGradient()) ?? this.getColor(index)
    })
  }

  protected getColor(index: number): string {
    const { model } = this
    const color = paletteColor(model.getSeriesThemeColors(), index)
    return colorOr(color, model.getSeriesColor(index))
  }

  /** The settings of the series that is drawn at this position. */
  protected getSeriesConfig(position: number): SeriesConfig {
    return this.model.ensureSeries(this.seriesIndexes[position]!)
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

  #getBackground(): string {
    return colorOr(DEFAULT.BACKGROUND, this.model.ensureChart().getBackgroundColor())
  }
}

/** Bars that are coloured one by one still take a colour for the legend. */
function hasOwnColor(series: SeriesOptions | undefined): boolean {
  const color = series?.itemStyle?.color
  return color !== undefined && typeof color !== 'function'
}

export function getValueAxis(series: SeriesConfig): FormatAxis {
  return series.getRightAxis() ? 'y2' : 'y1'
}

function toShownName(label: CellValue): CellValue {
  return isString(label) ? cutName(label) : label
}

function placesOfFalse(flags: readonly boolean[]): number[] {
  return flags.flatMap((flagged, at) => (flagged ? [] : [at]))
}
