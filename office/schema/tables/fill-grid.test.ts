/*
 * Checks which places of a grid get covered, empty or given cells, with short texts for cells so
 * that a whole row reads as one string.
 */
import { expect, it } from 'vitest'
import { fillGrid } from './fill-grid.ts'

type Cell = readonly [text: string, rowspan?: number, colspan?: number]

/**
 * A row whose first text is empty counts as a placeholder. In the result, a lower-case letter is a
 * place covered by that merged cell, and a dash is a place that nothing took.
 */
function fill(...rows: Cell[][]): string[] {
  const grid = fillGrid<Cell>(
    rows.map(cells => ({ cells, isPlaceholder: cells[0]?.[0] === '' })),
    {
      spansOf: ([, rowspan = 1, colspan = 1]) => ({ rowspan, colspan }),
      createCovered: ([text]) => [text.toLowerCase()],
      createEmpty: () => ['-'],
    },
  )
  return grid.map(cells => cells.map(([text]) => text).join(''))
}

it.each<[string, Cell[][], string[]]>([
  ['under a merged cell', [[['A', 2, 2]], [['B']]], ['Aa-', 'aaB']],
  ['but for those that another one takes', [[['A'], ['B', 2]], [['C', 1, 3]]], ['AB', 'Cb']],
  ['instead of those that stand for a row without any', [[['A', 2], ['B']], [['']]], ['AB', 'a-']],
  ['only in rows that there are', [[['A', 1e9]], [['B']]], ['A-', 'aB']],
])('fills the places of a table %s', (_case, rows, grid) => {
  expect(fill(...rows)).toEqual(grid)
})

it('fills no more columns than any page has room for', () => {
  // A is cut to 1000 columns and B comes after it.
  expect(fill([['A', 1, 1e9], ['B']])[0]).toHaveLength(1001)
  const longTable = Array.from({ length: 10_000 }, (): Cell[] => [['B']])
  // 500,000 / 10,001 gives 49 columns, which the lower limit raises to 64.
  expect(fill([['A', 1, 1e9]], ...longTable)[0]).toHaveLength(64)
})
