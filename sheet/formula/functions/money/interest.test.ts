/*
 * Checks conversions of rates and fractional prices, accrued interest and treasury bills, each at
 * ordinary values and several at the edge where an error begins.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('interest', () => {
  it.each([
    ['ROUND(EFFECT(0.1,4),5)', 0.10381],
    ['EFFECT(0,4)', '#NUM!'],
    ['ROUND(NOMINAL(0.10381,4),4)', 0.1],
    ['DOLLARDE(1.02,16)', 1.125],
    ['DOLLARDE(1.1,8)', 1.125],
    ['DOLLARFR(1.125,16)', 1.02],
    ['DOLLARFR(-1.5,10)', -1.5],
    ['DOLLARDE(1.02,0.5)', '#DIV/0!'],
    ['DOLLARFR(1.02,-1)', '#NUM!'],
    ['ACCRINT(DATE(2020,1,1),0,DATE(2020,7,1),0.1,1000,2)', 50],
    ['ACCRINT(DATE(2020,1,1),0,DATE(2020,7,1),0.1,1000,3)', '#NUM!'],
    ['ACCRINT(2,0,1,0.1,1000,2)', '#NUM!'],
    ['TBILLPRICE(DATE(2020,1,1),DATE(2020,3,31),0.05)', 98.75],
    ['TBILLPRICE(DATE(2020,1,1),DATE(2021,1,1),0.05)', '#NUM!'],
    ['ROUND(TBILLYIELD(DATE(2008,3,31),DATE(2008,6,1),98.45),6)', 0.091417],
    ['ROUND(TBILLEQ(DATE(2008,3,31),DATE(2008,6,1),0.0914),6)', 0.094151],
    ['ROUND(TBILLEQ(DATE(2008,3,31),DATE(2009,3,31),0.0914),6)', 0.099652],
  ])('%s', (formula, value) => {
    // The comparison is exact, so formulas with long decimals round their own result. The bill
    // from 2020-01-01 to 2021-01-01 fails because the leap year makes it 366 days, one above the
    // limit.
    expect(calculate(formula)).toEqual(value)
  })
})
