import { colorOr, parseHexColor } from '../colors.ts'
import type { LabelConfig } from '../config/label.ts'
import { paletteColor } from '../config/palette.ts'
import type { CellValue } from '../data-table.ts'
import { getLegendSide } from '../plot-bound.ts'
import { PLOT_STYLE } from '../plot-style.ts'
import { ensureString } from '../values.ts'
import {
  ChartOptionConverter,
  type ChartOptions,
  emphasis,
  type Options,
  type ShownValue,
} from './converter.ts'
import type { ChartFrame } from './frame.ts'
import type { LegendEntry } from './legend.ts'
import { addNamePrefix, removeNamePrefix } from './name-prefix.ts'
import { toTextOptions } from './text-style.ts'
import { toTooltipMarkup } from './tooltip.ts'

/** The first series as slices, one for each category; the settings are always those of series 0. */
export class PieChartOptionConverter extends ChartOptionConverter {
  override initData(): void {
    super.initData()
    this.series = this.series.slice(0, 1)
  }

  protected override prepareCategories(labels: readonly CellValue[]): string[] {
    return labels.map((label, position) => addNamePrefix(ensureString(label), position))
  }

  /** A slice has no sign. */
  protected override prepareValues(values: readonly CellValue[]): unknown[] {
    return values.map((value, position) => ({
      name: this.categories[position],
      value: value === null ? null : Math.abs(Number(value)),
    }))
  }

  protected override convertPlot({ bound, width, height }: ChartFrame): ChartOptions {
    const settings = this.model.ensurePieSeries()
    const plotWidth = width - bound.left - bound.right
    const plotHeight = height - bound.top - bound.bottom
    const radius = Math.max(Math.min(plotWidth, plotHeight) / 2, 0)
    const hole = (settings.getPieHoleSize() / 100) * radius
    // The box that labels are kept in: it ends at the legend. The centre is measured from its left.
    const labelLeft = getLegendSide(this.model) === 'left' ? bound.left - PLOT_STYLE.plotGap : 0
    const pie = {
      type: 'pie',
      data: this.series[0]?.data ?? [],
      emphasis,
      selectedMode: false,
      center: [bound.left + plotWidth / 2 - labelLeft, bound.top + plotHeight / 2],
      radius: [hole, radius],
      itemStyle: { borderColor: parseHexColor(colorOr('#FFFFFF00', settings.getPieBorderColor())) },
      tooltip: { formatter: (slice: ShownValue) => this.#getSliceTooltip(slice) },
      label: this.#convertSliceLabel(settings.ensureLabel()),
      labelLine: { length: 8, length2: 6 },
      left: labelLeft,
      right: bound.right - PLOT_STYLE.plotGap,
    }
    return { series: [pie] }
  }

  protected override getColors(): string[] {
    return this.categoryIndexes.map(index => this.getColor(index))
  }

  protected override getLegendEntries(): LegendEntry[] {
    const colors = this.getColors()
    return this.categories.map((name, at) => {
      return { name: ensureString(name), icon: 'rect', color: colors[at]! }
    })
  }

  #convertSliceLabel(label: LabelConfig): Options {
    const showCat = label.getShowCat()
    const showVal = label.getShowVal()
    const showPercent = label.getShowPercent()
    const formatter = ({ name, value, percent = 0 }: ShownValue) => {
      const parts: string[] = []
      // The library's own whole numbers are bent until their sum is 100.
      const share = `${Math.round(percent)}%`
      if (showCat) parts.push(removeNamePrefix(name))
      if (showVal) parts.push(this.format(value, 'y1'))
      if (showPercent) parts.push(parts.length ? `(${share})` : share)
      return parts.join(' ')
    }
    const show = showCat || showVal || showPercent
    return { ...toTextOptions(label.ensureTextStyle()), show, formatter, overflow: 'break' }
  }

  #getSliceTooltip({ name, value, color, dataIndex }: ShownValue): string {
    const index = this.categoryIndexes[dataIndex] ?? 0
    return toTooltipMarkup({
      category: removeNamePrefix(name),
      series: '',
      value: this.format(value, 'y1'),
      color,
      paletteColor: paletteColor(this.model.getSeriesThemeColors(), index),
    })
  }
}
