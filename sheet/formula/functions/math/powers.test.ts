/*
 * Checks roots, powers, logarithms, signs and pi. Several cases lie at the edge of what is
 * defined, such as a power of 0 or a logarithm of 0, and expect an error value there.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('powers and logarithms', () => {
  it.each([
    ['SQRT(16)', 4],
    ['SQRT("25%")', 0.5],
    ['SQRT(-1)', '#NUM!'],
    ['ROUND(SQRTPI(2),6)', 2.506628],
    ['POWER(0,0)', '#NUM!'],
    ['POWER(0,-1)', '#DIV/0!'],
    ['POWER(-8,1/3)', '#NUM!'],
    ['POWER(2,-1)', 0.5],
    ['LN(0)', '#NUM!'],
    ['LOG(8,2)', 3],
    ['INT(LOG(1000))', 3],
    ['INT(LOG10(1000))', 3],
    ['LOG(5,0)', '#NUM!'],
    ['SIGN(-3)', -1],
    ['ABS({-1,2})', [[1, 2]]],
    ['ROUND(PI(),1)', 3.1],
    ['PI(1)', '#N/A'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
