import { pxFromPt } from '#common/css-units.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor, type PaintColor, parseHex } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { BlendedPaint } from '../figure.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readInteger } from '../read-values.ts'
import type { AutomaticLook, DrawnLine } from './automatic-look.ts'
import { readBorder, readLineStyle, toBorder, transparent } from './border.ts'
import type {
  ChartBorderJson,
  ChartGradient,
  ChartSeriesJson,
  LinePieceJson,
  MarkerSymbol,
} from './chart-json.ts'
import { mostOwnLooks } from './chart-limits.ts'
import { childValue, isOn, readNumber } from './child-values.ts'
import { isBubbles, type PlotGroup } from './plot-group.ts'

/** What the colours of a chart refer to, and what its series look like by themselves. */
export interface ChartSource extends ColorSource {
  readonly look: AutomaticLook
  /** Lines go on over cells with #N/A. */
  readonly skipsErrors: boolean
}

type MarkerLook = NonNullable<ChartSeriesJson['marker']>

type SeriesLook = Pick<
  ChartSeriesJson,
  | 'color'
  | 'gradient'
  | 'opacity'
  | 'marker'
  | 'lineStyle'
  | 'borderColor'
  | 'borderWidth'
  | 'pieColors'
  | 'holeSize'
  | 'firstAngle'
  | 'isBackwards'
  | 'explosion'
  | 'explodedSlices'
  | 'pieBorderColor'
  | 'sliceBorders'
  | 'linePieces'
  | 'pointColors'
  | 'negativeColor'
  | 'pointMarkers'
  | 'pointGradients'
>

/** `index` is the place that the series counts its automatic colour from. */
export function readSeriesLook(
  series: XmlElement,
  group: PlotGroup,
  index: number,
  values: readonly (number | null)[],
  source: ChartSource,
): SeriesLook {
  const count = values.length
  if (isBubbles(group)) {
    return {
      marker: { symbol: 'circle' },
      ...readFilling(series, index, source),
      opacity: 1,
      ...readPointColors(series, count, source, shapeOf),
    }
  }
  switch (group.kind) {
    case 'pie':
      return readSlices(series, group, count, source)
    case 'line':
      return {
        ...readLineLook(series, group, index, source),
        ...readPointMarkers(series, count, source),
        ...readLinePieces(series, count, source),
      }
    case 'scatter':
      return {
        ...readLineLook(series, group, index, source),
        ...readPointMarkers(series, count, source),
      }
    case 'area': {
      const paint = readSeriesFill(series, index, source)
      return {
        // Lines stand before all areas, also those that hide theirs.
        lineStyle: { type: 'solid', width: 0 },
        ...readFilling(series, index, source),
        color: paint?.color ?? transparent,
        opacity: (paint?.opacity ?? 0) * (standsBehindOthers(group) ? seenThrough : 1),
        // Its legend entry is a square, its points have none.
        marker: { symbol: 'square', size: 0 },
      }
    }
    default:
      return {
        ...readFilling(series, index, source),
        ...readPointFills(series, group, index, values, source),
      }
  }
}

/** Drawn flat, one area of a row of them would hide the others. */
const seenThrough = 0.65

const standsBehindOthers = ({ element, stacking }: PlotGroup): boolean =>
  /^c:(?:area3D|surface(?:3D)?)Chart$/.test(element.name) &&
  !stacking &&
  childrenNamed(element, 'c:ser').length > 1

/** How bars, areas and bubbles are filled and framed. */
function readFilling(series: XmlElement, index: number, source: ChartSource): SeriesLook {
  const paint = readSeriesFill(series, index, source)
  const gradient = readGradient(paint)
  const border = readBorder(childElement(series, 'c:spPr'), source) ?? source.look.borderOf(index)
  return {
    color: paint ? cssColor(paint) : transparent,
    gradient,
    ...(border && toBorder(border)),
  }
}

/** Undefined where the series is left empty. */
function readSeriesFill(
  series: XmlElement,
  index: number,
  source: ChartSource,
): PaintColor | BlendedPaint | undefined {
  const fill = findFill(childElement(series, 'c:spPr'))
  if (fill?.name === 'a:noFill') return undefined
  return readSolidPaint(fill, source) ?? source.look.fillOf(index)
}

/** Beyond it a part of a colour counts as white. */
const nearlyWhite = 0.95

/** Charts draw no patterns: on white they count as their ink, as a mixture of both would be pale. */
function readSolidPaint(
  fill: XmlElement | undefined,
  source: ColorSource,
): PaintColor | BlendedPaint | undefined {
  const paint = readPaint(fill, source)
  if (!paint || !('blend' in paint)) return paint
  const { blend } = paint as BlendedPaint
  if (blend.kind !== 'pattern') return paint
  const isLight = ({ color, opacity }: PaintColor) =>
    !opacity || parseHex(color).every(part => part > nearlyWhite)
  if (isLight(blend.ground)) return blend.ink
  return isLight(blend.ink) ? blend.ground : paint
}

