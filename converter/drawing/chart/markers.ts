import { pxFromPt } from '#common/css-units.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readBorder, toBorder } from './border.ts'
import type { ChartMarkerJson, MarkerSymbol, SeriesLook } from './chart-json.ts'
import { transparent } from './chart-paint.ts'
import { childValue, isOn, readNumber } from './child-values.ts'
import type { PlotGroup } from './plot-group.ts'
import { readPointColors, readPointLooks } from './point-looks.ts'

/** The engine's symbols, by the names in files. */
const symbols: ReadonlyMap<string, MarkerSymbol> = new Map([
  ['none', 'none'],
  ['square', 'square'],
  ['diamond', 'diamond'],
  ['triangle', 'triangle'],
  ['plus', 'plus'],
  ['x', 'x'],
  ['star', 'star'],
  ['dash', 'dash'],
  // In office files, a dot is a short dash.
  ['dot', 'dash'],
])
/** Markers that are nothing but lines, by the same names: they have the colour of these, and no filling. */
const drawnSymbols: ReadonlySet<string | undefined> = new Set(['plus', 'x', 'star', 'dash', 'dot'])

/** What the first series are marked by when the file leaves it open; further ones have circles. */
const automaticSymbols: readonly MarkerSymbol[] = ['diamond', 'square', 'triangle']
/** px; a shorter one can't be told from a line that it lies on */
const leastDash = 8
/** pt */
const automaticSymbolSize = 7
const largestSymbol = 72

/** What marks the points of a series, whose line has the colour `lineColor`. */
export function readMarker(
  series: XmlElement,
  group: PlotGroup,
  index: number,
  lineColor: string,
  source: ColorSource,
): ChartMarkerJson {
  const marker = childElement(series, 'c:marker')
  const symbol = childValue(marker, 'c:symbol')
  const isMarked =
    group.kind === 'scatter' ||
    isOn(group.element, 'c:marker') ||
    childValue(group.element, 'c:radarStyle') === 'marker'
  const shape: ChartMarkerJson =
    symbol || isMarked
      ? readShape(marker, symbol ?? automaticSymbols[index] ?? 'circle')
      : { symbol: 'none' }
  return { ...shape, ...readColors(marker, lineColor, source) }
}

function readShape(marker: XmlElement | undefined, symbol: string): ChartMarkerJson {
  const size = readNumber(childValue(marker, 'c:size')) || automaticSymbolSize
  const shown = symbols.get(symbol) ?? 'circle'
  const least = shown === 'dash' ? leastDash : 0
  return {
    symbol: shown,
    size: Math.max(least, Math.round(pxFromPt(Math.min(largestSymbol, size)))),
  }
}

/** The colours of a marker that differ from its line. */
function readColors(
  marker: XmlElement | undefined,
  lineColor: string,
  source: ColorSource,
): Partial<ChartMarkerJson> {
  const properties = childElement(marker, 'c:spPr')
  const line = readBorder(properties, source)
  if (drawnSymbols.has(childValue(marker, 'c:symbol'))) {
    const ink = line?.width ? cssColor(line.paint) : lineColor
    return ink === lineColor ? {} : { color: ink }
  }
  const fill = findFill(properties)
  const inside = readPaint(fill, source)
  const color = fill?.name === 'a:noFill' ? transparent : inside ? cssColor(inside) : lineColor
  const border = line && toBorder(line)
  return {
    ...(color !== lineColor && { color }),
    // A border in the marker's own colour wouldn't be seen.
    ...(border?.borderColor !== color && border),
  }
}

/** The markers and colours of single points that differ from their series. */
export function readPointMarkers(
  series: XmlElement,
  count: number,
  source: ColorSource,
): SeriesLook {
  const pointMarkers = readPointLooks(series, count, point => {
    const marker = childElement(point, 'c:marker')
    const symbol = childValue(marker, 'c:symbol')
    return symbol ? readShape(marker, symbol) : undefined
  })
  return {
    ...readPointColors(series, count, source, point =>
      childElement(childElement(point, 'c:marker'), 'c:spPr'),
    ),
    ...(pointMarkers && { pointMarkers }),
  }
}
