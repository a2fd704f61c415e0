/*
 * Checks bitwise formulas by exact result, among them a value beyond 32 bits, a fraction and a
 * shift that is too long.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

it.each([
  ['BITAND(165,48)', 32],
  ['BITOR(2^40,1)', 2 ** 40 + 1],
  ['BITXOR(5,3)', 6],
  ['BITAND(1.5,1)', '#NUM!'],
  ['BITLSHIFT(86,2)', 344],
  ['BITRSHIFT(345,2)', 86],
  ['BITLSHIFT(1,54)', '#NUM!'],
])('%s', (formula, value) => {
  expect(calculate(formula)).toBe(value)
})
