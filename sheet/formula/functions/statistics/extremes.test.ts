/*
 * Checks largest and smallest values, including empty ranges, texts that spell numbers, and words
 * that count as 0.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator({ A1: -5, B1: 1, B2: 2, B3: 'abc' })

it.each([
  ['MAX(A1:A2)', -5],
  ['MAXA(A1:A2)', -5],
  ['MAX(D1:D3)', 0],
  ['MIN(B1:B3,"-1")', -1],
  ['MINA(B1:B2,B4:B5)', 1],
  ['MINA(B1:B3)', 0],
])('%s', (formula, expected) => {
  expect(calculate(formula)).toBe(expected)
})
