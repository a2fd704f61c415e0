/*
 * Orders ranges by their first line in one axis, then by their last; the other axis never counts.
 */
import type { Corners } from './coord.ts'

export function compareByRow(a: Readonly<Corners>, b: Readonly<Corners>): number {
  return a.from.row - b.from.row || a.to.row - b.to.row
}

export function compareByCol(a: Readonly<Corners>, b: Readonly<Corners>): number {
  return a.from.col - b.from.col || a.to.col - b.to.col
}
