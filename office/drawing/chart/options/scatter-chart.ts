import type { CellValue } from '../chart-data.ts'
import type { AxisConfig } from '../config/axis.ts'
import type { SeriesConfig } from '../config/series.ts'
import type { FormatAxis } from '../model.ts'
import type { NumberShape } from '../number-shape.ts'
import { isNumber } from '../values.ts'
import { AxisChartOptionConverter } from './axis-chart.ts'
import { belowPlot, besidePlot } from './axis-look.ts'
import { type AcrossAxis, getValueEnds } from './axis-place.ts'
import type { PreparedSeries } from './drawn-data.ts'
import { getBorder } from './filling.ts'
import type { ChartFrame } from './frame.ts'
import type { ChartOptions, SeriesOptions, ShownValue } from './library-options.ts'
import { getLineOptions } from './line-chart.ts'
import { getMarkerIcon, getMarkerStyle, getMarkerSymbol } from './marker.ts'
import { thinPoints } from './thin-points.ts'

/**
 * From 3000 points on, the chart library would draw a series in slices, of which a picture taken at once has only the
 * first. As one shape they need no slices.
 */
const drawnAtOnce = { progressive: 0, large: true, largeThreshold: 3000 } as const

/** Of the plot area's shorter side, as office programs draw the largest bubble. */
const bubbleShare = 0.25
/** Files may enlarge all bubbles, up to three times. */
const mostShare = 3
/** px; a smaller one can't be seen */
const leastBubble = 3

/** Points at a category's number, or at its place where no category is a number. */
export class ScatterChartOptionConverter extends AxisChartOptionConverter {
  /** px across */
  #largestBubble = 0

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    const { width, height, bound } = frame
    const side = Math.min(width - bound.left - bound.right, height - bound.top - bound.bottom)
    this.#largestBubble = Math.max(0, side) * bubbleShare
    return super.convertPlot(frame)
  }

  /** Points may stand in any order, unless lines join them. */
  protected override thin(
    places: readonly number[],
    labels: readonly CellValue[],
    series: readonly (readonly CellValue[])[],
  ): readonly number[] {
    const isCloud = !this.seriesIndexes.some(index =>
      this.#isJoined(this.model.ensureSeries(index)),
    )
    if (!isCloud) return super.thin(places, labels, series)
    const hasNumbers = !this.#treatsAsText && labels.some(isNumber)
    const toX = getSpacing(this.model.ensureXAxis())
    const toY = getSpacing(this.model.ensureYAxis())
    const across = (place: number) => toX(hasNumbers ? labels[place] : place)
    const heights = series.map(data => (place: number) => toY(data[place]))
    return thinPoints(places, across, heights, this.mostPoints)
  }

  /** Whether a line goes through the points. */
  #isJoined(series: SeriesConfig): boolean {
    return this.habits.joinsPoints && (series.getLineStyle()?.getWidth(true) ?? 0) > 0
  }

  get #treatsAsText(): boolean {
    return this.model.ensureXAxis().getTreatAsText()
  }

  protected override prepareCategories(labels: readonly CellValue[]): unknown[] {
    if (this.#treatsAsText) return super.prepareCategories(labels)
    return labels.map(label => (isNumber(label) ? label : null))
  }

  protected override convertAxes(): Pick<ChartOptions, 'xAxis' | 'yAxis'> {
    if (this.#treatsAsText) return super.convertAxes()
    return {
      xAxis: this.convertValueAxis(this.model.ensureXAxis(), belowPlot, 'x'),
      yAxis: this.convertValueAxes(besidePlot),
    }
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): SeriesOptions {
    const facing = this.model.ensurePlotArea().getXAxis2()
    const options = {
      ...super.convertSeries(series, config),
      ...(facing && config.getRightAxis() && { xAxisIndex: 1 }),
    }
    const opacity = config.getOpacity(true)
    const data = this.#treatsAsText ? series.data : this.#toPoints(series.data)
    const points: SeriesOptions = this.#isJoined(config)
      ? { ...options, data, ...getLineOptions(config, this.model.ensurePlotArea()) }
      : {
          ...options,
          data,
          type: 'scatter',
          ...getMarkerSymbol(config),
          itemStyle: {
            ...(isNumber(opacity) && { opacity }),
            ...getBorder(config),
            ...getMarkerStyle(config),
          },
          ...drawnAtOnce,
          ...this.#sizePoints(config),
        }
    const standOut = config.getPointColors() ?? config.getPointMarkers()
    // As one shape, points would all look the same.
    return standOut ? this.colorMarks({ ...points, large: false }, config) : points
  }

  #sizePoints(config: SeriesConfig): SeriesOptions {
    const sizes = config.getPointSizes()
    if (!Array.isArray(sizes)) return {}
    const symbolSize = (_value: unknown, { dataIndex }: ShownValue) => {
      const share = sizes[this.categoryIndexes[dataIndex]!]
      return isNumber(share) && share > 0
        ? Math.max(leastBubble, Math.min(share, mostShare) * this.#largestBubble)
        : 0
    }
    return { symbolSize, large: false }
  }

  protected override getPlaces(): (index: number) => number | undefined {
    return this.#treatsAsText ? super.getPlaces() : place => place
  }

  protected override get isPlotted(): boolean {
    return !this.#treatsAsText
  }

  protected override getAxisAcross(key: FormatAxis): AcrossAxis {
    if (this.#treatsAsText) return super.getAxisAcross(key)
    return getValueEnds(key === 'x' ? this.model.getCrossedAxis() : this.model.ensureXAxis())
  }

  protected override getLegendIcon(position: number): string {
    const series = this.getSeriesConfig(position)
    if (this.#isJoined(series)) return this.habits.legend.lineIcon(series)
    const icon = getMarkerIcon(series)
    // The icon for points without marks is a line, and none joins these.
    return icon === 'line' ? 'rect' : icon
  }

  protected override formatTooltipValue(value: unknown, axis: FormatAxis): string {
    if (!Array.isArray(value)) return super.formatTooltipValue(value, axis)
    return `${this.format(value[0], 'x')},${this.format(value[1], axis)}`
  }

  protected override formatLabelValue(
    value: unknown,
    axis: FormatAxis,
    numbers: NumberShape | null,
  ): string {
    return super.formatLabelValue(Array.isArray(value) ? value[1] : value, axis, numbers)
  }

  #toPoints(values: readonly unknown[]): unknown[] {
    const hasNumbers = this.categories.some(isNumber)
    return values.map((value, at) => [
      hasNumbers ? this.categories[at] : this.categoryIndexes[at],
      value,
    ])
  }
}

/** Turns values into numbers that are as far from one another as the values are on the axis. */
function getSpacing(axis: AxisConfig): (value: unknown) => number | null {
  const isLogarithmic = axis.ensureScaling().getLog()
  return value => {
    if (!isNumber(value) || (isLogarithmic && value <= 0)) return null
    return isLogarithmic ? Math.log(value) : value
  }
}
