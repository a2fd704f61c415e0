/*
 * Checks the trigonometric and hyperbolic functions at points with known results, such as
 * multiples of pi, and just outside or at the edge of their domains. Comparisons within the
 * formula avoid writing out long decimals.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('trigonometric functions', () => {
  it.each([
    ['SIN(PI()/2)', 1],
    ['ATAN2(1,1)*4=PI()', true],
    ['ATAN2(-1,0)=PI()', true],
    ['ATAN2(0,0)', '#DIV/0!'],
    ['ACOT(0)=PI()/2', true],
    ['ASIN(1.1)', '#NUM!'],
    ['ACOSH(0.9)', '#NUM!'],
    ['ATANH(1)', '#NUM!'],
    ['ACOTH(1)', '#NUM!'],
    ['ACOTH(3)=ATANH(1/3)', true],
    ['TANH(1000)', 1],
    ['COTH(-20)', -1],
    ['SECH(0)', 1],
    ['ROUND(CSCH(1),6)', 0.850918],
    ['ASINH(SINH(-9))', -9],
    ['DEGREES(PI())', 180],
    ['RADIANS(180)=PI()', true],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
