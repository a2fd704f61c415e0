/*
 * Checks measures of spread and shape on constants and on a range that mixes numbers, a word and
 * TRUE. Numbers are compared to six decimals, error texts exactly.
 */
import { expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * VAR.S reads 1 and 3 from this column, whereas VARA reads 1, 3, 0 and 1, whose squared deviations
 * add up to 4.75.
 */
const calculate = createCalculator({ A1: 1, A2: 3, A3: 'x', A4: true })

it.each([
  ['DEVSQ(4,5,8,7,11,4,3)', 48],
  ['VAR(1,2,3,4)', 5 / 3],
  ['VAR(1)', '#DIV/0!'],
  ['VARP(1,2,3,4)', 1.25],
  ['VAR.S(A1:A9)', 2],
  ['VARA(A1:A9)', 1.583333],
  ['VARPA(A1:A9)', 1.1875],
  ['STDEV(1,2,3,4)', 1.290994],
  ['STDEVP(1,2,3,4)', 1.118034],
  ['STDEVA(A1:A9)', 1.258306],
  ['STDEVPA(Z1)', '#DIV/0!'],
  ['KURT(3,4,5,2,3,4,5,6,4,7)', -0.1518],
  ['KURT(1,1,1,1)', '#DIV/0!'],
  ['SKEW(3,4,5,2,3,4,5,6,4,7)', 0.359543],
  ['SKEW.P(3,4,5,2,3,4,5,6,4,7)', 0.303193],
  ['STANDARDIZE(42,40,1.5)', 1.333333],
  ['STANDARDIZE(42,40,0)', '#NUM!'],
  ['FISHER(0.75)', 0.972955],
  ['FISHER(1)', '#NUM!'],
  ['FISHERINV(0.972955)', 0.75],
])('%s', (formula, expected) => {
  const value = calculate(formula)
  if (typeof expected === 'number') expect(value).toBeCloseTo(expected, 6)
  else expect(value).toBe(expected)
})
