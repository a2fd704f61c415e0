import type { XmlElement } from '../../../xml/xml-element.ts'
import type { Segment } from './segments.ts'

/** More can't be told from a circle. */
const mostCorners = 200

/** The outline of `draw:regular-polygon` in a box of the size 2. A star has more corners further in. */
export function regularPolygon(attributes: XmlElement['attributes']): Segment[] {
  const corners = Math.min(Math.max(Number(attributes['draw:corners']) || 3, 3), mostCorners)
  const isStar = attributes['draw:concave'] === 'true'
  const sharpness = Number.parseFloat(attributes['draw:sharpness'] ?? '0') / 100 || 0
  const count = isStar ? corners * 2 : corners
  const points = Array.from({ length: count }, (_, at): Segment => {
    const angle = (at / count) * 2 * Math.PI
    const reach = isStar && at % 2 === 1 ? 1 - sharpness : 1
    const to = { x: 1 + reach * Math.sin(angle), y: 1 - reach * Math.cos(angle) }
    return { kind: at === 0 ? 'move' : 'line', to }
  })
  return [...points, { kind: 'close' }]
}
