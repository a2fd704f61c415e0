/*
 * Runs the functions that reorder, filter and reshape arrays, on literal arrays and on a small
 * sheet, and compares whole results. Errors for arguments that don't fit are part of the same
 * table.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * A3 is left empty to show that empty cells come last in both directions. C1 to C5 mix an error, a
 * logical value, a text, a number and an empty cell, for the order between kinds.
 */
const calculate = createCalculator({
  A1: 2,
  A2: 1,
  A4: 3,
  B1: 'x',
  B2: 'b',
  B4: 'x',
  C1: '=1/0',
  C2: true,
  C3: 'text',
  C4: 5,
})

it.each([
  ['SORT({3;1;2})', [[1], [2], [3]]],
  ['SORT({3;1;2},1,-1)', [[3], [2], [1]]],
  ['SORT(A1:A4)', [[1], [2], [3], [null]]],
  ['SORT(A1:A4,1,-1)', [[3], [2], [1], [null]]],
  ['SORT(C1:C5)', [[5], ['text'], [true], ['#DIV/0!'], [null]]],
  [
    'SORT({3,1;4,2},1,1,TRUE)',
    [
      [1, 3],
      [2, 4],
    ],
  ],
  // The sheet ends at row 100.
  ['SORT(A200:A300)', [['']]],
  ['SORT({"b";"B";"a"})', [['a'], ['b'], ['B']]],
  ['SORT({3;1;2},2)', '#VALUE!'],
  ['SORT({3;1;2},1,0)', '#VALUE!'],

  ['SORTBY({1;2;3},{3;1;2})', [[2], [3], [1]]],
  ['SORTBY({1,2,3},{3,1,2},-1)', [[1, 3, 2]]],
  ['SORTBY({1;2;3},{1;1;0},1,{1;2;3},-1)', [[3], [2], [1]]],
  ['SORTBY(A1:A3,B1:B3,1,C1:C2)', '#N/A'],
  ['SORTBY(A1:A3,B1:B3,1,C1:C2,1)', '#VALUE!'],
  ['SORTBY(A1:A3,B1:B2)', '#VALUE!'],

  ['FILTER(B1:B2,{TRUE;FALSE})', [['x']]],
  ['FILTER({1,2;3,4},{0,1})', [[2], [4]]],
  ['FILTER(A1:A2,A1:A2>5)', '#CALC!'],
  ['FILTER(A1:A2,A1:A2>5,"none")', 'none'],
  ['FILTER(A1:A4,A1:A4)', '#VALUE!'],

  ['UNIQUE({1;1;2})', [[1], [2]]],
  ['UNIQUE({1;1;2},FALSE,TRUE)', [[2]]],
  ['UNIQUE({1;1},FALSE,TRUE)', '#CALC!'],
  ['UNIQUE({"a";"A";"1";1})', [['a'], ['A'], ['1'], [1]]],
  [
    'UNIQUE({1,2,1;3,4,3},TRUE)',
    [
      [1, 2],
      [3, 4],
    ],
  ],

  [
    'TRANSPOSE({1,2,3;4,5,6})',
    [
      [1, 4],
      [2, 5],
      [3, 6],
    ],
  ],
  ['FLATTEN(A1:B2,C2)', [[2], ['x'], [1], ['b'], [true]]],
])('%s', (formula, value) => {
  // `toEqual` also compares nested arrays, which most of these formulas give.
  expect(calculate(formula)).toEqual(value)
})
