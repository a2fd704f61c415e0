/*
 * Checks that the top left corner is found across 200,000 single-cell ranges.
 */
import { expect, it } from 'vitest'
import { SheetRange } from '../../range/sheet-range.ts'
import { getTopLeftBound } from './validation-rule.ts'

it('finds the corner of a rule that names more cells than a call takes arguments', () => {
  const ranges = Array.from({ length: 200_000 }, (_, at) => {
    const cell = { row: 200_005 - at, col: 3 + (at % 2) }
    return SheetRange.fromRange({ from: cell, to: cell })
  })
  // Row 6 comes from the last range, which is in column 4; column 3 comes from others, so no range
  // holds this corner.
  expect(getTopLeftBound(ranges)).toEqual({ row: 6, col: 3 })
})
