/*
 * Runs formulas on one small sheet and compares their results with the expected values, a test for
 * each row of the table. The cases give errors both as values and as their text, since the
 * functions treat the two differently.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * A1 and A5 hold the same number, but A1 alone has a date format, so ISDATE must tell them apart
 * by format.
 */
const calculate = createCalculator(
  { A1: 45000, A2: '=""', A3: 'text', A4: '=1/0', A5: 45000, A6: '=DATE(2024,1,1)', B1: 7 },
  { formats: { A1: 'yyyy-mm-dd', B1: '0.00' } },
)

it.each([
  ['ISBLANK(D9)', true],
  ['ISBLANK(A2)', false],
  ['ISERROR(1/0)', true],
  ['ISERR(A4)', true],
  ['ISERR(NA())', false],
  ['ISNA("#N/A")', true],
  ['ISNONTEXT(A4)', true],
  ['ISTEXT(D1:D2)', [[false], [false]]],
  ['ERROR.TYPE(1/0)', 2],
  ['ERROR.TYPE(5)', '#N/A'],
  ['ISEVEN(-3.5)', false],
  ['ISEVEN("x")', true],
  ['ISODD(TRUE)', true],
  ['ISODD(A4)', '#DIV/0!'],
  ['TYPE(A1:B2)', 64],
  ['TYPE(D9)', 1],
  ['TYPE(1/0)', 16],
  ['TYPE("#N/A")', 2],
  ['TYPE(TRUE)', 4],
  ['N(TRUE)', 1],
  ['N("7")', 0],
  ['ISDATE(A1)', true],
  ['ISDATE(A5)', false],
  ['ISDATE(B1)', false],
  ['ISDATE(A1:A2)', false],
  ['ISDATE(45000)', false],
  ['ISDATE("2024-01-31")', true],
  ['ISDATE(A4)', '#DIV/0!'],
])('%s', (formula, value) => {
  expect(calculate(formula)).toEqual(value)
})