export function readGradient(
  paint: PaintColor | BlendedPaint | undefined,
): ChartGradient | undefined {
  const blend = paint && 'blend' in paint ? paint.blend : undefined
  if (blend?.kind !== 'gradient') return undefined
  return {
    deg: blend.deg,
    stops: blend.stops.map(stop => ({ at: stop.at, color: cssColor(stop) })),
    ...(blend.focus && { focus: blend.focus }),
  }
}

/** Of single bars or slices, by their place: what the file gives them, else what `usual` does. */
function readPoints(
  series: XmlElement,
  count: number,
  source: ColorSource,
  usual: (at: number) => PaintColor | undefined,
  propertiesOf = (point: XmlElement) => childElement(point, 'c:spPr'),
): Pick<SeriesLook, 'pointGradients'> & { colors: (string | null)[] } {
  const length = Math.min(count, mostOwnLooks)
  const paints = Array.from({ length }, (_, at) => usual(at))
  for (const point of childrenNamed(series, 'c:dPt')) {
    const at = readInteger(childValue(point, 'c:idx'))
    const fill = findFill(propertiesOf(point))
    const own =
      fill?.name === 'a:noFill' ? { color: '#ffffff', opacity: 0 } : readSolidPaint(fill, source)
    if (own && at >= 0 && at < length) paints[at] = own
  }
  const gradients = paints.map(paint => readGradient(paint) ?? null)
  return {
    colors: paints.map(paint => (paint ? cssColor(paint) : null)),
    pointGradients: gradients.some(Boolean) ? gradients : undefined,
  }
}

function readPointFills(
  series: XmlElement,
  group: PlotGroup,
  index: number,
  values: readonly (number | null)[],
  source: ChartSource,
): SeriesLook {
  const count = values.length
  const inverted = isOn(series, 'c:invertIfNegative') ? readInverted(series, source) : undefined
  const isAlone = childrenNamed(group.element, 'c:ser').length === 1
  const varies =
    isAlone && isOn(group.element, 'c:varyColors') && !findFill(childElement(series, 'c:spPr'))
  const { colors, ...gradients } = readPoints(series, count, source, at => {
    if (inverted && (values[at] ?? 0) < 0) return inverted
    return varies ? source.look.fillOf(at, count) : undefined
  })
  // The results of formulas may still be missing.
  const negativeColor = inverted && !values.some(Boolean) ? cssColor(inverted) : undefined
  if (!colors.some(Boolean)) return negativeColor ? { negativeColor } : {}
  // Nobody would see a white bar by itself.
  const edge = inverted === white && !findFill(childElement(childElement(series, 'c:spPr'), 'a:ln'))
  const color = edge && readSeriesFill(series, index, source)
  const border = color && { borderColor: cssColor(color), borderWidth: 1 }
  return { pointColors: colors, ...gradients, ...border }
}

const white: PaintColor = { color: '#ffffff', opacity: 1 }

/** What bars below zero are filled with: white, unless the file names a colour. */
function readInverted(series: XmlElement, source: ColorSource): PaintColor {
  const own = childrenNamed(childElement(series, 'c:extLst'), 'c:ext').flatMap(
    extension => descendant(extension, 'c14:invertSolidFillFmt', 'c14:spPr') ?? [],
  )
  return readPaint(findFill(own[0]), source) ?? white
}

/** % of a ring's width; a larger hole would leave nothing of it */
const usualHole = 50
const largestHole = 90

function readSlices(
  series: XmlElement,
  group: PlotGroup,
  count: number,
  source: ChartSource,
): SeriesLook {
  const properties = childElement(series, 'c:spPr')
  const own = readSolidPaint(findFill(properties), source)
  const varies = !childElement(group.element, 'c:varyColors') || isOn(group.element, 'c:varyColors')
  const { colors, ...gradients } = readPoints(
    series,
    count,
    source,
    at => own ?? source.look.fillOf(varies ? at : 0, count),
  )
  const hole = readNumber(childValue(group.element, 'c:holeSize')) ?? usualHole
  const firstAngle = readInteger(childValue(group.element, 'c:firstSliceAng')) % 360
  const isRing = group.element.name === 'c:doughnutChart'
  const slices = childrenNamed(series, 'c:dPt')
  const ofSeries = readBorder(properties, source) ?? source.look.borderOf(0)
  // Where each slice has its own, they mostly are the same.
  const ofSlice = slices.length < count ? undefined : readBorder(shapeOf(slices[0]), source)
  const border = ofSlice ?? ofSeries
  return {
    pieColors: colors.map(color => color ?? transparent),
    ...gradients,
    firstAngle: firstAngle || undefined,
    // Only charts that were brought over from open formats say it.
    isBackwards: childValue(group.element, 'c:clockwise') === '0' || undefined,
    ...readExplosion(series, count),
    holeSize: isRing ? Math.max(0, Math.min(largestHole, hole)) : undefined,
    pieBorderColor: border?.width ? cssColor(border.paint) : undefined,
    borderWidth: border?.width || undefined,
    sliceBorders: readSliceBorders(slices, count, { border, ofSeries }, source),
  }
}

