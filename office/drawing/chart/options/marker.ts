import { isRecord } from '#office/model/values/records.ts'
import type { ChartMarkerJson } from '../chart-json.ts'
import { colorOr, parseHexColor, unseenColor } from '../colors.ts'
import type { SeriesConfig } from '../config/series.ts'
import { MARKER_SYMBOL } from '../config/vocabulary.ts'
import { isNumber, type Unchecked } from '../values.ts'
import type { ItemStyle, SeriesOptions } from './library-options.ts'

/** One transparent pixel: with "none" the library would show no labels either. */
export const noSymbol =
  'image://data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAQAAAC1HAwCAAAAC0lEQVR42mNkYAAAAAYAAjCB0C8AAAAASUVORK5CYII='

const cross = 'M0,1.4L1.4,0L5,3.6L8.6,0L10,1.4L6.4,5L10,8.6L8.6,10L5,6.4L1.4,10L0,8.6L3.6,5z'

/** How a mark looks on a line or as a point, and in the legend. */
interface MarkerLook {
  readonly symbol: string
  readonly icon: string
  /** the path of its outline in a square of 10, clockwise */
  readonly path: string
}

/** Of marks that the library lacks. It stretches each to a square, so the path has the corners of one. */
const drawn = (path: string): MarkerLook => ({
  symbol: `path://${path}`,
  icon: `path://${path}`,
  path,
})

const known = (name: string, path: string): MarkerLook => ({ symbol: name, icon: name, path })

const circle = known('circle', 'M0,5a5,5,0,0,1,10,0a5,5,0,0,1,-10,0z')

const markers: ReadonlyMap<string, MarkerLook> = new Map([
  [MARKER_SYMBOL.CIRCLE, circle],
  [MARKER_SYMBOL.DIAMOND, known('diamond', 'M5,0l5,5l-5,5l-5,-5z')],
  [MARKER_SYMBOL.TRIANGLE, known('triangle', 'M5,0l5,10h-10z')],
  [MARKER_SYMBOL.SQUARE, known('rect', 'M0,0h10v10h-10z')],
  [MARKER_SYMBOL.PLUS, drawn('M4,0h2v4h4v2h-4v4h-2v-4h-4v-2h4z')],
  [MARKER_SYMBOL.CROSS, drawn(cross)],
  [MARKER_SYMBOL.STAR, drawn(`${cross}M4.3,0h1.4v10h-1.4z`)],
  [MARKER_SYMBOL.DASH, drawn('M0,0M10,10M0,3.5h10v3h-10z')],
  [MARKER_SYMBOL.NONE, { symbol: noSymbol, icon: 'line', path: '' }],
])

/** A symbol that nobody knows is a circle, on the line and in the legend. */
const lookOf = (symbol: unknown): MarkerLook => markers.get(String(symbol)) ?? circle

interface MarkerOptions {
  readonly symbol: string
  readonly symbolSize: number
}

export function getMarkerSymbol(series: SeriesConfig): MarkerOptions {
  const marker = series.ensureMarker()
  return { symbol: lookOf(marker.getSymbol()).symbol, symbolSize: marker.getSize() }
}

/** Of a line: further points stand too close to be pointed at, and the library leaves them out. */
export const mostPointedAt = 80

/**
 * `indexes` are the source places of the categories that are drawn. Marks that can't be seen are only left out where they
 * hold no labels.
 */
export function getPointMarkers(
  series: SeriesConfig,
  indexes: readonly number[],
  hasLabels: boolean,
): SeriesOptions {
  const own = series.getPointMarkers()
  if (!Array.isArray(own)) return {}
  const usual = getMarkerSymbol(series)
  const isNeedless = usual.symbol === noSymbol && indexes.length > mostPointedAt && !hasLabels
  const find = (at: number): MarkerOptions => {
    const marker: unknown = own[indexes[at]!]
    if (!isRecord(marker)) return isNeedless ? { ...usual, symbol: 'none' } : usual
    const { symbol, size }: Unchecked<ChartMarkerJson> = marker
    return {
      symbol: lookOf(symbol).symbol,
      symbolSize: isNumber(size) ? size : usual.symbolSize,
    }
  }
  return {
    symbol: (_value: unknown, { dataIndex }: { dataIndex: number }) => find(dataIndex).symbol,
    symbolSize: (_value: unknown, { dataIndex }: { dataIndex: number }) =>
      find(dataIndex).symbolSize,
  }
}

/** Undefined for marks that look like their series. */
export function getMarkerStyle(series: SeriesConfig): ItemStyle | undefined {
  const marker = series.ensureMarker()
  const [color, border] = [marker.getColor(), marker.getBorderColor()]
  if (!color && !border) return undefined
  return {
    color: parseHexColor(colorOr(series.getColor(), color)),
    ...(border && {
      borderColor: parseHexColor(colorOr(unseenColor, border)),
      borderWidth: Number(marker.getBorderWidth()) || 1,
    }),
  }
}

/** Whether points are seen beside the line that joins them. */
export function hasMarker(series: SeriesConfig): boolean {
  const { symbol, symbolSize } = getMarkerSymbol(series)
  return symbol !== noSymbol && symbolSize > 0
}

/** The icon of a line with its marks on it: the library draws it as the series itself. */
const markedLine = 'inherit'

/**
 * A mark on its line, for series of which the library knows only the marks. The line is 24 long and 2 thick, and goes
 * through the middle of the mark's square of 10.
 */
const drawnLine = ({ path }: MarkerLook): string => `path://M-7,4h24v2h-24z${path}`

/** The icons of series that are drawn as lines. */
export const lineIcons: ReadonlySet<string> = new Set([
  'line',
  markedLine,
  'none',
  ...Array.from(markers.values(), drawnLine),
])

/** What stands for a line in the legend: nothing for one that isn't seen. */
export function getLineIcon(series: SeriesConfig): string {
  if (hasMarker(series)) return markedLine
  return series.ensureLineStyle().getWidth() > 0 ? 'line' : 'none'
}

/** The same for a line of a radar chart. */
export function getRoundLineIcon(series: SeriesConfig): string {
  const icon = getLineIcon(series)
  return icon === markedLine ? drawnLine(lookOf(series.ensureMarker().getSymbol())) : icon
}

export function getMarkerIcon(series: SeriesConfig): string {
  return lookOf(series.ensureMarker().getSymbol()).icon
}
