import { childElement } from '../../xml/xml-element.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readLineStyle } from './border.ts'
import type { SeriesLook } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { readMarker } from './markers.ts'
import { readPointLooks, shapeOf } from './point-looks.ts'
import type { StoredSeries } from './series-filling.ts'

/** How a series is drawn as a line with markers. */
export function readLineLook(
  { element, group, index }: StoredSeries,
  source: ChartSource,
): SeriesLook {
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
export function readLinePieces(
  { element, index, values }: StoredSeries,
  source: ChartSource,
): SeriesLook {
  const usual = childElement(shapeOf(element), 'a:ln')
  const { width } = readLineStyle(usual, source.look.lineOf(index).width)
  const linePieces = readPointLooks(element, values.length, point => {
    const line = childElement(shapeOf(point), 'a:ln')
    if (!line) return undefined
    return { ...readLineStyle(line, width), color: readPaint(findFill(line), source)?.color }
  })
  return linePieces ? { linePieces } : {}
}
