import type { Point } from '#common/point.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { emuPerHundredthMm } from '../../lengths.ts'
import { routeConnector } from './connector-route.ts'
import type { Segment } from './segments.ts'
import { readSvgPath } from './svg-path.ts'

/** The outline of a connector between these ends, in the coordinates of the page. Undefined for a straight one. */
export function connectorOutline(
  element: XmlElement,
  start: Point,
  end: Point,
): Segment[] | undefined {
  const segments = readSvgPath(element.attributes['svg:d'] ?? '')
  const [first, second] = segments
  if (first?.kind !== 'move') return routeConnector(element, start, end)
  if (segments.length === 2 && second?.kind === 'line') return undefined
  // The outline may begin anywhere in its own coordinates: its first point is the connector's start.
  const toPage = ({ x, y }: Point): Point => ({
    x: start.x + (x - first.to.x) * emuPerHundredthMm,
    y: start.y + (y - first.to.y) * emuPerHundredthMm,
  })
  return segments.map((segment): Segment => {
    if (segment.kind === 'close') return segment
    const to = toPage(segment.to)
    return segment.kind === 'curve'
      ? { ...segment, to, first: toPage(segment.first), second: toPage(segment.second) }
      : { ...segment, to }
  })
}
