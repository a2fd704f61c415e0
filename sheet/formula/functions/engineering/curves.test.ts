/*
 * Checks the step, error and Bessel formulas, numbers to about seven decimals and errors exactly.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

// The closeness is absolute, so very large and very small Bessel values are scaled within the
// formula to make their digits count.
it.each([
  ['DELTA(5)', 0],
  ['DELTA(3,3)', 1],
  ['GESTEP(-0.2,-0.2)', 1],
  ['ERF(0.745)', 0.70792892],
  ['ERF(0.2,0)', 0.2227026],
  ['ERF(0)', 0],
  ['ERFC(0)', 1],
  ['BESSELI(1.5,1)', 0.98166643],
  ['BESSELI(100,1)/10^42', 1.0683694],
  ['BESSELJ(1.9,2)', 0.32992573],
  ['BESSELJ(1E-60,1)*1E60', 0.5],
  ['BESSELK(1.5,1)', 0.2773878],
  ['BESSELY(2.5,1)', 0.14591814],
  ['BESSELJ(1,-1)', '#NUM!'],
  ['BESSELJ(1,999999999)', '#NUM!'],
])('%s', (formula, expected) => {
  const value = calculate(formula)
  if (typeof expected === 'number') expect(value).toBeCloseTo(expected, 7)
  else expect(value).toBe(expected)
})
