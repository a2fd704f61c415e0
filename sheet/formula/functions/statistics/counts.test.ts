/*
 * Runs counting formulas against a small sheet in which C1 holds an empty text and C2 an error,
 * and compares the results exactly.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator({
  A1: -5,
  B1: 1,
  B2: 2,
  B3: 'abc',
  C1: '=""',
  C2: '=1/0',
  C3: 3,
})

it.each([
  ['COUNT(1,"2",TRUE,"x",1/0)', 3],
  ['COUNT(B1:B3,C1:C3)', 3],
  ['COUNTA(B1:B5,C1:C2)', 5],
  ['COUNTBLANK(A1:C1)', 1],
  ['COUNTBLANK(B1:B200)', 197],
])('%s', (formula, expected) => {
  expect(calculate(formula)).toBe(expected)
})
