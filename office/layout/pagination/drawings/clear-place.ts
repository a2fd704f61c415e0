import type { Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import { moveDown, placeTolerance } from '../../lines/obstacle-places.ts'

/** What is on a page already. */
export interface InTheWay {
  readonly drawings: readonly Obstacle[]
  readonly tables: readonly Obstacle[]
}

/**
 * Where the drawings of a paragraph, which keep their places to each other, can stand from `start` on without
 * lying over anything else or above the paper's edge.
 */
export function findClearPlace(
  drawings: readonly Obstacle[],
  { drawings: others, tables }: InTheWay,
  start: number,
  paperTop: number,
): number {
  let place = Math.max(start, ...drawings.map(({ top }) => paperTop - top))
  const all = [...others, ...tables]
  // Each turn leaves at least one of them above.
  for (let turn = 0; turn <= all.length; turn++) {
    const before = place
    for (const [index, other] of all.entries()) {
      for (const drawing of drawings) {
        const placed = moveDown(drawing, place)
        const isMeant = index < others.length && (liesIn(placed, other) || liesIn(other, placed))
        if (overlap(placed, other) && !isMeant) place = other.bottom - drawing.top
      }
    }
    if (place === before) break
  }
  return place
}

function overlap(one: Obstacle, other: Obstacle): boolean {
  return (
    one.left < other.right - placeTolerance &&
    one.right > other.left + placeTolerance &&
    one.top < other.bottom - placeTolerance &&
    one.bottom > other.top + placeTolerance
  )
}

/** With something of the outer one to be seen on all sides, such as a label on a picture. */
function liesIn(inner: Obstacle, outer: Obstacle): boolean {
  return (
    inner.left > outer.left + placeTolerance &&
    inner.right < outer.right - placeTolerance &&
    inner.top > outer.top + placeTolerance &&
    inner.bottom < outer.bottom - placeTolerance
  )
}
