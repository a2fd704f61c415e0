import { clamp } from 'es-toolkit'
import { localChild } from '../xml/local-name.ts'
import { childElement, elements, ownText, type XmlElement } from '../xml/xml-element.ts'
import { uprightBox } from './box.ts'
import type { ChartPart } from './chart/chart-part.ts'
import { type DrawingSource, findPart } from './drawing-source.ts'
import type { Box } from './figure.ts'
import { readPx } from './read-values.ts'

interface ChartShape {
  /** holds the shape */
  readonly anchor: XmlElement
  readonly source: DrawingSource
  readonly box: Box
}

/** What people have drawn over a chart, which moves and grows with it. */
export function findChartShapes({ space, source }: ChartPart, chart: Box): ChartShape[] {
  const part = findPart(source, childElement(space, 'c:userShapes')?.attributes['r:id'])
  const anchors = part ? source.package.readXml(part) : undefined
  if (!part || !anchors) return []
  const shapeSource = { ...source, relationships: source.package.relationshipsOf(part) }
  return elements(anchors).flatMap(anchor => {
    const box = readAnchor(anchor, chart)
    return box ? [{ anchor, source: shapeSource, box }] : []
  })
}

/** in widths or heights of the chart: whoever draws over it hardly leaves it */
const farthestOut = 10

/** `from` has one corner of a shape, in shares of the chart. `to` has the opposite one, or else `ext` the size. */
function readAnchor(anchor: XmlElement, { left, top, width, height }: Box): Box | undefined {
  const corner = (name: string) => {
    const [x, y] = ['x', 'y'].map(axis => localChild(localChild(anchor, name), axis))
    return x && y && { x: shareIn(x) * width, y: shareIn(y) * height }
  }
  const [from, to] = [corner('from'), corner('to')]
  const size = localChild(anchor, 'ext')?.attributes
  if (!from || !(to || size)) return undefined
  const [across, down] = to ? [to.x - from.x, to.y - from.y] : [readPx(size!.cx), readPx(size!.cy)]
  return {
    ...uprightBox(Math.abs(across), Math.abs(down)),
    left: left + from.x + Math.min(across, 0),
    top: top + from.y + Math.min(down, 0),
  }
}

const shareIn = (element: XmlElement): number =>
  clamp(Number(ownText(element)) || 0, -farthestOut, farthestOut)
