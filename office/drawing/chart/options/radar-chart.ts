import type { RadarComponentOption } from 'echarts/components'
import type { Size } from '#common/size.ts'
import type { AxisConfig } from '../config/axis.ts'
import type { LabelConfig } from '../config/label.ts'
import type { SeriesConfig } from '../config/series.ts'
import { CHART_TYPE } from '../config/vocabulary.ts'
import { getFontHeight } from '../plot-style.ts'
import { ensureString } from '../values.ts'
import { getGridColor } from './axis-look.ts'
import { joinSteps, readStepCount } from './axis-steps.ts'
import { ChartOptionConverter } from './converter.ts'
import type { PreparedSeries } from './drawn-data.ts'
import type { ChartFrame } from './frame.ts'
import type { ChartOptions, SeriesOptions, ShownValue, WrittenLabels } from './library-options.ts'
import { getLineOptions } from './line-chart.ts'
import { breakLines, cutLines, getWidest, getWidestWord } from './measure-lines.ts'
import { type TextOptions, toTextOptions } from './text-options.ts'

/** px between the end of an axis and its name */
const nameGap = 8
/** of the width that the axes and their names have together; longer names go on in a second line */
const widestName = 0.25
/** Of a name: more would leave the chart too little room. */
const mostLines = 4

/** In all series together: every category is an axis with a name of its own, which takes its time. */
const mostRadarPoints = 4000

/** Radar charts: lines or areas around a middle, with an axis for each category. */
export class RadarChartOptionConverter extends ChartOptionConverter {
  protected override get mostPoints(): number {
    return mostRadarPoints
  }

  protected override convertPlot(frame: ChartFrame): ChartOptions {
    const plot = super.convertPlot(frame)
    const axes = this.#convertAxes(frame)
    if (!this.#isFilled) return { ...plot, radar: axes }
    // Areas would cover the numbers: these stand at axes of their own, before them.
    return {
      ...plot,
      series: [...plot.series, unseenSeries(plot.series)],
      radar: [withoutNumbers(axes), numbersAlone(axes)],
    }
  }

  get #isFilled(): boolean {
    return this.model.ensureChart().getType() === CHART_TYPE.AREA
  }

  protected override convertSeries(series: PreparedSeries, config: SeriesConfig): SeriesOptions {
    const { data, name, ...options } = super.convertSeries(series, config)
    const color = this.getColor(config.index)
    const { lineStyle, ...line } = getLineOptions(config, this.model.ensurePlotArea())
    return {
      ...options,
      ...line,
      type: 'radar',
      name,
      // Of several series the library would colour all alike.
      data: [{ name, value: data, itemStyle: { color } }],
      lineStyle: { ...lineStyle, color },
      ...(this.#isFilled && { areaStyle: { color, opacity: config.getAreaOpacity() } }),
    }
  }

  protected override convertLabel(label: LabelConfig, config: SeriesConfig): WrittenLabels {
    const labels = super.convertLabel(label, config)
    // A series is one item with a value for each axis.
    const formatter = (shown: ShownValue) =>
      labels.formatter({ ...shown, dataIndex: shown.dimensionIndex ?? 0 })
    return { ...labels, formatter }
  }

  protected override getLegendIcon(position: number): string {
    const series = this.getSeriesConfig(position)
    return this.#isFilled ? 'rect' : this.habits.legend.roundLineIcon(series)
  }

  #convertAxes(frame: ChartFrame): RadarComponentOption {
    const [names, values] = [this.model.ensureXAxis(), this.model.ensureYAxis()]
    const { center, plot, room } = placeAxes(frame)
    const nameStyle = toTextOptions(names.ensureLabel().ensureTextStyle())
    const shownNames = names.ensureLabel().getHidden()
      ? this.categories.map(() => [])
      : breakNames(this.categories.map(ensureString), nameStyle, room.width * widestName)
    const radius = Math.min(plot.width / 2, plot.height / 2, fitRadius(shownNames, nameStyle, room))
    const scaling = values.ensureScaling()
    const axisLabel = this.#labelNumbers(values)
    const steps = readStepCount(values)
    const joined = joinSteps(values, Math.floor(radius / getFontHeight(axisLabel.fontSize)))
    const lineStyle = { color: getGridColor(values.ensureMajorGridLines()), width: 1 }
    return {
      center: [...center],
      radius,
      clockwise: true,
      splitNumber: joined?.count ?? steps,
      axisName: nameStyle,
      axisNameGap: nameGap,
      axisLine: { lineStyle },
      splitLine: { lineStyle },
      splitArea: { show: false },
      indicator: shownNames.map((lines, at) => ({
        name: lines.join('\n'),
        min: scaling.getMin() ?? undefined,
        max: joined?.max ?? scaling.getMax() ?? undefined,
        // The numbers stand at the first one alone.
        ...(at === 0 && { axisLabel }),
      })),
    }
  }

