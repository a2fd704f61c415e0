import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readBorder, toBorder } from './border.ts'
import type { ChartGroundJson } from './chart-json.ts'
import { toChartGradient } from './chart-paint.ts'

/** The fill and border of a chart, or of a part such as its plot area, its legend or a label. */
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
