import type { GridComponentOption } from 'echarts/components'
import { clamp, sum } from 'es-toolkit'
import type { CellValue } from '../chart-data.ts'
import { colorOr, parseHexColor, unseenColor } from '../colors.ts'
import type { LabelConfig } from '../config/label.ts'
import { paletteColor } from '../config/palette.ts'
import type { SeriesConfig } from '../config/series.ts'
import { LABEL_POSITION } from '../config/vocabulary.ts'
import type { LinearGradient } from '../gradient.ts'
import { writeNumber } from '../number-shape.ts'
import { getLegendSide } from '../plot-bound.ts'
import { PLOT_STYLE } from '../plot-style.ts'
import { ensureString, isNumber } from '../values.ts'
import { ChartOptionConverter, emphasis } from './converter.ts'
import { getLabelGround, getPointGradient, getSliceBorder } from './filling.ts'
import type { ChartFrame } from './frame.ts'
import { joinSlices } from './join-slices.ts'
import type { LegendEntry } from './legend.ts'
import type {
  ChartOptions,
  ItemStyle,
  LabelOptions,
  SeriesOptions,
  ShownValue,
} from './library-options.ts'
import { addNamePrefix, removeNamePrefix } from './name-prefix.ts'
import {
  breakSliceLabel,
  labelLine,
  type PieShape,
  placeSliceLabels,
} from './slice-label-places.ts'
import { toTextOptions } from './text-options.ts'
import { toTooltipMarkup } from './tooltip.ts'

/** Percent of the radius, as office programs allow */
const mostExplosion = 400

/** Up to so many slices are drawn as they are. */
export const mostSlices = 1000
/** Of a pie with more. There is no room for the labels of narrower slices, and each is measured. */
const leastLabelledShare = 1 / 200

/** The label of a slice, and the line that leads to it. */
export interface SliceLabel {
  readonly label: LabelOptions
  readonly labelLine: object
}

/** A category of a series, by its name with the prefix. */
export interface PieSlice {
  readonly name: string
  readonly value: number | null
}

/** How one series lies in the plot area, in px. */
interface PiePlace {
  readonly center: readonly [x: number, y: number]
  readonly inner: number
  readonly outer: number
  readonly room: PieRoom
}

/** px from the middle of a pie */
export interface PieRoom {
  /** to either side of the chart */
  readonly aside: number
  /** up and down, to where the chart has its labels */
  readonly upright: number
}

/** The first series as slices, one for each category; the settings are always those of series 0. */
export class PieChartOptionConverter extends ChartOptionConverter {
  /** the sizes of the slices by source place, where some stand for several */
  protected joined: ReadonlyMap<number, number> = new Map()
  /** the size of the smallest of those that may have a label */
  #leastLabelled = 0

  protected override prepareData(): void {
    super.prepareData()
    this.series = this.series.slice(0, this.mostRings)
  }

  protected override thin(
    places: readonly number[],
    _labels: readonly CellValue[],
    series: readonly (readonly CellValue[])[],
  ): readonly number[] {
    if (places.length <= mostSlices || !series[0]) return places
    this.joined = joinSlices(places, series[0])
    this.#leastLabelled = leastLabelledShare * sum([...this.joined.values()])
    return [...this.joined.keys()]
  }

  protected override prepareCategories(labels: readonly CellValue[]): string[] {
    return labels.map((label, position) => addNamePrefix(ensureString(label), position))
  }

  /** They stay as they are: `getSlices` makes slices of them. */
  protected override prepareValues(values: readonly CellValue[]): unknown[] {
    return [...values]
  }

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    const { bound, width, height, outside = bound } = frame
    const settings = this.model.ensurePieSeries()
    const plotWidth = width - bound.left - bound.right
    const plotHeight = height - bound.top - bound.bottom
    // Slices that stand off have their room, too.
    const radius = Math.min(plotWidth, plotHeight) / 2 / (1 + getExplosion(settings))
    const most = Math.max(0, radius)
    // The box that labels are kept in: it ends at the legend. The centre is measured from its left.
    const left = getLegendSide(this.model) === 'left' ? outside.left - PLOT_STYLE.plotGap : 0
    const center = [bound.left + plotWidth / 2 - left, bound.top + plotHeight / 2] as const
    const box = { left, right: outside.right - PLOT_STYLE.plotGap }
    const room = {
      aside: Math.min(center[0], width - box.right - left - center[0]),
      upright: Math.min(center[1] - outside.top, height - outside.bottom - center[1]),
    }
    const outer = frame.outside ? most : this.fitRadius(most, room.aside)
    const inner = (settings.getPieHoleSize() / 100) * outer

