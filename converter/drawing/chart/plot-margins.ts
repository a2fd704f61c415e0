import type { Size } from '#common/size.ts'
import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'
import type {
  ChartJson,
  ChartLayoutJson,
  ChartSeriesJson,
  ChartTextStyle,
  NumberShape,
} from './chart-json.ts'
import { childValue, readNumber } from './child-values.ts'

/** px between the edges of the chart and its plot area with all labels */
export interface Margins {
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly left: number
}

export const plotEdge = 10
/** where the engine puts titles, and legends below the plot area, in charts of usual size */
export const engineEdge = 16
/** what the engine keeps between them and the plot area */
export const engineGap = 12
/** a legend's icon with the room around it and its name */
const legendIcon = 25
/** where it is a line */
const legendLine = 37
const usualSize = { width: 400, height: 300 }
export const pxOfCentimetre = 96 / 2.54

/**
 * Lets the plot area take the room that title and legend leave, as office programs do, or the place that
 * the file gives it: the engine by itself keeps far from the edges. `space` is the `c:chartSpace`.
 */
export function placePlot(chart: ChartJson, space: XmlElement, size: Size): ChartJson {
  const framed = { ...chart, config: { ...chart.config, ...chart.frame } }
  const own = readOwnMargins(space, size)
  const isInner = own !== undefined && isMeasuredInside(chart, space)
  const least = isInner ? own : findLeastMargins(chart, size, own !== undefined)
  if (!least) return framed
  const side = (name: keyof Margins) => Math.max(least[name], own?.[name] ?? 0)
  const layout = toLayout(
    { top: side('top'), right: side('right'), bottom: side('bottom'), left: side('left') },
    isInner,
  )
  const { config } = framed
  return { ...framed, config: { ...config, plotArea: { ...config.plotArea, layout } } }
}

/** With `isInner`, the plot area is measured without its labels. */
export function toLayout(margins: Margins, isInner: boolean): ChartLayoutJson {
  const side = (name: keyof Margins) => Math.round((margins[name] / pxOfCentimetre) * 1e3) / 1e3
  return {
    enabled: true,
    isInner: isInner || undefined,
    top: side('top'),
    right: side('right'),
    bottom: side('bottom'),
    left: side('left'),
  }
}

/** Undefined where the engine has to measure the names of a legend first: above, or in several rows. */
function findLeastMargins(
  chart: ChartJson,
  { width, height }: Size,
  hasOwnPlace: boolean,
): Margins | undefined {
  const { chartType, barDir, title, legend, plotArea } = chart.config
  const scale = Math.min(1, width / usualSize.width, height / usualSize.height)
  const besideTitle = (fontSize: number) => engineEdge * scale + 1.4 * fontSize + engineGap
  const [pie] = chartType === 'pie' ? plotArea.series : []
  const around = pie ? findRoomAround(chart, pie.label) : 0
  const beyond = findReachBeyond(chart)

  const edge = plotEdge * scale
  // The highest number stands half above the plot area.
  const above = pie || barDir === 'bar' ? 0 : sizeOf(chart, plotArea.yAxis?.label.textStyle) * 0.6
  const margins = {
    top: Math.max(edge, above) + around,
    right: edge + beyond,
    bottom: edge + around,
    left: edge,
  }
  if (title) {
    const fontSize = sizeOf(chart, title.textStyle)
    const lines = Math.ceil(
      estimateWidth(title.text, fontSize) / Math.max(plotEdge, width - 2 * plotEdge),
    )
    margins.top = besideTitle(fontSize * Math.max(1, lines)) + around
  }
  // Where the file has put both, they may overlap.
  if (legend.hidden || (legend.place && hasOwnPlace)) return margins
  if (legend.position === 't') return undefined
  const fontSize = sizeOf(chart, legend.textStyle)
  const icon = hasLinesOnly(chart) ? legendLine : legendIcon
  const entries = namesIn(chart).map(name => icon + estimateWidth(name, fontSize))
  if (legend.position === 'b') {
    const isOneRow = entries.reduce((sum, entry) => sum + entry, 0) <= width
    return isOneRow ? { ...margins, bottom: besideTitle(fontSize) + around } : undefined
  }
  const column = Math.min(Math.max(0, ...entries), width / 3) + engineGap
  return { ...margins, [legend.position === 'l' ? 'left' : 'right']: column }
}

/** Labels stand around a pie, which has room at its sides. */
function findRoomAround(chart: ChartJson, label: ChartSeriesJson['label']): number {
  if (label.hidden || label.position?.startsWith('in')) return 0
  if (label.position === 'bestFit' && areSlicesWide(chart.data[1])) return 0
  const isTwoLines = label.showCat && label.separator === '\n'
  return sizeOf(chart, label.textStyle) * (isTwoLines ? 1.6 : 1)
}

/** Of the whole pie: a label has room in a slice that is as wide, as a rule. */
const wideShare = 0.07

