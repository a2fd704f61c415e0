import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { mixColors, type PaintColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readInteger, readLength } from '../read-values.ts'
import type { ChartKind, ChartSeriesJson } from './chart-json.ts'
import { childValue, isOn, readNumber } from './read-axis.ts'
import { type CachedValue, readLabels, readNumbers } from './read-cache.ts'
import { readTextStyle } from './read-chart-text.ts'

/** One group of series that are drawn in the same way, such as `c:barChart`. */
export interface PlotGroup {
  readonly kind: ChartKind
  readonly element: XmlElement
  readonly axis2: boolean
}

export interface ReadSeries {
  readonly order: number
  readonly name: string
  readonly categories: CachedValue[]
  readonly values: (number | null)[]
  /** of bubbles, for each value */
  readonly sizes?: (number | null)[]
  readonly config: ChartSeriesJson
}

const symbols: ReadonlyMap<string, string> = new Map([
  ['none', 'none'],
  ['square', 'square'],
  ['diamond', 'diamond'],
  ['triangle', 'triangle'],
])

const labelPositions: ReadonlyMap<string, string> = new Map([
  ['l', 'l'],
  ['r', 'r'],
  ['b', 'b'],
  ['ctr', 'inCenter'],
  ['inEnd', 'inEnd'],
  ['inBase', 'inBase'],
])

export function readSeries(
  series: XmlElement,
  group: PlotGroup,
  position: number,
  source: ColorSource,
): ReadSeries {
  const { kind } = group
  const isPlotted = kind === 'scatter'
  const values = readNumbers(childElement(series, isPlotted ? 'c:yVal' : 'c:val'))
  const across = childElement(series, isPlotted ? 'c:xVal' : 'c:cat')
  const numbers = isPlotted ? readNumbers(across) : []
  const hasPlaces = numbers.some(value => value !== null)
  const index = readInteger(childValue(series, 'c:idx') ?? String(position))
  const words = childElement(series, 'c:tx')
  const plainName = childElement(words, 'c:v')?.children.join('')
  return {
    order: readInteger(childValue(series, 'c:order') ?? String(position)),
    name: plainName ?? readLabels(words).join(' '),
    categories: isPlotted
      ? hasPlaces
        ? numbers
        : values.map((_, at) => at + 1)
      : readLabels(across),
    values,
    ...(isBubbles(group) && { sizes: readNumbers(childElement(series, 'c:bubbleSize')) }),
    config: {
      type: kind,
      ...(group.axis2 && { axis2: true }),
      ...readColors(series, group, index, values.length, source),
      ...((kind === 'line' || isPlotted) && isOn(series, 'c:smooth') && { smooth: true }),
      label: readSeriesLabel(series, group, values.length, source),
    },
  }
}

/** The theme's accents in turn; later rounds are darker, then lighter. */
export function automaticColor(index: number, { theme }: ColorSource): string {
  const position = Math.max(0, index)
  const color = theme.colors.get(`accent${(position % 6) + 1}`) ?? '#4f81bd'
  const round = Math.floor(position / 6) % 3
  if (!round) return color
  const other = { color: round === 1 ? '#000000' : '#ffffff', opacity: 1, weight: 0.4 }
  return mixColors([{ color, opacity: 1, weight: 0.6 }, other]).color
}

type Appearance = Pick<
  ChartSeriesJson,
  | 'color'
  | 'opacity'
  | 'marker'
  | 'lineStyle'
  | 'pieColors'
  | 'holeSize'
  | 'pieBorderColor'
  | 'pointColors'
>

function readColors(
  series: XmlElement,
  group: PlotGroup,
  index: number,
  count: number,
  source: ColorSource,
): Appearance {
  const properties = childElement(series, 'c:spPr')
  const line = childElement(properties, 'a:ln')
  const fill = readPaint(findFill(properties), source)
  const stroke = readPaint(findFill(line), source)
  const automatic = automaticColor(index, source)
  switch (group.kind) {
    case 'pie':
      return readSlices(series, group, count, fill, stroke, source)
    case 'line':
    case 'scatter': {
      const marker = readMarker(series, group, index)
      const ink = readPaint(
        findFill(childElement(childElement(series, 'c:marker'), 'c:spPr')),
        source,
      )
      const isDrawn = !isBubbles(group) && findFill(line)?.name !== 'a:noFill'
      return {
        color: (isDrawn ? (stroke ?? fill) : (ink ?? stroke ?? fill))?.color ?? automatic,
        marker,
        lineStyle: { type: readDash(line), width: isDrawn ? readLineWidth(line) : 0 },
        ...(group.kind === 'scatter' && { opacity: 1 }),
      }
    }
    case 'area':
      return {
        color: fill?.color ?? automatic,
        opacity: fill?.opacity ?? 1,
        marker: { symbol: 'none' },
        lineStyle: { type: 'solid', width: 0 },
      }
    default: {
      const points = readPointColors(series, count, source)
      return {
        color: fill?.color ?? (findFill(properties) ? stroke?.color : undefined) ?? automatic,
        ...(points.size > 0 && {
          pointColors: Array.from({ length: count }, (_, at) => points.get(at) ?? null),
        }),
      }
    }
  }
}