    const ground = this.getGround()
    const [x, y] = [left + center[0] - outer, center[1] - outer]
    const pies = this.#convertPies({ center, inner, outer, room })
    return {
      ...(ground && {
        grid: { ...ground, left: x, top: y, width: 2 * outer, height: 2 * outer },
      }),
      series: pies.map(pie => ({ ...pie, ...box })),
    }
  }

  /** One pie, or rings around each other. */
  #convertPies(place: PiePlace): SeriesOptions[] {
    const series = this.series.map((_, at) => {
      return { data: this.getSlices(at), config: this.#getSettings(at) }
    })
    const rings = series.filter(({ config }) => isRing(config))
    if (series.length < 2 || !rings.length) {
      return [this.#convertPie(series[0]?.data ?? [], this.model.ensurePieSeries(), place)]
    }
    const { inner: hole, outer: radius } = place
    const ringWidth = (radius - hole) / rings.length
    const converted = rings.map(({ data, config }, at) => {
      const inner = hole + at * ringWidth
      return this.#convertPie(data, config, { ...place, inner, outer: inner + ringWidth })
    })
    // Of several pies without a hole only one would be seen.
    const whole = series.find(({ config }) => !isRing(config))
    if (!whole) return converted
    const outer = hasUnseenSlices(whole.config) || !hole ? radius : hole
    return [...converted, this.#convertPie(whole.data, whole.config, { ...place, inner: 0, outer })]
  }

  /** How many series are drawn: as rings around each other, with a pie inside or over them. */
  protected get mostRings(): number {
    return 1
  }

  /** The radius, `most` or less: labels beside the pie may need room. `room` is px from its middle to either side. */
  protected fitRadius(most: number, _room: number): number {
    return most
  }

  /** What stands behind the pie. */
  protected getGround(): GridComponentOption | undefined {
    return undefined
  }

  protected showsLabels(label: LabelConfig): boolean {
    const isAsked = label.getShowCat() || label.getShowVal() || label.getShowPercent()
    return isAsked && !this.isCrowded
  }

  protected standsInside(_label: LabelConfig): boolean {
    return false
  }

  /** Whether labels stay inside, at the edge of the pie, also in slices without the room. */
  protected standsAtEdge(_label: LabelConfig, _settings: SeriesConfig): boolean {
    return false
  }

  /** The name of a slice, as its label writes it. */
  protected nameSlice(name: string): string {
    return name
  }

  /** What places the labels beside the pie one by one, each with its line. */
  protected placeOuterLabels(
    _slices: readonly PieSlice[],
    _settings: SeriesConfig,
    _radius: number,
    _room: PieRoom,
  ): readonly SliceLabel[] {
    return []
  }

  /** The values of a series as slices, which have no sign. */
  protected getSlices(position: number): readonly PieSlice[] {
    const values = this.series[position]?.data ?? []
    return values.map((value, at) => ({
      name: ensureString(this.categories[at]),
      value:
        this.joined.get(this.categoryIndexes[at]!) ??
        (value === null ? null : Math.abs(Number(value))),
    }))
  }

  #getSettings(position: number): SeriesConfig {
    return position ? this.getSeriesConfig(position) : this.model.ensurePieSeries()
  }

  #convertPie(
    slices: readonly PieSlice[],
    settings: SeriesConfig,
    { center, inner, outer, room }: PiePlace,
  ): SeriesOptions {
    const explosion = getExplosion(settings)
    const firstAngle = settings.getFirstAngle()
    const borderWidth = Number(settings.getBorderWidth()) || 0
    const label = settings.ensureLabel()
    const inside = this.placeInnerLabels(slices, settings, outer)
    const beside = this.placeOuterLabels(slices, settings, outer, room)
    return {
      type: 'pie',
      data: slices.map((slice, at) => ({
        ...slice,
        ...this.#styleSlice(settings, this.categoryIndexes[at]!),
        ...this.#chooseLabel(label, at, inside[at], beside[at]),
      })),
      emphasis,
      selectedMode: false,
      center: [...center],
      radius: [inner, outer],
      ...(explosion > 0 && {
        selectedOffset: outer * explosion,
        selectedMap: this.#findExploded(settings),
      }),
      // The library counts from the right and against the clock, charts from the top and with it.
      ...(isNumber(firstAngle) && firstAngle !== 0 && { startAngle: 90 - firstAngle }),
      ...(settings.getIsBackwards() && { clockwise: false }),
      itemStyle: {
        borderColor: parseHexColor(colorOr(unseenColor, settings.getPieBorderColor())),
        ...(borderWidth > 0 && { borderWidth }),
      },
      tooltip: { formatter: (slice: ShownValue) => this.#getSliceTooltip(slice) },
      label: this.#convertSliceLabel(label, outer),
      labelLine,
    }
  }

  /** The library gives the slices of the first pie the colours of the chart. */
  #styleSlice(settings: SeriesConfig, index: number): { itemStyle?: ItemStyle } {
    const border = getSliceBorder(settings, index)
    if (settings === this.model.ensurePieSeries()) return border ? { itemStyle: border } : {}
    return { itemStyle: { color: this.#getSliceColor(settings, index), ...border } }
  }

  /** What the label of a slice has of its own: it stands inside where there is room for it, else beside the pie. */
  #chooseLabel(
    label: LabelConfig,
    at: number,
    inside: LabelOptions | undefined,
    beside: SliceLabel | undefined,
  ): Partial<SliceLabel> {
    const hidden = { show: false }
    // Where no slices are joined, none is too small for a label.
    const size = this.joined.get(this.categoryIndexes[at]!) ?? this.#leastLabelled
    if (size < this.#leastLabelled) return { label: hidden, labelLine: hidden }
    const own = this.getOwnText(label, at)
    // An empty label would keep its line.
    if (own?.text === '' && own.value === undefined) return { labelLine: hidden }
    return inside ? { label: inside } : { ...beside }
  }

  #getSliceColor(settings: SeriesConfig, index: number): string | LinearGradient {
    const usual = paletteColor(this.model.getSeriesThemeColors(), index)
    return (
      getPointGradient(settings, index) ??
      parseHexColor(colorOr(usual, settings.getPieColor(index)))
    )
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
    const standsInside = this.standsInside(label)
    const style = toTextOptions(label.ensureTextStyle())
    const formatter = (shown: ShownValue) => {
      const text = this.#writeSliceLabel(label, shown)
      return standsInside ? breakSliceLabel(text, style, radius) : text
    }
    return {
      ...style,
      ...getLabelGround(label),
      show: this.showsLabels(label),
      formatter,
      overflow: 'break',
      ...(standsInside && { position: 'inside' }),
    }
  }

  #writeSliceLabel(
    label: LabelConfig,
    { name, value, percent = 0, dataIndex }: ShownValue,
  ): string {
    const own = this.getOwnText(label, dataIndex)
    if (own && own.value === undefined) return own.text
    const showsValue = label.getShowVal()
    const numbers = label.getNumbers()
    const separator = label.getSeparator()
    const parts: string[] = []
    // Rounded here, as the library adjusts its own percentages until their sum is 100.
    const share = (!showsValue && writeNumber(percent / 100, numbers)) || `${Math.round(percent)}%`
    if (label.getShowCat()) parts.push(this.nameSlice(removeNamePrefix(name)))
    if (showsValue) parts.push(this.formatLabelValue(value, 'y1', numbers))
    if (label.getShowPercent()) {
      parts.push(parts.length > 0 && separator === null ? `(${share})` : share)
    }
    return (own?.text ?? '') + parts.join(separator ?? ' ')
  }

  /** The labels that stand inside their slices: all where the chart wants them there, else those that have the room. */
  protected placeInnerLabels(
    shownSlices: readonly PieSlice[],
    settings: SeriesConfig,
    radius: number,
  ): (LabelOptions | undefined)[] {
    const label = settings.ensureLabel()
    if (!this.showsLabels(label)) return []
    const staysInside = this.standsAtEdge(label, settings)
    if (!staysInside && label.getPosition() !== LABEL_POSITION.BEST_FIT) return []
    const style = toTextOptions(label.ensureTextStyle())
    const texts = this.writeLabels(shownSlices, label)
    const slices = sizesOf(shownSlices).map((size, at) => {
      return { size, label: breakSliceLabel(texts[at]!, style, radius) }
    })
    const places = placeSliceLabels(slices, style, toShape(settings, radius), staysInside)
    return places.map((offset, at) => {
      return offset && { position: 'inside', offset, formatter: () => slices[at]!.label }
    })
  }

  protected writeLabels(slices: readonly PieSlice[], label: LabelConfig): string[] {
    const sizes = sizesOf(slices)
    const whole = sum(sizes) || 1
    return slices.map(({ name, value }, dataIndex) => {
      const percent = (sizes[dataIndex]! / whole) * 100
      return this.#writeSliceLabel(label, { name, value, percent, dataIndex })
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

export const toShape = (settings: SeriesConfig, radius: number): PieShape => ({
  radius,
  firstAngle: Number(settings.getFirstAngle()) || 0,
  isBackwards: settings.getIsBackwards(),
})

/** Also a ring whose hole has no size is one. */
export const isRing = (settings: SeriesConfig): boolean => settings.getPieHoleSize(true) !== null

export const sizesOf = (slices: readonly PieSlice[]): number[] =>
  slices.map(({ value }) => Number(value) || 0)

/** Of the radius, how far slices stand off. */
const getExplosion = (settings: SeriesConfig): number =>
  clamp(Number(settings.getExplosion()) || 0, 0, mostExplosion) / 100

/** Such a pie is the needle of a gauge and lies over the rings, where others would hide them. */
function hasUnseenSlices(settings: SeriesConfig): boolean {
  const colors = settings.getPieColors()
  return Array.isArray(colors) && colors.some(color => /^#[\da-f]{6}00$/i.test(String(color)))
}
