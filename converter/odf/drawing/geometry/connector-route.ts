import type { Point } from '#common/point.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import type { Segment } from './segments.ts'

/** EMU: ends that lie closer than half a millimetre to one line are joined by it. */
const nearlyLevel = 18_000
/** EMU that a connector leads out of a shape before it turns back: 5 mm */
const wayOut = 180_000

/**
 * The way of a connector of which a file names no more than its ends: along the page's sides, as it leaves
 * the shapes that it joins. Undefined for a straight one.
 */
export function routeConnector(
  { attributes }: XmlElement,
  start: Point,
  end: Point,
): Segment[] | undefined {
  const type = attributes['draw:type'] ?? 'standard'
  if (type !== 'standard' && type !== 'curve') return undefined
  const [width, height] = [Math.abs(end.x - start.x), Math.abs(end.y - start.y)]
  const sides = [attributes['draw:start-glue-point'], attributes['draw:end-glue-point']] as const
  // Ends on one line are joined by it, unless both shapes are left at right angles to it, as from top to top.
  const leaveBoth = (isAcross: boolean) => sides.every(side => across.get(side ?? '') === isAcross)
  if (height < nearlyLevel && !leaveBoth(false)) return undefined
  if (width < nearlyLevel && !leaveBoth(true)) return undefined
  // An end that names no side leads along the longer way.
  const [startsAcross, endsAcross] = sides.map(side => across.get(side ?? '') ?? width >= height)
  const corners = (): Point[] => {
    if (startsAcross && endsAcross) {
      const x = turningPoint(sides, start.x, end.x)
      return [
        { x, y: start.y },
        { x, y: end.y },
      ]
    }
    if (startsAcross) return [{ x: end.x, y: start.y }]
    if (endsAcross) return [{ x: start.x, y: end.y }]
    const y = turningPoint(sides, start.y, end.y)
    return [
      { x: start.x, y },
      { x: end.x, y },
    ]
  }
  const begin: Segment = { kind: 'move', to: start }
  if (type === 'curve') return [begin, ...curvesAround(corners(), start, end)]
  return [begin, ...[...corners(), end].map((to): Segment => ({ kind: 'line', to }))]
}

/** Whether a connector leaves a shape across the page, by the side: from the top one on clockwise. */
const across: ReadonlyMap<string, boolean> = new Map([
  ['0', false],
  ['1', true],
  ['2', false],
  ['3', true],
])

/** Halfway, or beyond both shapes if it leaves them on the same side. */
function turningPoint(
  [side, otherSide]: readonly [string | undefined, string | undefined],
  from: number,
  to: number,
): number {
  // Other numbers are those of places that a shape has for itself.
  if (side !== otherSide || !across.has(side ?? '')) return (from + to) / 2
  const leadsOn = side === '1' || side === '2'
  return leadsOn ? Math.max(from, to) + wayOut : Math.min(from, to) - wayOut
}

/** One curve for each corner; they meet halfway between two. */
function curvesAround(corners: readonly Point[], start: Point, end: Point): Segment[] {
  const between = (a: Point, b: Point, share: number): Point => ({
    x: a.x + (b.x - a.x) * share,
    y: a.y + (b.y - a.y) * share,
  })
  let from = start
  return corners.map((corner, at): Segment => {
    const next = corners[at + 1]
    const to = next ? between(corner, next, 1 / 2) : end
    const [first, second] = [between(from, corner, 2 / 3), between(to, corner, 2 / 3)]
    from = to
    return { kind: 'curve', first, second, to }
  })
}
