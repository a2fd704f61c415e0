import { clamp, sum } from 'es-toolkit'
import { colorOr, parseHexColor } from '../colors.ts'
import type { LabelConfig } from '../config/label.ts'
import { paletteColor } from '../config/palette.ts'
import type { SeriesConfig } from '../config/series.ts'
import { LABEL_POSITION } from '../config/vocabulary.ts'
import type { CellValue } from '../data-table.ts'
import type { LinearGradient } from '../gradient.ts'
import { writeNumber } from '../number-shape.ts'
import { getLegendSide } from '../plot-bound.ts'
import { PLOT_STYLE } from '../plot-style.ts'
import { ensureString, isNumber } from '../values.ts'
import { ChartOptionConverter, emphasis, type ShownValue } from './converter.ts'
import { getPointGradient } from './filling.ts'
import type { ChartFrame } from './frame.ts'
import { joinSlices } from './join-slices.ts'
import type { LegendEntry } from './legend.ts'
import type { ChartOptions, LabelOptions, SeriesOptions } from './library-options.ts'
import { addNamePrefix, removeNamePrefix } from './name-prefix.ts'
import { breakSliceLabel, placeSliceLabels } from './slice-label-places.ts'
import { toTextOptions } from './text-style.ts'
import { toTooltipMarkup } from './tooltip.ts'

/** percent */
const mostExplosion = 400

/** Up to so many slices are drawn as they are. */
const mostSlices = 1000
/** Of a pie with more. There is no room for the labels of narrower slices, and each is measured. */
const leastLabelledShare = 1 / 200

/** The first series as slices, one for each category; the settings are always those of series 0. */
export class PieChartOptionConverter extends ChartOptionConverter {
  /** the sizes of the slices by source place, where some stand for several */
  #joined: ReadonlyMap<number, number> = new Map()
  /** the size of the smallest of those that may have a label */
  #leastLabelled = 0

  override initData(): void {
    super.initData()
    this.series = this.series.slice(0, 1)
  }

  protected override thin(
    places: readonly number[],
    _labels: readonly CellValue[],
    series: readonly (readonly CellValue[])[],
  ): readonly number[] {
    if (places.length <= mostSlices || !series[0]) return places
    this.#joined = joinSlices(places, series[0])
    this.#leastLabelled = leastLabelledShare * sum([...this.#joined.values()])
    return [...this.#joined.keys()]
  }

  protected override prepareCategories(labels: readonly CellValue[]): string[] {
    return labels.map((label, position) => addNamePrefix(ensureString(label), position))
  }

  /** A slice has no sign. */
  protected override prepareValues(values: readonly CellValue[]): unknown[] {
    return values.map((value, position) => ({
      name: this.categories[position],
      value:
        this.#joined.get(this.categoryIndexes[position]!) ??
        (value === null ? null : Math.abs(Number(value))),
    }))
  }

  protected override convertPlot({ bound, width, height }: ChartFrame): ChartOptions {
    const settings = this.model.ensurePieSeries()
    const plotWidth = width - bound.left - bound.right
    const plotHeight = height - bound.top - bound.bottom
    const explosion = clamp(Number(settings.getExplosion()) || 0, 0, mostExplosion) / 100
    const radius = Math.max(Math.min(plotWidth, plotHeight) / 2 / (1 + explosion), 0)
    const firstAngle = settings.getFirstAngle()
    const borderWidth = Number(settings.getBorderWidth()) || 0
    const hole = (settings.getPieHoleSize() / 100) * radius
    // The box that labels are kept in: it ends at the legend. The centre is measured from its left.
    const labelLeft = getLegendSide(this.model) === 'left' ? bound.left - PLOT_STYLE.plotGap : 0
    const inside = this.#placeLabels(settings.ensureLabel(), radius)
    const pie: SeriesOptions = {
      type: 'pie',
      data: (this.series[0]?.data ?? []).map((slice, at) => {
        const size = this.#joined.get(this.categoryIndexes[at]!) ?? this.#leastLabelled
        const isNarrow = size < this.#leastLabelled
        // An empty label would keep its line.
        const isSilent = isNarrow || this.getOwnText(settings.ensureLabel(), at)?.text === ''
        if (!isSilent) return inside[at] ? { ...(slice as object), label: inside[at] } : slice
        return {
          ...(slice as object),
          labelLine: { show: false },
          ...(isNarrow && { label: { show: false } }),
        }
      }),
      emphasis,
      selectedMode: false,
      center: [bound.left + plotWidth / 2 - labelLeft, bound.top + plotHeight / 2],
      radius: [hole, radius],
      ...(explosion > 0 && {
        selectedOffset: radius * explosion,
        selectedMap: this.#findExploded(settings),
      }),
      ...(isNumber(firstAngle) && firstAngle !== 0 && { startAngle: 90 - firstAngle }),
      ...(settings.getIsBackwards() && { clockwise: false }),
      itemStyle: {
        borderColor: parseHexColor(colorOr('#FFFFFF00', settings.getPieBorderColor())),
        ...(borderWidth > 0 && { borderWidth }),
      },
      tooltip: { formatter: (slice: ShownValue) => this.#getSliceTooltip(slice) },
      label: this.#convertSliceLabel(settings.ensureLabel(), radius),
      labelLine: { length: 8, length2: 6 },
      left: labelLeft,
      right: bound.right - PLOT_STYLE.plotGap,
    }
    return { series: [pie] }
  }

  protected override getColors(): (string | LinearGradient)[] {
    const settings = this.model.ensurePieSeries()
    return this.categoryIndexes.map(index => {
      return getPointGradient(settings, index) ?? this.getColor(index)
    })
  }

  protected override getLegendEntries(): LegendEntry[] {
    return this.categories.map((name, at) => {
      const index = this.categoryIndexes[at]!
      return { name: ensureString(name), icon: 'rect', color: this.getColor(index), index }
    })
  }

  /** The library moves those that are selected. */
  #findExploded(settings: SeriesConfig): Record<string, boolean> {
    const some = settings.getExplodedSlices()
    const moved = new Set(Array.isArray(some) ? some : this.categoryIndexes)
    return Object.fromEntries(
      this.categories.map((name, at) => [String(name), moved.has(this.categoryIndexes[at])]),
    )
  }

  #convertSliceLabel(label: LabelConfig, radius: number): LabelOptions {
    const show = label.getShowCat() || label.getShowVal() || label.getShowPercent()
    const isInside = this.isImported && label.getPosition().startsWith('in')
    const style = toTextOptions(label.ensureTextStyle())
    const formatter = (shown: ShownValue) => {
      const text = this.#writeSliceLabel(label, shown)
      return isInside ? breakSliceLabel(text, style, radius) : text
    }
    return {
      ...style,
      ...{ show, formatter, overflow: 'break' },
      ...(isInside && { position: 'inside' }),
    }
  }

