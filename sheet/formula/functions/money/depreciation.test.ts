/*
 * Checks depreciation formulas, written with constants alone, against amounts and error texts.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('depreciation', () => {
  it.each([
    ['DB(1000,100,5,1)', 369],
    ['DB(1000,100,5,1,7)', 215.25],
    ['ROUND(DB(1000,100,5,6,7),2)', 19.13],
    ['DB(1000,100,5,7)', '#NUM!'],
    ['DB(1000,100,5,1,13)', '#NUM!'],
    ['DDB(1000,100,5,1)', 400],
    ['ROUND(DDB(1000,100,5,5),2)', 29.6],
    ['DDB(100,1000,5,1)', 0],
    ['DDB(1000,100,5,6)', '#NUM!'],
    ['DDB(1000,100,1E12,1E12)', '#CALC!'],
    ['SLN(1000,100,5)', 180],
    ['SLN(1000,100,0)', '#NUM!'],
    ['SYD(1000,100,5,1)', 300],
    ['SYD(1000,100,5,6)', '#NUM!'],
  ])('%s', (formula, value) => {
    // DB(1000,100,5,1) is 369 because the rate, 1 - 0.1^(1/5), is rounded to 0.369. With seven
    // months it is 369 * 7 / 12 = 215.25.
    expect(calculate(formula)).toEqual(value)
  })
})