/** By point, for those that differ from their series. */
function readPointColors(
  series: XmlElement,
  count: number,
  source: ColorSource,
): Map<number, string> {
  const colors = new Map<number, string>()
  for (const point of childrenNamed(series, 'c:dPt')) {
    const at = readInteger(childValue(point, 'c:idx'))
    const own = readPaint(findFill(childElement(point, 'c:spPr')), source)
    if (own && at >= 0 && at < count) colors.set(at, own.color)
  }
  return colors
}

function readSlices(
  series: XmlElement,
  group: PlotGroup,
  count: number,
  fill: PaintColor | undefined,
  border: PaintColor | undefined,
  source: ColorSource,
): Appearance {
  const varies = childElement(group.element, 'c:varyColors')
    ? isOn(group.element, 'c:varyColors')
    : true
  const pieColors = Array.from({ length: count }, (_, at) =>
    varies
      ? (fill?.color ?? automaticColor(at, source))
      : (fill?.color ?? automaticColor(0, source)),
  )
  for (const [at, color] of readPointColors(series, count, source)) pieColors[at] = color
  const hole = readNumber(childValue(group.element, 'c:holeSize')) ?? 50
  const isRing = group.element.name === 'c:doughnutChart'
  return {
    pieColors,
    ...(isRing && { holeSize: Math.max(0, Math.min(90, hole)) }),
    ...(border && { pieBorderColor: border.color }),
  }
}

const isBubbles = ({ element }: PlotGroup) => element.name === 'c:bubbleChart'

/** What the first series are marked by when the file leaves it open; further ones have circles. */
const automaticSymbols = ['diamond', 'square', 'triangle']
/** pt */
const AUTOMATIC_SYMBOL_SIZE = 7

function readMarker(
  series: XmlElement,
  group: PlotGroup,
  index: number,
): NonNullable<Appearance['marker']> {
  if (isBubbles(group)) return { symbol: 'circle' }
  const marker = childElement(series, 'c:marker')
  const symbol = childValue(marker, 'c:symbol')
  const isMarked = group.kind === 'scatter' || isOn(group.element, 'c:marker')
  if (!symbol && !isMarked) return { symbol: 'none' }
  const size = readNumber(childValue(marker, 'c:size')) || AUTOMATIC_SYMBOL_SIZE
  return {
    symbol: (symbol ? symbols.get(symbol) : automaticSymbols[index]) ?? 'circle',
    size: Math.round((Math.min(72, size) * 4) / 3),
  }
}

function readDash(line: XmlElement | undefined): 'solid' | 'dash' | 'dot' {
  const dash = childElement(line, 'a:prstDash')?.attributes.val ?? 'solid'
  if (dash === 'solid') return 'solid'
  return dash === 'dot' || dash === 'sysDot' ? 'dot' : 'dash'
}

/** 2.25 pt where the file leaves it open, as office programs draw it. */
const readLineWidth = (line: XmlElement | undefined) =>
  Math.round(Math.min(20, readLength(line?.attributes.w ?? '28575')) * 10) / 10

function readSeriesLabel(
  series: XmlElement,
  group: PlotGroup,
  count: number,
  source: ColorSource,
): ChartSeriesJson['label'] {
  const common = childElement(series, 'c:dLbls') ?? childElement(group.element, 'c:dLbls')
  // Where every point speaks for itself, nothing else is seen of the labels.
  const single = childrenNamed(common, 'c:dLbl')
  const labels = single.length && single.length >= count ? single[0] : common
  if (!labels || isOn(labels, 'c:delete')) return { hidden: true }
  const isPie = group.kind === 'pie'
  const showVal = isOn(labels, 'c:showVal')
  const showCat = isPie && isOn(labels, 'c:showCatName')
  const showPercent = isPie && isOn(labels, 'c:showPercent')
  if (!(showVal || showCat || showPercent)) return { hidden: true }
  const position = labelPositions.get(childValue(labels, 'c:dLblPos') ?? '')
  const textStyle = readTextStyle(childElement(labels, 'c:txPr'), source)
  return {
    ...(position && { position }),
    ...(isPie && { showVal, showCat, showPercent }),
    ...(textStyle && { textStyle }),
  }
}
