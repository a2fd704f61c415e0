/*
 * Checks rounding to digits and to multiples, upward, downward, toward zero and away from it. Many
 * cases come in pairs that differ in the sign of the value or of the step, because the functions
 * treat those differently.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('rounding functions', () => {
  // Some cases depend on the tolerance for floats: 0.1+0.2 is slightly more than 0.3, yet ROUNDUP
  // to one digit keeps 0.3. Digits of 400 and -400 go beyond the powers of ten that a number can
  // hold.
  it.each([
    ['ROUND(2.5,0)', 3],
    ['ROUND(-2.5,0)', -3],
    ['ROUND(1.005,2)', 1.01],
    ['ROUND(1234.5,-2)', 1200],
    ['ROUND(2.99999,14)', 2.99999],
    ['ROUND(7,400)', 7],
    ['ROUND(0,400)', 0],
    ['ROUND(7,-400)', 0],
    ['ROUNDDOWN(-3.7,0)', -3],
    ['ROUNDUP(-3.2,0)', -4],
    ['ROUNDUP(0.1+0.2,1)', 0.3],
    ['INT(-3.2)', -4],
    ['TRUNC(-3.7)', -3],
    ['TRUNC(1.15,2)', 1.15],
    ['TRUNC(1987.65,-2)', 1900],
    ['CEILING(2.5,1)', 3],
    ['CEILING(-2.5,2)', -2],
    ['CEILING(-2.5,-2)', -4],
    ['CEILING(2.5,-2)', 4],
    ['CEILING.MATH(0.1+0.2,0.1)', 0.3],
    ['CEILING.MATH(-5.5,2,-1)', -6],
    ['ISO.CEILING(-4.3,-2)', -4],
    ['FLOOR(2.5,-2)', '#NUM!'],
    ['FLOOR(-2.5,2)', -4],
    ['FLOOR(7,0)', 0],
    ['FLOOR.MATH(-2.5,2,1)', -2],
    ['FLOOR.PRECISE(-3.2)', -4],
    ['EVEN(1.5)', 2],
    ['EVEN(-1)', -2],
    ['ODD(0)', 1],
    ['ODD(-2)', -3],
    ['MROUND(10,3)', 9],
    ['MROUND(-5,-2)', -6],
    ['MROUND(5,-2)', '#NUM!'],
    ['MROUND(5,0)', 0],
    ['MROUND(6.05,0.1)', 6.1],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
