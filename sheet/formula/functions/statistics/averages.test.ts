/*
 * Checks averages over constants, cells and empty ranges.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * B4, B5 and column D stay empty. AVERAGEA(B1:B5) counts the text as 0 and skips the empty cells:
 * (1 + 2 + 0) / 3 = 1.
 */
const calculate = createCalculator({
  B1: 1,
  B2: 2,
  B3: 'abc',
  C1: '=""',
  C2: '=1/0',
  C3: 3,
})

it.each([
  ['AVERAGE(1,"2",TRUE)', 4 / 3],
  ['AVERAGE(D1:D3)', '#DIV/0!'],
  ['AVERAGE(C1:C3)', '#DIV/0!'],
  ['AVERAGEA(B1:B5)', 1],
  ['AVEDEV(4,5,6,7,5,4,3)', 1.020408],
  ['GEOMEAN(4,5,8,7,11,4,3)', 5.476987],
  ['GEOMEAN(4,0)', '#NUM!'],
  ['HARMEAN(4,5,8,7,11,4,3)', 5.028376],
  ['MEDIAN(B1:B5)', 1.5],
  ['MEDIAN(D1:D3)', '#NUM!'],
  ['MEDIAN(4,1,3,2)', 2.5],
  ['MODE(3,1,3,1,2)', 1],
  ['MODE(1,2,3)', '#N/A'],
  ['TRIMMEAN({0,2,3,4,5,6,7,8,9,99},0.25)', 5.5],
  ['TRIMMEAN({1,2},1)', '#NUM!'],
  ['TRIMMEAN(B1:B5,0)', 1.5],
])('%s', (formula, expected) => {
  const value = calculate(formula)
  // Numbers may differ by less than 0.0000005, while errors must match exactly.
  if (typeof expected === 'number') expect(value).toBeCloseTo(expected, 6)
  else expect(value).toBe(expected)
})
