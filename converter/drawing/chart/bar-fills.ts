import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor, type PaintColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import type { SeriesLook } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { extensionsOf, isOn } from './child-values.ts'
import { readPointFills, shapeOf } from './point-looks.ts'
import { readSeriesFill, type StoredSeries } from './series-filling.ts'

/** The fills of single bars: those below zero may have another colour, and a lone series may have one for each bar. */
export function readBarFills(series: StoredSeries, source: ChartSource): SeriesLook {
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
