import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readBorder, toBorder } from './border.ts'
import type { ChartGroundJson } from './chart-json.ts'
import { toChartGradient } from './chart-paint.ts'

/** What stands behind the chart, its plot area or its legend, and around it. */
export function readGround(element: XmlElement, source: ColorSource): ChartGroundJson {
  const properties = childElement(element, 'c:spPr')
  const paint = readPaint(findFill(properties), source)
  const backgroundGradient = toChartGradient(paint)
  const border = readBorder(properties, source)
  return {
    ...(paint && { backgroundColor: cssColor(paint) }),
    ...(backgroundGradient && { backgroundGradient }),
    ...(border && toBorder(border)),
  }
}
