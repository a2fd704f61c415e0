import type { Point } from '#common/point.ts'
import type { PathDefinition } from '#office/drawing/geometry/stored-outline.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { GroupSpace } from '../box.ts'
import { longestOutline } from '../drawing-limits.ts'
import { areaAround } from '../picture/drawn-area.ts'
import { readVmlLength } from './read-vml-values.ts'

/** Shapes that are given by points instead of a box. */
export const pointNames: ReadonlySet<string> = new Set(['v:line', 'v:polyline', 'v:curve'])

/** Where a shape leaves a point out, it is the one that the format names. */
function writtenPoints({ name, attributes }: XmlElement): string {
  const { points = '', from = '0,0', control1 = '10,10', control2 = '20,0', to } = attributes
  if (name === 'v:polyline') return points
  if (name === 'v:line') return `${from} ${to ?? '10,10'}`
  return `${from} ${control1} ${control2} ${to ?? '30,20'}`
}

/** px, or in a group its own unit */
export function readPoints(element: XmlElement): Point[] {
  const numbers = writtenPoints(element)
    .slice(0, longestOutline)
    .split(/[\s,]+/)
    .filter(Boolean)
    .map(readVmlLength)
  return Array.from({ length: Math.floor(numbers.length / 2) }, (_, at) => ({
    x: numbers[at * 2]!,
    y: numbers[at * 2 + 1]!,
  }))
}

export function boundsOf(points: readonly Point[]): GroupSpace {
  const { left, top, right, bottom } = areaAround(points)
  return { left, top, width: right - left, height: bottom - top }
}

/** The path through the points, in the coordinates of the box around them. */
export function pathThrough(element: XmlElement): PathDefinition | undefined {
  const points = readPoints(element)
  const { left, top, width, height } = boundsOf(points)
  const [first, ...others] = points.map(({ x, y }) => ({ x: x - left, y: y - top }))
  if (!first || !others.length) return undefined
  const start = { action: 'moveTo', point: first }
  return {
    w: width,
    h: height,
    paths:
      element.name === 'v:curve'
        ? [start, { action: 'cubicBezTo', points: others }]
        : [start, ...others.map(point => ({ action: 'lnTo', point }))],
  }
}
