/*
 * Checks the counts between two dates, each formula against its expected number or error text.
 * Dividends and divisors are written out where a year's length matters: 1096/3 is the average of
 * 2019 to 2021, with 365, 366 and 365 days.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('day counts', () => {
  // For "MD", the 10th comes before the 15th, so days run from 15 January to 10 February 2020: 26.
  // For "YD", 10 March comes before 15 March, so the end is put in 2021, 360 days on.
  it.each([
    ['DAYS("2021-03-01","2021-02-01")', 28],
    ['DAYS360(DATE(2020,1,31),DATE(2020,3,31))', 60],
    ['DAYS360(DATE(2020,1,31),DATE(2020,3,31),TRUE)', 60],
    ['DAYS360(DATE(2020,2,29),DATE(2020,3,31))', 30],
    ['DAYS360(DATE(2020,2,29),DATE(2021,2,28))', 358],
    ['YEARFRAC(DATE(2020,1,1),DATE(2020,7,1))', 0.5],
    ['YEARFRAC(DATE(2020,1,1),DATE(2020,7,1),1)=182/366', true],
    ['YEARFRAC(DATE(2020,1,1),DATE(2020,7,1),3)=182/365', true],
    ['YEARFRAC(DATE(2019,3,1),DATE(2020,1,29),1)=334/365', true],
    ['YEARFRAC(DATE(2019,3,1),DATE(2020,2,29),1)=365/366', true],
    ['YEARFRAC(DATE(2019,1,1),DATE(2021,1,1),1)=731/(1096/3)', true],
    ['YEARFRAC(DATE(2020,1,1),DATE(2020,1,31),4)=30/360', true],
    ['YEARFRAC(DATE(2020,1,1),DATE(2020,7,1),5)', '#NUM!'],
    ['DATEDIF(DATE(2020,1,15),DATE(2021,3,10),"Y")', 1],
    ['DATEDIF(DATE(2020,1,15),DATE(2021,3,10),"m")', 13],
    ['DATEDIF(DATE(2020,1,15),DATE(2021,3,10),"YM")', 1],
    ['DATEDIF(DATE(2020,1,15),DATE(2021,3,10),"MD")', 26],
    ['DATEDIF(DATE(2020,1,15),DATE(2021,3,10),"D")', 420],
    ['DATEDIF(DATE(2020,3,15),DATE(2022,3,10),"YD")', 360],
    ['DATEDIF(DATE(2021,3,10),DATE(2020,1,15),"D")', '#NUM!'],
    ['DATEDIF(1,2,"W")', '#NUM!'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
