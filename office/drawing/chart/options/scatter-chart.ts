import type { SeriesConfig } from '../config/series.ts'
import type { CellValue } from '../data-table.ts'
import type { FormatAxis } from '../model.ts'
import { isNumber } from '../values.ts'
import { AxisChartOptionConverter, BELOW, BESIDE } from './axis-chart.ts'
import type { Options, PreparedSeries } from './converter.ts'
import { getMarkerIcon, getMarkerSymbol } from './marker.ts'

/**
 * The chart library would draw thousands of points in slices, of which a picture taken at once has only
 * the first. As one shape for each series they need no slices.
 */
const drawnAtOnce = { progressive: 0, large: true, largeThreshold: 3000 } as const

/** Points at a category's number, or at its place where no category is a number. */
export class ScatterChartOptionConverter extends AxisChartOptionConverter {
  get #treatsAsText(): boolean {
    return this.model.ensureXAxis().getTreatAsText()
  }

  protected override prepareCategories(labels: readonly CellValue[]): unknown[] {
    if (this.#treatsAsText) return super.prepareCategories(labels)
    return labels.map(label => (isNumber(label) ? label : null))
  }

  protected override convertAxes(): { xAxis: unknown; yAxis: unknown } {
    if (this.#treatsAsText) return super.convertAxes()
    return {
      xAxis: this.convertValueAxis(this.model.ensureXAxis(), BELOW, 'x'),
      yAxis: this.convertValueAxes(BESIDE),
    }
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): Options {
    const options = super.convertSeries(series, config)
    const data = this.#treatsAsText ? series.data : this.#toPoints(series.data)
    return { ...options, data, type: 'scatter', ...getMarkerSymbol(config), ...drawnAtOnce }
  }

  protected override getAxisValues(key: FormatAxis): number[] {
    return key === 'x' ? this.categories.filter(isNumber) : super.getAxisValues(key)
  }

  protected override getLegendIcon(position: number): string {
    const icon = getMarkerIcon(this.getSeriesConfig(position))
    return icon === 'line' ? 'rect' : icon
  }

  protected override formatTooltipValue(value: unknown, axis: FormatAxis): string {
    if (!Array.isArray(value)) return super.formatTooltipValue(value, axis)
    return `${this.format(value[0], 'x')},${this.format(value[1], axis)}`
  }

  protected override formatLabelValue(value: unknown, axis: FormatAxis): string {
    return super.formatLabelValue(Array.isArray(value) ? value[1] : value, axis)
  }

  #toPoints(values: readonly unknown[]): unknown[] {
    const hasNumbers = this.categories.some(isNumber)
    return values.map((value, at) => [hasNumbers ? this.categories[at] : at, value])
  }
}