function areSlicesWide([, ...values]: ChartJson['data'][number] = []): boolean {
  const sizes = values.map(value => Math.abs(Number(value))).filter(Boolean)
  const whole = sizes.reduce((sum, size) => sum + size, 0)
  return sizes.every(size => size >= whole * wideShare)
}

const hasLinesOnly = ({ config: { chartType, isRound, plotArea } }: ChartJson): boolean =>
  plotArea.series.every(
    ({ type = chartType, marker }) => type === 'line' && (!isRound || marker?.symbol === 'none'),
  )

/** How far the last label of the horizontal axis, or of a line, reaches beyond the plot area. */
function findReachBeyond(chart: ChartJson): number {
  return Math.max(findAxisReach(chart), findLineReach(chart))
}

/** Labels at the ends of lines that begin and end at the edges. */
function findLineReach({ config, data }: ChartJson): number {
  const { chartType, plotArea } = config
  if (!plotArea.xAxis?.reachesEnds || chartType === 'scatter') return 0
  return plotArea.series.reduce((most, { label }, at) => {
    const value = data[at + 1]?.at(-1)
    if (label.hidden || typeof value !== 'number') return most
    const text = writeRoughly(value, label.numbers)
    const width = estimateWidth(text, sizeOf({ config, data }, label.textStyle))
    return Math.max(most, label.position === 'r' ? width : width / 2)
  }, 0)
}

function writeRoughly(
  value: number,
  { decimals = [0, 2], factor = 1, positive, isGrouped }: Partial<NumberShape> = {},
): string {
  const [whole = '', ...rest] = (value * factor).toFixed(Math.min(decimals[0], 100)).split('.')
  const grouped = isGrouped ? whole.replace(/\B(?=(?:\d{3})+$)/g, ',') : whole
  const shown = [grouped, ...rest].join('.')
  return `${positive?.[0] ?? ''}${shown}${positive?.[1] ?? ''}`
}

function findAxisReach(chart: ChartJson): number {
  const { chartType, barDir, plotArea } = chart.config
  const { xAxis, yAxis } = plotArea
  const date = xAxis?.label.texts?.at(-1)
  const name = xAxis?.reachesEnds ? String(chart.data[0]!.at(-1)) : undefined
  const text = date ?? name
  if (text !== undefined) return estimateWidth(text, sizeOf(chart, xAxis?.label.textStyle)) / 2
  const endsInNumber = barDir === 'bar' || chartType === 'scatter'
  if (!endsInNumber) return 0
  const size = sizeOf(chart, yAxis?.label.textStyle)
  if (barDir !== 'bar' || yAxis?.label.hidden) return size
  const values = chart.data
    .slice(1)
    .flatMap(([, ...row]) => row.map(Number).filter(Number.isFinite))
  const largest = values.reduce((most, value) => Math.max(most, value), 0)
  return Math.max(size, estimateWidth(writeRoughly(largest, yAxis?.label.numbers), size) / 2)
}

const findPlace = (space: XmlElement) =>
  childElement(descendant(space, 'c:chart', 'c:plotArea', 'c:layout'), 'c:manualLayout')

/** Files measure in shares of the chart. */
function readOwnMargins(space: XmlElement, { width, height }: Size): Margins | undefined {
  const place = findPlace(space)
  const [x, y, w, h] = ['c:x', 'c:y', 'c:w', 'c:h'].map(name => readNumber(childValue(place, name)))
  if (x === undefined || y === undefined || !w || !h) return undefined
  return {
    top: Math.max(0, y * height),
    right: Math.max(0, (1 - x - w) * width),
    bottom: Math.max(0, (1 - y - h) * height),
    left: Math.max(0, x * width),
  }
}

/** Whether the file's place is that of the axes, without their labels. Round charts have none beside them. */
function isMeasuredInside({ config }: ChartJson, space: XmlElement): boolean {
  const target = childValue(findPlace(space), 'c:layoutTarget')
  return target === 'inner' && config.chartType !== 'pie' && !config.isRound
}

const mostNames = 200

/** What the legend names: slices, or series. */
function namesIn({ data, config }: ChartJson): string[] {
  const names = config.chartType === 'pie' ? data[0]!.slice(1) : data.slice(1).map(([name]) => name)
  return names.slice(0, mostNames).map(name => String(name ?? ''))
}

const sizeOf = ({ config }: ChartJson, style?: ChartTextStyle): number =>
  style?.fontSize ?? config.textStyle?.fontSize ?? 12

/** Rather too wide than too narrow: nothing is drawn here that could be measured. */
export function estimateWidth(text: string, fontSize: number): number {
  let width = 0
  for (const letter of text) width += widthOf(letter)
  return width * fontSize
}

/** In common fonts, as a share of their size. */
function widthOf(letter: string): number {
  if (letter >= '\u1100' || /[MWm@%]/.test(letter)) return 1
  return /[A-Zw©®]/.test(letter) ? 0.73 : 0.56
}
