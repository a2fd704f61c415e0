import type { GridComponentOption } from 'echarts/components'
import { clamp } from 'es-toolkit'
import { colorOr, parseHexColor, unseenColor } from '../colors.ts'
import { paletteColor } from '../config/palette.ts'
import type { SeriesConfig } from '../config/series.ts'
import type { LinearGradient } from '../gradient.ts'
import { getLegendSide } from '../plot-bound.ts'
import { PLOT_STYLE } from '../plot-style.ts'
import { isNumber } from '../values.ts'
import { emphasis } from './converter.ts'
import { getPointGradient, getSliceBorder } from './filling.ts'
import type { ChartFrame } from './frame.ts'
import { labelLine } from './labels-beside.ts'
import type { ChartOptions, ItemStyle, SeriesOptions, ShownValue } from './library-options.ts'
import { removeNamePrefix } from './name-prefix.ts'
import type { PieSlice } from './pie-slices.ts'
import { type PieRoom, SliceLabelConverter } from './slice-labels.ts'
import { toTooltipMarkup } from './tooltip.ts'

/** Percent of the radius, as office programs allow */
const mostExplosion = 400

/** How one series lies in the plot area, in px. */
interface PiePlace {
  readonly center: readonly [x: number, y: number]
  readonly inner: number
  readonly outer: number
  readonly room: PieRoom
}

/** A pie, or rings around each other. A single pie has the settings of series 0, whichever is drawn. */
export class PieChartOptionConverter extends SliceLabelConverter {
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

  /** The radius, `most` or less: labels beside the pie may need room. `room` is px from its middle to either side. */
  protected fitRadius(most: number, _room: number): number {
    return most
  }

  /** What stands behind the pie. */
  protected getGround(): GridComponentOption | undefined {
    return undefined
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
        ...this.chooseLabel(label, at, inside[at], beside[at]),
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
      label: this.convertSliceLabel(label, outer),
      labelLine,
    }
  }

  /** The library gives the slices of the first pie the colours of the chart. */
  #styleSlice(settings: SeriesConfig, index: number): { itemStyle?: ItemStyle } {
    const border = getSliceBorder(settings, index)
    if (settings === this.model.ensurePieSeries()) return border ? { itemStyle: border } : {}
    return { itemStyle: { color: this.#getSliceColor(settings, index), ...border } }
  }

  #getSliceColor(settings: SeriesConfig, index: number): string | LinearGradient {
    const usual = paletteColor(this.model.getSeriesThemeColors(), index)
    return (
      getPointGradient(settings, index) ??
      parseHexColor(colorOr(usual, settings.getPieColor(index)))
    )
  }

  /** The library moves those that are selected. */
  #findExploded(settings: SeriesConfig): Record<string, boolean> {
    const some = settings.getExplodedSlices()
    const moved = new Set(Array.isArray(some) ? some : this.categoryIndexes)
    return Object.fromEntries(
      this.categories.map((name, at) => [String(name), moved.has(this.categoryIndexes[at])]),
    )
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

/** Also a ring whose hole has no size is one. */
export const isRing = (settings: SeriesConfig): boolean => settings.getPieHoleSize(true) !== null

/** Of the radius, how far slices stand off. */
const getExplosion = (settings: SeriesConfig): number =>
  clamp(Number(settings.getExplosion()) || 0, 0, mostExplosion) / 100

/** Such a pie is the needle of a gauge and lies over the rings, where others would hide them. */
function hasUnseenSlices(settings: SeriesConfig): boolean {
  const colors = settings.getPieColors()
  return Array.isArray(colors) && colors.some(color => /^#[\da-f]{6}00$/i.test(String(color)))
}
