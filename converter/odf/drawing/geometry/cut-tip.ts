import type { Point } from '#common/point.ts'
import type { Segment } from './segments.ts'

/** How much of the way to a curve's first or last handle still looks like the curve */
const seemsStraight = 0.3

/** An outline in two parts */
interface CutOutline {
  /** the ends of the straight stretch at one side, in the direction of the outline */
  readonly from: Point
  readonly to: Point
  readonly rest: readonly Segment[]
}

/** Parts the straight stretch at one end of an outline from the rest. A curve keeps that stretch, below the line. */
export function cutTip(
  segments: readonly Segment[],
  side: 'start' | 'end',
): CutOutline | undefined {
  const [begin, end] = side === 'start' ? segments.slice(0, 2) : segments.slice(-2)
  if (!begin || begin.kind === 'close' || !end || end.kind === 'close') return undefined
  if (end.kind === 'curve') {
    const [tip, handle] = side === 'start' ? [begin.to, end.first] : [end.to, end.second]
    const inner = {
      x: tip.x + (handle.x - tip.x) * seemsStraight,
      y: tip.y + (handle.y - tip.y) * seemsStraight,
    }
    const [from, to] = side === 'start' ? [tip, inner] : [inner, tip]
    return { from, to, rest: segments }
  }
  if (end.kind !== 'line') return undefined
  const rest: readonly Segment[] =
    side === 'start' ? [{ kind: 'move', to: end.to }, ...segments.slice(2)] : segments.slice(0, -1)
  return { from: begin.to, to: end.to, rest }
}