const shapeOf = (point: XmlElement | undefined) => childElement(point, 'c:spPr')

/** Of slices that are framed in another way than most, by `border`. */
function readSliceBorders(
  slices: readonly XmlElement[],
  count: number,
  usual: { readonly border?: DrawnLine; readonly ofSeries?: DrawnLine },
  source: ColorSource,
): SeriesLook['sliceBorders'] {
  const borders = new Array<ChartBorderJson | null>(Math.min(count, mostOwnLooks)).fill(null)
  const nameOf = (line: DrawnLine | undefined) =>
    line?.width ? `${cssColor(line.paint)} ${line.width}` : ''
  for (const slice of slices) {
    const at = readInteger(childValue(slice, 'c:idx'))
    const own = readBorder(shapeOf(slice), source) ?? usual.ofSeries
    if (borders[at] === undefined || nameOf(own) === nameOf(usual.border)) continue
    borders[at] = {
      borderColor: own ? cssColor(own.paint) : transparent,
      borderWidth: own?.width ?? 0,
    }
  }
  return borders.some(Boolean) ? borders : undefined
}

/** % of the radius, as office programs allow it */
const furthestSlice = 400

/** Slices that stand off do so by the same distance: those that are hardly moved stay among the others. */
function readExplosion(
  series: XmlElement,
  count: number,
): Pick<SeriesLook, 'explosion' | 'explodedSlices'> {
  const distanceOf = (element: XmlElement) => {
    const distance = childValue(element, 'c:explosion')
    if (distance === undefined) return undefined
    return Math.min(furthestSlice, Math.max(0, readInteger(distance)))
  }
  const own = new Map(
    childrenNamed(series, 'c:dPt').map(point => {
      return [readInteger(childValue(point, 'c:idx')), distanceOf(point)]
    }),
  )
  const ofSeries = distanceOf(series) ?? 0
  const distances = Array.from(
    { length: Math.min(count, mostOwnLooks) },
    (_, at) => own.get(at) ?? ofSeries,
  )
  const explosion = Math.max(0, ...distances)
  const isMoved = (distance: number) => distance > explosion / 2
  if (explosion === 0) return {}
  if (distances.every(isMoved)) return { explosion }
  return {
    explosion,
    explodedSlices: distances.flatMap((distance, at) => (isMoved(distance) ? [at] : [])),
  }
}

function readLineLook(
  series: XmlElement,
  group: PlotGroup,
  index: number,
  source: ChartSource,
): SeriesLook {
  const properties = childElement(series, 'c:spPr')
  const line = childElement(properties, 'a:ln')
  const fill = readPaint(findFill(properties), source)
  const stroke = readPaint(findFill(line), source)
  const ink = readPaint(findFill(childElement(childElement(series, 'c:marker'), 'c:spPr')), source)
  const automatic = source.look.lineOf(index)
  const isDrawn = findFill(line)?.name !== 'a:noFill'
  const own = isDrawn ? (stroke ?? fill) : (ink ?? stroke ?? fill)
  const { color } = own ?? (isDrawn ? automatic.paint : source.look.colorOf(index))
  return {
    color,
    marker: { ...readMarker(series, group, index), ...readMarkerColors(series, color, source) },
    lineStyle: readLineStyle(line, automatic.width),
    opacity: group.kind === 'scatter' ? 1 : undefined,
  }
}

/** A point may say how the line comes to it. */
function readLinePieces(series: XmlElement, count: number, source: ChartSource): SeriesLook {
  const pieces = new Array<LinePieceJson | null>(Math.min(count, mostOwnLooks)).fill(null)
  for (const point of childrenNamed(series, 'c:dPt')) {
    const at = readInteger(childValue(point, 'c:idx'))
    const line = childElement(childElement(point, 'c:spPr'), 'a:ln')
    if (!line || pieces[at] === undefined) continue
    const usual = childElement(childElement(series, 'c:spPr'), 'a:ln')
    const width = readLineStyle(usual, source.look.lineOf(0).width).width
    pieces[at] = { ...readLineStyle(line, width), color: readPaint(findFill(line), source)?.color }
  }
  return pieces.some(Boolean) ? { linePieces: pieces } : {}
}

