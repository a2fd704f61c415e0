import { colorOr, parseHexColor } from '../colors.ts'
import type { SeriesConfig } from '../config/series.ts'
import { MARKER_SYMBOL } from '../config/vocabulary.ts'
import type { ItemStyle } from './library-options.ts'

/** One transparent pixel: with "none" the library would show no labels either. */
export const noSymbol =
  'image://data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAQAAAC1HAwCAAAAC0lEQVR42mNkYAAAAAYAAjCB0C8AAAAASUVORK5CYII='

const markers: ReadonlyMap<string, { readonly symbol: string; readonly icon: string }> = new Map([
  [MARKER_SYMBOL.CIRCLE, { symbol: 'circle', icon: 'circle' }],
  [MARKER_SYMBOL.DIAMOND, { symbol: 'diamond', icon: 'diamond' }],
  [MARKER_SYMBOL.TRIANGLE, { symbol: 'triangle', icon: 'triangle' }],
  [MARKER_SYMBOL.SQUARE, { symbol: 'rect', icon: 'rect' }],
  [MARKER_SYMBOL.NONE, { symbol: noSymbol, icon: 'line' }],
])

export function getMarkerSymbol(series: SeriesConfig): { symbol: string; symbolSize: number } {
  const marker = series.ensureMarker()
  const symbol = markers.get(marker.getSymbol())?.symbol ?? 'circle'
  return { symbol, symbolSize: marker.getSize() }
}

/** Undefined for marks that look like their series. */
export function getMarkerStyle(series: SeriesConfig): ItemStyle | undefined {
  const marker = series.ensureMarker()
  const [color, border] = [marker.getColor(), marker.getBorderColor()]
  if (!color && !border) return undefined
  return {
    color: parseHexColor(colorOr(series.getColor(), color)),
    ...(border && {
      borderColor: parseHexColor(colorOr('#FFFFFF00', border)),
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
export const markedLine = 'inherit'

/** What stands for a line in the legend. Office programs draw nothing for one that isn't seen. */
export function getLineIcon(series: SeriesConfig): string {
  if (!series.getChartInfo().ensureChart().getIsImported()) return getMarkerIcon(series)
  if (hasMarker(series)) return markedLine
  return series.ensureLineStyle().getWidth() > 0 ? 'line' : 'none'
}

export function getMarkerIcon(series: SeriesConfig): string {
  return markers.get(series.ensureMarker().getSymbol())?.icon ?? 'line'
}