  #writeSliceLabel(
    label: LabelConfig,
    { name, value, percent = 0, dataIndex }: ShownValue,
  ): string {
    const own = this.getOwnText(label, dataIndex)
    if (own) return own.text
    const [showVal, numbers, separator] = [
      label.getShowVal(),
      label.getNumbers(),
      label.getSeparator(),
    ]
    const parts: string[] = []
    // The library's own whole numbers are bent until their sum is 100.
    const share = (!showVal && writeNumber(percent / 100, numbers)) || `${Math.round(percent)}%`
    if (label.getShowCat()) parts.push(removeNamePrefix(name))
    if (showVal) parts.push(this.formatLabelValue(value, 'y1', numbers))
    if (label.getShowPercent()) {
      parts.push(parts.length > 0 && separator === null ? `(${share})` : share)
    }
    return parts.join(separator ?? ' ')
  }

  /** The labels that stand inside their slices, where those do that have the room. */
  #placeLabels(label: LabelConfig, radius: number): (LabelOptions | undefined)[] {
    if (label.getPosition() !== LABEL_POSITION.BEST_FIT) return []
    const data = (this.series[0]?.data ?? []) as readonly ShownValue[]
    const sizes = data.map(({ value }) => Number(value) || 0)
    const whole = sum(sizes) || 1
    const style = toTextOptions(label.ensureTextStyle())
    const slices = data.map(({ name, value }, dataIndex) => {
      const size = sizes[dataIndex]!
      const shown = { name, value, percent: (size / whole) * 100, dataIndex }
      return { size, label: breakSliceLabel(this.#writeSliceLabel(label, shown), style, radius) }
    })
    const settings = this.model.ensurePieSeries()
    const places = placeSliceLabels(slices, style, {
      radius,
      firstAngle: Number(settings.getFirstAngle()) || 0,
      isBackwards: settings.getIsBackwards(),
    })
    return places.map((offset, at) => {
      return offset && { position: 'inside', offset, formatter: () => slices[at]!.label }
    })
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
