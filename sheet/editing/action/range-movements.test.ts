/*
 * Checks how blocks of cells shift when two separate ranges of one column are inserted or removed,
 * on a sheet of ten rows.
 */
import { expect, it } from 'vitest'
import { SheetRange } from '../../range/sheet-range.ts'
import {
  getRangeMovementsOnInsertion,
  getRangeMovementsOnRemoval,
  type RangeMovement,
} from './range-movements.ts'

const write = (movements: readonly RangeMovement[]) =>
  movements.map(({ srcRange, dstRange }) => [srcRange.toArray(), dstRange?.toArray() ?? null])

/**
 * Two cells from row 1 and one from row 5, so rows behind both shift by 2 + 1 = 3.
 */
const ranges = [new SheetRange(1, 1, 2, 1), new SheetRange(5, 1, 5, 1)]

it('moves each cell by all that comes before it', () => {
  expect(write(getRangeMovementsOnInsertion('row', ranges, 10))).toEqual([
    [
      [1, 1, 4, 1],
      [3, 1, 6, 1],
    ],
    [
      [5, 1, 9, 1],
      [8, 1, 12, 1],
    ],
  ])
})

it('closes up, and empties what is left at the end', () => {
  expect(write(getRangeMovementsOnRemoval('row', ranges, 10))).toEqual([
    [
      [3, 1, 4, 1],
      [1, 1, 2, 1],
    ],
    [
      [6, 1, 9, 1],
      [3, 1, 6, 1],
    ],
  ])
})
