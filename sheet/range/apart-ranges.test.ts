/*
 * Checks `keepApart` on one unsorted list, whose result must come out sorted by top row.
 */
import { expect, it } from 'vitest'
import { keepApart } from './apart-ranges.ts'
import { SheetRange } from './sheet-range.ts'

const list = (...ranges: [number, number, number, number][]) =>
  keepApart(ranges.map(SheetRange.fromArray)).map(range => range.toArray())

// [1, 5, 4, 6] falls to the first range at cell (1, 5), so it can't push out [4, 0, 9, 9].
it('keeps the first of ranges that share cells, and all that only touch', () => {
  expect(
    list([2, 1, 3, 1], [0, 0, 1, 5], [1, 5, 4, 6], [2, 2, 2, 9], [3, 1, 3, 4], [4, 0, 9, 9]),
  ).toEqual([
    [0, 0, 1, 5],
    [2, 1, 3, 1],
    [2, 2, 2, 9],
    [4, 0, 9, 9],
  ])
})
