/*
 * Makes ranges, counts their cells and compares them by rows or by columns.
 */
import type { Corners } from './coord.ts'
import { type RangeType, SheetRange } from './sheet-range.ts'

export function createRange(
  r1: number,
  c1: number,
  r2: number,
  c2: number,
  type?: RangeType,
): SheetRange {
  return new SheetRange(r1, c1, r2, c2, type)
}

/** In cells. The range must begin at its top left corner. */
export function getRangeArea({ from, to }: Readonly<Corners>): number {
  // Both corners count: rows 2 to 4 and columns 1 to 2 give 3 * 2 = 6.
  return (to.row - from.row + 1) * (to.col - from.col + 1)
}

export function compareByRow(a: Readonly<Corners>, b: Readonly<Corners>): number {
  // Columns are ignored, so different ranges over the same rows compare as 0.
  return a.from.row - b.from.row || a.to.row - b.to.row
}

export function compareByCol(a: Readonly<Corners>, b: Readonly<Corners>): number {
  return a.from.col - b.from.col || a.to.col - b.to.col
}
