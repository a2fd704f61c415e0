/*
 * Checks which cells a subtotal takes in, with the same column summed under different codes.
 * Errors in the cells or in the code come through, and an array of codes gives an array of
 * results.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * Rows are counted from 0 here: row 2 of the sheet is hidden and row 3 is filtered out. Code 9
 * thus adds 1, 2 and 8, and code 109 just 1 and 8.
 */
const calculate = createCalculator(
  {
    A1: 1,
    A2: 2,
    A3: 4,
    A4: 8,
    A5: '=SUBTOTAL(9,A1:A4)',
    A6: 'word',
    B1: '=1/0',
    B2: 5,
  },
  { hiddenRows: [1], filteredRows: [2] },
)

it.each([
  ['SUBTOTAL(9,A1:A10)', 11],
  ['SUBTOTAL(109,A1:A10)', 9],
  ['SUBTOTAL(9,A:A,A1)', 12],
  ['SUBTOTAL({6,9},A1:A2)', [[2, 3]]],
  ['SUBTOTAL(9,B1:B2)', '#DIV/0!'],
  ['SUBTOTAL(1/0,A1)', '#DIV/0!'],
  ['SUBTOTAL(12,A1)', '#VALUE!'],
  ['SUBTOTAL(100,A1)', '#VALUE!'],
])('%s leaves out filtered rows, subtotals and, above 100, hidden rows', (formula, value) => {
  expect(calculate(formula)).toEqual(value)
})
