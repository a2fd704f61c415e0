import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor, type PaintColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { BlendedPaint } from '../figure.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readBorder, readLineStyle, toBorder } from './border.ts'
import type { SeriesLook } from './chart-json.ts'
import { readChartPaint, toChartGradient, transparent } from './chart-paint.ts'
import type { ChartSource } from './chart-source.ts'
import { extensionsOf, isOn } from './child-values.ts'
import { readMarker, readPointMarkers } from './markers.ts'
import { isBubbles, type PlotGroup } from './plot-group.ts'
import { readPointColors, readPointFills, readPointLooks, shapeOf } from './point-looks.ts'
import { readSliceLooks } from './slice-looks.ts'

/** What the look of a series follows from. */
interface StoredSeries {
  /** `c:ser` */
  readonly element: XmlElement
  readonly group: PlotGroup
  /** the number in the file that the automatic colour of a series goes by */
  readonly index: number
  readonly values: readonly (number | null)[]
}

export function readSeriesLook(series: StoredSeries, source: ChartSource): SeriesLook {
  const { element, group, values } = series
  const count = values.length
  if (isBubbles(group)) {
    return {
      marker: { symbol: 'circle' },
      ...readFilling(series, source),
      opacity: 1,
      ...readPointColors(element, count, source),
    }
  }
  switch (group.kind) {
    case 'pie':
      return readSliceLooks(element, group, count, source)
    case 'line':
      return {
        ...readLineLook(series, source),
        ...readPointMarkers(element, count, source),
        ...readLinePieces(series, source),
      }
    case 'scatter':
      return {
        ...readLineLook(series, source),
        ...readPointMarkers(element, count, source),
      }
    case 'area': {
      const paint = readSeriesFill(series, source)
      return {
        // The engine would draw the line of an area in front of the areas that hide it.
        lineStyle: { type: 'solid', width: 0 },
        ...readFilling(series, source),
        color: paint?.color ?? transparent,
        opacity: (paint?.opacity ?? 0) * (standsBehindOthers(group) ? seenThrough : 1),
        // The legend shows a square for an area. Its points have no markers.
        marker: { symbol: 'square', size: 0 },
      }
    }
    default:
      return {
        ...readFilling(series, source),
        ...readBarFills(series, source),
      }
  }
}

/** Opacity of areas that stand one behind the other in a 3D chart: drawn flat, the first would hide the others. */
const seenThrough = 0.65

const standsBehindOthers = ({ element, stacking }: PlotGroup): boolean =>
  /^c:(?:area3D|surface(?:3D)?)Chart$/.test(element.name) &&
  !stacking &&
  childrenNamed(element, 'c:ser').length > 1

/** How bars, areas and bubbles are filled and framed. */
function readFilling(series: StoredSeries, source: ChartSource): SeriesLook {
  const paint = readSeriesFill(series, source)
  const gradient = toChartGradient(paint)
  const border = readBorder(shapeOf(series.element), source) ?? source.look.borderOf(series.index)
  return {
    color: paint ? cssColor(paint) : transparent,
    gradient,
    ...(border && toBorder(border)),
  }
}

/** Undefined where the series is left empty. */
function readSeriesFill(
  { element, index }: StoredSeries,
  source: ChartSource,
): PaintColor | BlendedPaint | undefined {
  const fill = findFill(shapeOf(element))
  if (fill?.name === 'a:noFill') return undefined
  return readChartPaint(fill, source) ?? source.look.fillOf(index)
}

/** The fills of single bars: those below zero may have another colour, and a lone series may have one for each bar. */
function readBarFills(series: StoredSeries, source: ChartSource): SeriesLook {
  const { element, group, values } = series
  const count = values.length
  const inverts = isOn(element, 'c:invertIfNegative')
  const ownInverted = inverts ? readInverted(element, source) : undefined
  const inverted = inverts ? (ownInverted ?? white) : undefined
  const isAlone = childrenNamed(group.element, 'c:ser').length === 1
  const varies = isAlone && isOn(group.element, 'c:varyColors') && !findFill(shapeOf(element))
  const { colors, ...gradients } = readPointFills(element, count, source, at => {
    if (inverted && (values[at] ?? 0) < 0) return inverted
    return varies ? source.look.fillOf(at, count) : undefined
  })
  // Where formulas are still to be computed, all values are 0 or missing: this colours the bars that turn out negative.
  const negativeColor = inverted && !values.some(Boolean) ? cssColor(inverted) : undefined
  if (!colors.some(Boolean)) return negativeColor ? { negativeColor } : {}
  // White bars need an edge to be seen.
  const needsEdge = inverts && !ownInverted && !findFill(childElement(shapeOf(element), 'a:ln'))
  const color = needsEdge && readSeriesFill(series, source)
  const border = color && { borderColor: cssColor(color), borderWidth: 1 }
  return { pointColors: colors, ...gradients, ...border }
}

const white: PaintColor = { color: '#ffffff', opacity: 1 }

/** The colour that the file names for bars below zero; they are white without one. */
function readInverted(series: XmlElement, source: ColorSource): PaintColor | undefined {
  const own = extensionsOf(series).flatMap(
    extension => descendant(extension, 'c14:invertSolidFillFmt', 'c14:spPr') ?? [],
  )
  return readPaint(findFill(own[0]), source)
}

function readLineLook({ element, group, index }: StoredSeries, source: ChartSource): SeriesLook {
  const properties = shapeOf(element)
  const line = childElement(properties, 'a:ln')
  const fill = readPaint(findFill(properties), source)
  const stroke = readPaint(findFill(line), source)
  const ink = readPaint(findFill(childElement(childElement(element, 'c:marker'), 'c:spPr')), source)
  const automatic = source.look.lineOf(index)
  const isDrawn = findFill(line)?.name !== 'a:noFill'
  // A series without a line is known by the colour of its markers.
  const own = isDrawn ? (stroke ?? fill) : (ink ?? stroke ?? fill)
  const { color } = own ?? (isDrawn ? automatic.paint : source.look.colorOf(index))
  return {
    color,
    marker: readMarker(element, group, index, color, source),
    lineStyle: readLineStyle(line, automatic.width),
    opacity: group.kind === 'scatter' ? 1 : undefined,
  }
}

/** A point may have a look of its own for the piece of line that leads to it. */
function readLinePieces({ element, index, values }: StoredSeries, source: ChartSource): SeriesLook {
  const usual = childElement(shapeOf(element), 'a:ln')
  const { width } = readLineStyle(usual, source.look.lineOf(index).width)
  const linePieces = readPointLooks(element, values.length, point => {
    const line = childElement(shapeOf(point), 'a:ln')
    if (!line) return undefined
    return { ...readLineStyle(line, width), color: readPaint(findFill(line), source)?.color }
  })
  return linePieces ? { linePieces } : {}
}