/** Of single points that stand out from the others. */
function readPointMarkers(series: XmlElement, count: number, source: ColorSource): SeriesLook {
  const markers = new Array<MarkerLook | null>(Math.min(count, mostOwnLooks)).fill(null)
  for (const point of childrenNamed(series, 'c:dPt')) {
    const at = readInteger(childValue(point, 'c:idx'))
    const marker = childElement(point, 'c:marker')
    const symbol = childValue(marker, 'c:symbol')
    if (symbol && markers[at] !== undefined) markers[at] = readMarkerLook(marker, symbol)
  }
  return {
    ...readPointColors(series, count, source, point =>
      childElement(childElement(point, 'c:marker'), 'c:spPr'),
    ),
    ...(markers.some(Boolean) && { pointMarkers: markers }),
  }
}

function readPointColors(
  series: XmlElement,
  count: number,
  source: ColorSource,
  propertiesOf: (point: XmlElement) => XmlElement | undefined,
): SeriesLook {
  const { colors } = readPoints(series, count, source, () => undefined, propertiesOf)
  return colors.some(Boolean) ? { pointColors: colors } : {}
}

/** Of marks that don't look like their line, which has the colour `usual`. */
function readMarkerColors(
  series: XmlElement,
  usual: string,
  source: ColorSource,
): Partial<NonNullable<SeriesLook['marker']>> {
  const properties = childElement(childElement(series, 'c:marker'), 'c:spPr')
  const fill = findFill(properties)
  const inside = readPaint(fill, source)
  const line = readBorder(properties, source)
  if (drawnSymbols.has(childValue(childElement(series, 'c:marker'), 'c:symbol'))) {
    const ink = line?.width ? cssColor(line.paint) : usual
    return ink === usual ? {} : { color: ink }
  }
  const border = line && toBorder(line)
  const color = fill?.name === 'a:noFill' ? transparent : inside ? cssColor(inside) : usual
  const { borderColor, borderWidth } = border?.borderColor !== color ? { ...border } : {}
  return { color: color !== usual ? color : undefined, borderColor, borderWidth }
}

/** The colour and style of a line by itself. */
export function readStroke(
  properties: XmlElement | undefined,
  source: ColorSource,
  usual: { readonly color: string; readonly width: number },
): Pick<SeriesLook, 'color' | 'lineStyle'> {
  const line = childElement(properties, 'a:ln')
  return {
    color: readPaint(findFill(line), source)?.color ?? usual.color,
    lineStyle: readLineStyle(line, usual.width),
  }
}

const symbols: ReadonlyMap<string, MarkerSymbol> = new Map([
  ['none', 'none'],
  ['square', 'square'],
  ['diamond', 'diamond'],
  ['triangle', 'triangle'],
  ['plus', 'plus'],
  ['x', 'x'],
  ['star', 'star'],
  ['dash', 'dash'],
  ['dot', 'dash'],
])
/** Marks that are nothing but lines. */
const drawnSymbols: ReadonlySet<string | undefined> = new Set(['plus', 'x', 'star', 'dash', 'dot'])

/** What the first series are marked by when the file leaves it open; further ones have circles. */
const automaticSymbols: readonly MarkerSymbol[] = ['diamond', 'square', 'triangle']
/** px; a shorter one can't be told from a line that it lies on */
const leastDash = 8
/** pt */
const automaticSymbolSize = 7
const largestSymbol = 72

function readMarker(series: XmlElement, group: PlotGroup, index: number): MarkerLook {
  const marker = childElement(series, 'c:marker')
  const symbol = childValue(marker, 'c:symbol')
  const isMarked =
    group.kind === 'scatter' ||
    isOn(group.element, 'c:marker') ||
    childValue(group.element, 'c:radarStyle') === 'marker'
  if (!symbol && !isMarked) return { symbol: 'none' }
  return readMarkerLook(marker, symbol ?? automaticSymbols[index] ?? 'circle')
}

function readMarkerLook(marker: XmlElement | undefined, symbol: string): MarkerLook {
  const size = readNumber(childValue(marker, 'c:size')) || automaticSymbolSize
  const shown = symbols.get(symbol) ?? 'circle'
  const least = shown === 'dash' ? leastDash : 0
  return {
    symbol: shown,
    size: Math.max(least, Math.round(pxFromPt(Math.min(largestSymbol, size)))),
  }
}
