/*
 * Builds the chart library's options for bar charts: the base class converts plot and series, and
 * the overrides here turn each series into bars, lying or upright. Where a single series has its
 * bars listed in the legend, control takes a second path. The categories then become the legend's
 * entries, and a pie of radius 0 gets slices with the same names, since the library ties legend
 * and slices together by name.
 */
import { mostSeries } from '../chart-json.ts'
import { hasUprightBars } from '../config/chart.ts'
import type { SeriesConfig } from '../config/series.ts'
import { LABEL_POSITION, type LabelPosition } from '../config/vocabulary.ts'
import { arrangeSeries } from './arrange-series.ts'
import { toBars } from './bar-groups.ts'
import { cutName } from './cut-name.ts'
import type { PreparedSeries } from './drawn-data.ts'
import type { ChartFrame } from './frame.ts'
import type { LegendEntry } from './legend.ts'
import type { ChartOptions, LabelPlace, SeriesOptions } from './library-options.ts'
import { splitLevels } from './name-levels.ts'
import { addNamePrefix } from './name-prefix.ts'
import { StackableChartOptionConverter } from './stackable-chart.ts'

export class BarChartOptionConverter extends StackableChartOptionConverter {
  get #isUpright(): boolean {
    return hasUprightBars(this.model.ensureChart())
  }

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    const plot = arrangeSeries(super.convertPlot(frame), this.model.ensureChart())
    // The pie comes last, so the series before it keep their indexes.
    return this.#listsBars ? { ...plot, series: [...plot.series, this.#nameBars()] } : plot
  }

  /**
   * With two or more series the setting has no effect, and the legend names the series.
   */
  get #listsBars(): boolean {
    return this.series.length === 1 && this.model.ensureChartLegend().getListsBars()
  }

  /** The library's legend has series or slices, but no bars. So each bar gets a slice in a pie that isn't seen. */
  #nameBars(): SeriesOptions {
    const config = this.getSeriesConfig(0)
    const data = this.getLegendEntries().map(({ name }, at) => {
      return { name, value: 1, itemStyle: { color: this.getBarColor(config, at) } }
    })
    const hidden = { show: false }
    return { type: 'pie', radius: 0, data, label: hidden, labelLine: hidden, silent: true }
  }

  protected override getLegendEntries(): LegendEntry[] {
    if (!this.#listsBars) return super.getLegendEntries()
    // The cap holds for the slices of the unseen pie too, as they are made from these entries.
    return this.categories.slice(0, mostSeries).map((category, at) => {
      const { inner, outer } = splitLevels(category)
      // Counted from 1: 0 stands before the name of the series itself, which may be the same.
      const name = addNamePrefix(cutName([...outer, inner].join(' ')), at + 1)
      // Relies on `categoryIndexes` running parallel to `categories`, with no entry missing.
      const index = this.categoryIndexes[at]!
      return { name, icon: 'rect', color: this.getColor(0), index }
    })
  }

  protected override hasBars(): boolean {
    return true
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): SeriesOptions {
    // `toBars` comes after the base conversion, so its type, sampling and item style replace those
    // set there.
    return toBars(super.convertSeries(series, config), this.getBarStyle(config))
  }

  protected override get valueAxisIndex(): 'xAxisIndex' | 'yAxisIndex' {
    return this.#isUpright ? 'yAxisIndex' : 'xAxisIndex'
  }

  protected override getLabelPosition(position: LabelPosition): LabelPlace {
    return getBarLabelPosition(position, this.#isUpright)
  }
}

export function getBarLabelPosition(position: LabelPosition, isUpright: boolean): LabelPlace {
  if (position === LABEL_POSITION.INSIDE_CENTER) return 'inside'
  if (position === LABEL_POSITION.INSIDE_BASE) return isUpright ? 'insideBottom' : 'insideLeft'
  if (position === LABEL_POSITION.INSIDE_END) return isUpright ? 'insideTop' : 'insideRight'
  // Whatever isn't inside goes beyond the end of the bar.
  return isUpright ? 'top' : 'right'
}
