/*
 * Checks on one table with a merged cell how `TableNode` finds neighbours, walks through the
 * visible cells and answers for places outside the grid.
 */
import { expect, it } from 'vitest'
import { documentOf, table } from '../testing/test-tables.ts'
import type { DisplayCellIndex, TableNode } from './table-node.ts'

/** a b(2 x 2) . c / d . . e */
const merged = documentOf(
  table(
    ['a', { rowspan: 2, colspan: 2 }, { coveredBy: [0, 1] }, 'c'],
    ['d', { coveredBy: [0, 1] }, { coveredBy: [0, 1] }, 'e'],
  ),
).child(0) as TableNode

const placeOf = (index: DisplayCellIndex | null) => index && [index.row, index.col]

it('finds the cells beside a merged one', () => {
  const beside = (...direction: [number, number]) =>
    placeOf(merged.getSiblingDisplayCellIndex(1, 2, ...direction))
  // Place (1, 2) is covered by b, so the search starts from b as a whole: its neighbours are c and
  // a in the top row, and it fills both rows, so nothing lies above or below.
  expect([beside(0, 1), beside(0, -1), beside(1, 0), beside(-1, 0)]).toEqual([
    [0, 3],
    [0, 0],
    null,
    null,
  ])
  expect(merged.getSiblingDisplayCellNode(1, 3, 0, -1)).toBe(merged.getCellNode(0, 1))
})

it('goes through the cells that are seen in both directions', () => {
  const next = (row: number, column: number, direction?: number) =>
    placeOf(merged.getNextDisplayCellIndex(row, column, direction))
  // Covered places are skipped, and the end of a row leads to the next one.
  expect([next(0, 1), next(0, 3), next(1, 0), next(1, 3)]).toEqual([[0, 3], [1, 0], [1, 3], null])
  expect([next(1, 3, -1), next(1, 0, -1), next(0, 0, -1)]).toEqual([[1, 0], [0, 3], null])
})

it('tells where a cell stands, and that there is none', () => {
  // The 1 steps over the opening of the second row.
  expect(merged.getCellOffset(1, 0)).toBe(merged.child(0).nodeSize + 1)
  expect(merged.getDisplayCellOffset(1, 2)).toBe(merged.getCellOffset(0, 1))
  expect([merged.getCellOffset(0, 4), merged.getCellData(2, 0)]).toEqual([Number.NaN, null])
  expect([merged.getColWidth(3), merged.getColWidth(4)]).toEqual([50, Number.NaN])
})
