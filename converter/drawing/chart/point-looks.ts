import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor, type PaintColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { BlendedPaint } from '../figure.ts'
import { findFill } from '../read-fill.ts'
import { readInteger } from '../read-values.ts'
import type { SeriesLook } from './chart-json.ts'
import { mostOwnLooks } from './chart-limits.ts'
import { readChartPaint, toChartGradient, unseen } from './chart-paint.ts'
import { childValue } from './child-values.ts'

/**
 * What `read` finds in each point that a series describes by itself (`c:dPt`), by the point's place; null for all other
 * points. Undefined where it finds nothing at all.
 */
export function readPointLooks<Look>(
  series: XmlElement,
  count: number,
  read: (point: XmlElement) => Look | undefined,
): (Look | null)[] | undefined {
  const points = childrenNamed(series, 'c:dPt')
  if (points.length === 0) return undefined
  const looks = new Array<Look | null>(Math.min(count, mostOwnLooks)).fill(null)
  for (const point of points) {
    const at = readInteger(childValue(point, 'c:idx'))
    const look = at >= 0 && at < looks.length ? read(point) : undefined
    if (look !== undefined) looks[at] = look
  }
  return looks.some(look => look !== null) ? looks : undefined
}

interface PointFills {
  /** null where neither the file nor `usual` has a fill for the point */
  readonly colors: (string | null)[]
  readonly pointGradients: SeriesLook['pointGradients']
}

/** The fills of points by their place: their own, else what `usual` gives. */
export function readPointFills(
  series: XmlElement,
  count: number,
  source: ColorSource,
  usual: (at: number) => PaintColor | BlendedPaint | undefined,
): PointFills {
  const own = readPointLooks(series, count, point => readPointFill(shapeOf(point), source))
  const length = Math.min(count, mostOwnLooks)
  const paints = Array.from({ length }, (_, at) => own?.[at] ?? usual(at))
  const gradients = paints.map(paint => toChartGradient(paint) ?? null)
  return {
    colors: paints.map(paint => (paint ? cssColor(paint) : null)),
    pointGradients: gradients.some(Boolean) ? gradients : undefined,
  }
}

/** How a point or a series is painted (`c:spPr`). */
export const shapeOf = (point: XmlElement): XmlElement | undefined => childElement(point, 'c:spPr')

/** Undefined where the point says nothing of its fill; one without a fill can't be seen. */
function readPointFill(properties: XmlElement | undefined, source: ColorSource) {
  const fill = findFill(properties)
  return fill?.name === 'a:noFill' ? unseen : readChartPaint(fill, source)
}

/** The colours of those points that have one of their own, in the element that `propertiesOf` finds. */
export function readPointColors(
  series: XmlElement,
  count: number,
  source: ColorSource,
  propertiesOf = shapeOf,
): Pick<SeriesLook, 'pointColors'> {
  const pointColors = readPointLooks(series, count, point => {
    const paint = readPointFill(propertiesOf(point), source)
    return paint && cssColor(paint)
  })
  return pointColors ? { pointColors } : {}
}
