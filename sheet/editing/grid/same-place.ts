/*
 * Compares places on the grid: two cells, or a point and a box.
 */
import type { Bound } from '../../grid/geometry.ts'
import type { Coord } from '../../range/coord.ts'

type Point = Pick<Bound, 'x' | 'y'>

/** Also true where both are null. */
export function isSameCell(one: Coord | null, other: Coord | null): boolean {
  return one?.row === other?.row && one?.col === other?.col
}

export function isInside({ x, y }: Point, box: Bound): boolean {
  // All four edges count: x 349 is inside a box from 336 with width 13.
  return x >= box.x && x <= box.x + box.width && y >= box.y && y <= box.y + box.height
}
