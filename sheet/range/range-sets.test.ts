/*
 * Checks joining, cutting and separating ranges against rectangles written as [top, left, bottom,
 * right], with all edges inside. Most expectations fix the order of the results too, not just the
 * cells covered.
 */
import { expect, it } from 'vitest'
import { type RangeArray, RangeType } from './range-place.ts'
import { separateDimensionRanges, subtractRange, unionRanges } from './range-sets.ts'
import { SheetRange } from './sheet-range.ts'

const at = (...edges: RangeArray) => SheetRange.fromArray(edges)
const toArrays = (ranges: SheetRange[]) => ranges.map(range => range.toArray())

it.each<[string, RangeArray[], RangeArray[]]>([
  [
    'side by side',
    [
      [0, 0, 1, 1],
      [0, 2, 1, 3],
    ],
    [[0, 0, 1, 3]],
  ],
  [
    'apart',
    [
      [0, 0, 0, 0],
      [0, 2, 0, 2],
    ],
    [
      [0, 0, 0, 0],
      [0, 2, 0, 2],
    ],
  ],
  [
    'equal',
    [
      [1, 1, 2, 2],
      [1, 1, 2, 2],
    ],
    [[1, 1, 2, 2]],
  ],
  [
    'crossing',
    [
      [0, 0, 2, 2],
      [1, 1, 3, 3],
    ],
    [
      [0, 0, 2, 0],
      [0, 1, 3, 2],
      [1, 3, 3, 3],
    ],
  ],
  ['none', [], []],
])('joins rectangles: %s', (_, rects, union) => {
  // In 'crossing' the covered rows change at columns 1 and 3: rows 0 to 2, then 0 to 3, then 1 to
  // 3, which gives three upright strips.
  expect(unionRanges(rects)).toEqual(union)
})

it('covers each cell of many rectangles once', () => {
  const rects = Array.from({ length: 40 }, (_, n): RangeArray => {
    const [row, col] = [(n * 17) % 31, (n * 23) % 37]
    return [row, col, row + (n % 7), col + (n % 5)]
  })
  const listCells = (ranges: RangeArray[]) =>
    ranges.flatMap(edges =>
      Array.from(at(...edges).iterateCoords(), ({ row, col }) => `${row},${col}`),
    )
  // Only the expected side drops duplicates, so a cell covered twice by the union makes the lists
  // differ.
  expect(listCells(unionRanges(rects)).sort()).toEqual([...new Set(listCells(rects))].sort())
})

it('cuts a hole', () => {
  const { newRanges, removeRanges } = subtractRange(
    [at(0, 0, 9, 9), at(3, 3, 4, 4)],
    at(3, 3, 4, 4),
  )
  // The parts above and below keep the full width; those at the left and right have only rows 3
  // and 4 left.
  expect(toArrays(newRanges)).toEqual([
    [0, 0, 2, 9],
    [5, 0, 9, 9],
    [3, 0, 4, 2],
    [3, 5, 4, 9],
  ])
  expect(toArrays(removeRanges)).toEqual([
    [3, 3, 4, 4],
    [3, 3, 4, 4],
  ])
})

it('joins very many single cells in time, wherever they are', () => {
  // The limit of a test ends this one if each column has all of them looked through.
  const cells = Array.from({ length: 50_000 }, (_, at): RangeArray => [2 * at, at, 2 * at, at])
  // No two cells share a row or column, so nothing joins.
  expect(unionRanges(cells)).toHaveLength(cells.length)
})

it('cuts whole rows out of cells', () => {
  const wholeRows = [
    [4, 6],
    [2, 3],
    [20, 20],
  ].map(([from, to]) => new SheetRange(from!, 0, to!, 29, RangeType.row))
  // Rows 2 to 3 and 4 to 6 touch and become 2 to 6. That cuts rows 0 to 10 into 0 to 1 and 7 to
  // 10, and swallows rows 3 to 5 whole.
  const { dimRanges, cellRanges } = separateDimensionRanges(wholeRows, 'row', [
    at(0, 1, 10, 2),
    at(3, 0, 5, 0),
    at(30, 0, 31, 0),
  ])
  expect(toArrays(dimRanges)).toEqual([
    [2, 0, 6, 29],
    [20, 0, 20, 29],
  ])
  expect(toArrays(cellRanges)).toEqual([
    [0, 1, 1, 2],
    [7, 1, 10, 2],
    [30, 0, 31, 0],
  ])
})
