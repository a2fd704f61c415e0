/*
 * Checks the statistics of paired lists against known results and the errors for lists that are
 * too short, constant or of unequal length.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * The second row pairs a text with 9. CORREL skips that pair and finds 1 in the rest, (1,2), (3,6)
 * and (4,8), whereas INTERCEPT answers #VALUE!.
 */
const calculate = createCalculator({ A1: 1, A2: 'x', A3: 3, A4: 4, B1: 2, B2: 9, B3: 6, B4: 8 })

it.each([
  ['CORREL({9,7,5,3,1},{10,6,1,5,3})', 0.699379],
  ['CORREL(A1:A4,B1:B4)', 1],
  ['CORREL({1,1},{2,2})', '#DIV/0!'],
  ['PEARSON({1,2},{1})', '#N/A'],
  ['RSQ({2,3,9,1,8,7,5},{6,5,11,7,5,4,4})', 0.05795],
  ['SLOPE({2,3,9,1,8,7,5},{6,5,11,7,5,4,4})', 0.305556],
  ['INTERCEPT({2,3,9,1,8},{6,5,11,7,5})', 0.048387],
  ['INTERCEPT(A1:A4,B1:B4)', '#VALUE!'],
  ['FORECAST(30,{6,7,9,15,21},{20,28,31,38,40})', 10.607253],
  ['FORECAST(1,{1,2},{3,3})', '#DIV/0!'],
  ['STEYX({2,3,9,1,8,7,5},{6,5,11,7,5,4,4})', 3.305719],
  ['COVAR({3,2,4,5,6},{9,7,12,15,17})', 5.2],
  ['COVARIANCE.S({2,4,8},{5,11,12})', 9.666667],
  ['COVARIANCE.S({2},{5})', '#DIV/0!'],
  ['PROB({0,1,2,3},{0.2,0.3,0.1,0.4},1,3)', 0.8],
  ['PROB({0,1,2,3},{0.2,0.3,0.1,0.4},2)', 0.1],
  ['PROB({0,1},{0.5,0.4},0)', '#NUM!'],
])('%s', (formula, expected) => {
  const value = calculate(formula)
  // Expected numbers are rounded to six decimals, so an exact comparison would fail.
  if (typeof expected === 'number') expect(value).toBeCloseTo(expected, 5)
  else expect(value).toBe(expected)
})
