/*
 * Asks about areas on both paths of `isAnyIn`: with 11 changed cells, smaller areas are looked up
 * cell by cell, while the large area and the columns are checked against each changed cell.
 */
import { expect, it } from 'vitest'
import { CellRangeRef, ColRangeRef } from '../../syntax/references.ts'
import { ChangedResults } from './changed-results.ts'

it.each([
  ['a cell', new CellRangeRef({ row: 7, col: 2 }, { row: 7, col: 2 }), true],
  ['the cell beside it', new CellRangeRef({ row: 7, col: 3 }, { row: 7, col: 3 }), false],
  ['a large area', new CellRangeRef({ row: 5, col: 0 }, { row: 900, col: 2 }), true],
  ['a column', new ColRangeRef(2, 2), true],
  ['the next column', new ColRangeRef(3, 3), false],
  // The cell after the last of row 6 would be the first of row 7.
  [
    'an area beyond the sheet',
    new CellRangeRef({ row: 6, col: 16_384 }, { row: 6, col: 16_384 }),
    false,
  ],
])('tells whether %s has changed', (_, area, expected) => {
  const changed = new ChangedResults()
  for (let row = 0; row < 10; row++) changed.add({ row, col: 2 })
  // The cell that the area beyond the sheet could be mistaken for: 6 * 16384 + 16384 equals 7 *
  // 16384 + 0.
  changed.add({ row: 7, col: 0 })
  expect(changed.isAnyIn(area)).toBe(expected)
})
