import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor, type PaintColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { BlendedPaint } from '../figure.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readBorder, readLineStyle, toBorder, transparent } from './border.ts'
import type { SeriesLook } from './chart-json.ts'
import { readChartPaint, readGradient } from './chart-paint.ts'
import type { ChartSource } from './chart-source.ts'
import { isOn } from './child-values.ts'
import { readMarker, readPointMarkers } from './markers.ts'
import { isBubbles, type PlotGroup } from './plot-group.ts'
import { readPointColors, readPointFills, readPointLooks, shapeOf } from './point-looks.ts'
import { readSliceLooks } from './slice-looks.ts'

/** `index` is the number in the file that the automatic colour of a series goes by. */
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
      ...readPointColors(series, count, source),
    }
  }
  switch (group.kind) {
    case 'pie':
      return readSliceLooks(series, group, count, source)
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
        // The engine would draw the line of an area in front of the areas that hide it.
        lineStyle: { type: 'solid', width: 0 },
        ...readFilling(series, index, source),
        color: paint?.color ?? transparent,
        opacity: (paint?.opacity ?? 0) * (standsBehindOthers(group) ? seenThrough : 1),
        // The legend shows a square for an area. Its points have no markers.
        marker: { symbol: 'square', size: 0 },
      }
    }
    default:
      return {
        ...readFilling(series, index, source),
        ...readBarFills(series, group, index, values, source),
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
  return readChartPaint(fill, source) ?? source.look.fillOf(index)
}

/** The fills of single bars: those below zero may have another colour, and a lone series may have one for each bar. */
function readBarFills(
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
  const { colors, ...gradients } = readPointFills(series, count, source, at => {
    if (inverted && (values[at] ?? 0) < 0) return inverted
    return varies ? source.look.fillOf(at, count) : undefined
  })
  // All values are 0 or missing where formulas are still to be computed: the colour is for what they result in.
  const negativeColor = inverted && !values.some(Boolean) ? cssColor(inverted) : undefined
  if (!colors.some(Boolean)) return negativeColor ? { negativeColor } : {}
  // White bars need an edge to be seen.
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
  // A series without a line is known by the colour of its markers.
  const own = isDrawn ? (stroke ?? fill) : (ink ?? stroke ?? fill)
  const { color } = own ?? (isDrawn ? automatic.paint : source.look.colorOf(index))
  return {
    color,
    marker: readMarker(series, group, index, color, source),
    lineStyle: readLineStyle(line, automatic.width),
    opacity: group.kind === 'scatter' ? 1 : undefined,
  }
}

/** A point may have a look of its own for the piece of line that leads to it. */
function readLinePieces(series: XmlElement, count: number, source: ChartSource): SeriesLook {
  const usual = childElement(shapeOf(series), 'a:ln')
  const { width } = readLineStyle(usual, source.look.lineOf(0).width)
  const linePieces = readPointLooks(series, count, point => {
    const line = childElement(shapeOf(point), 'a:ln')
    if (!line) return undefined
    return { ...readLineStyle(line, width), color: readPaint(findFill(line), source)?.color }
  })
  return linePieces ? { linePieces } : {}
}