  #labelNumbers(axis: AxisConfig) {
    const label = axis.ensureLabel()
    return {
      ...toTextOptions(label.ensureTextStyle()),
      show: !label.getHidden(),
      formatter: (value: unknown) => this.writeStep(axis, value, 'y1'),
    }
  }
}

/** px: the middle of the axes, what they have around it, and what they have together with their names */
function placeAxes({ width, height, bound, outside }: ChartFrame): {
  readonly center: readonly [x: number, y: number]
  readonly plot: Size
  readonly room: Size
} {
  const plot = {
    width: width - bound.left - bound.right,
    height: height - bound.top - bound.bottom,
  }
  const center = [bound.left + plot.width / 2, bound.top + plot.height / 2] as const
  // Where the file itself places the plot area, the names may stand beside that place.
  const toEdge = (at: number, end: number) => 2 * Math.min(at, end - at)
  const room = outside && { width: toEdge(center[0], width), height: toEdge(center[1], height) }
  return { center, plot, room: room ?? plot }
}

const withoutNumbers = (axes: RadarComponentOption): RadarComponentOption => ({
  ...axes,
  indicator: axes.indicator?.map(({ name, min, max }) => ({ name, min, max })),
})

const numbersAlone = (axes: RadarComponentOption): RadarComponentOption => ({
  ...axes,
  // Before the areas.
  z: 10,
  axisName: { show: false },
  axisLine: { show: false },
  splitLine: { show: false },
})

/** A series that nobody sees, with the values of the others: the axes of the numbers end where these do. */
const unseenSeries = (series: readonly SeriesOptions[]): SeriesOptions => ({
  type: 'radar',
  radarIndex: 1,
  data: series.flatMap(({ data = [] }) =>
    data.map(one => ({ value: (one as { readonly value: unknown }).value })),
  ),
  silent: true,
  symbol: 'none',
  lineStyle: { opacity: 0 },
  tooltip: { show: false },
})

/** Words stay whole, even where one is wider than the others have room for. */
function breakNames(names: readonly string[], style: TextOptions, width: number) {
  const widest = Math.max(width, getWidestWord(names, style))
  return names.map(name => cutLines(breakLines(name, style, widest), mostLines))
}

/** The sine or cosine of an axis that counts as upright or level: more than rounding makes of 0 */
const nearlyNone = 0.01

/** px: the largest at which all names have room around the axes, which begin at the top. */
function fitRadius(
  names: readonly (readonly string[])[],
  style: TextOptions,
  { width: across, height: down }: Size,
): number {
  const lineHeight = getFontHeight(style.fontSize)
  let radius = Math.min(across, down) / 2
  names.forEach((lines, at) => {
    const angle = (2 * Math.PI * at) / names.length
    const [aside, up] = [Math.abs(Math.sin(angle)), Math.abs(Math.cos(angle))]
    const width = getWidest(lines, style)
    const height = lines.length * lineHeight
    // Names above and below stand centred at their axis, others begin there.
    const isUpright = aside < nearlyNone
    const above = isUpright ? height : height / 2
    if (!isUpright) radius = Math.min(radius, (across / 2 - width) / aside - nameGap)
    if (up > nearlyNone) radius = Math.min(radius, (down / 2 - above) / up - nameGap)
  })
  return Math.max(0, radius)
}
