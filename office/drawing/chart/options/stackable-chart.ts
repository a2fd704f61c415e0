import type { CellValue } from '../chart-data.ts'
import type { SeriesConfig } from '../config/series.ts'
import { GROUPING } from '../config/vocabulary.ts'
import { AxisChartOptionConverter } from './axis-chart.ts'
import type { PreparedSeries } from './drawn-data.ts'
import type { AxisOptions, SeriesOptions } from './library-options.ts'

/** A gap in a stack would let the series above it fall. */
export const fillStackGaps = (values: readonly unknown[]): unknown[] =>
  values.map(value => value ?? 0)

/** Charts whose series may stand on each other. */
export abstract class StackableChartOptionConverter extends AxisChartOptionConverter {
  /** Charts of files that show shares are "stacked", too, and have the percentages as values. */
  protected get isStacked(): boolean {
    return this.model.ensureChart().getGrouping() === GROUPING.STACKED
  }

  protected override prepareValues(values: readonly CellValue[]): unknown[] {
    const prepared = super.prepareValues(values)
    return this.isStacked ? fillStackGaps(prepared) : prepared
  }

  protected override convertValueAxis(
    ...args: Parameters<AxisChartOptionConverter['convertValueAxis']>
  ): AxisOptions {
    const options = super.convertValueAxis(...args)
    return this.isStacked ? { ...options, scale: false } : options
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): SeriesOptions {
    const options = super.convertSeries(series, config)
    // Any two names will do: series on different axes don't stand on each other.
    const stack = config.getRightAxis() ? 's0' : 's1'
    if (this.isStacked) return { ...options, stack }
    // A chart may have series that stand on each other beside others that don't.
    return config.getStacked() ? { ...options, stack, data: fillStackGaps(series.data) } : options
  }
}
