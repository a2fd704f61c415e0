/*
 * Runs date and time formulas through one calculator that is given no cells, and compares each
 * result with the expected value. Errors are expected as their text and array results as a list of
 * rows. The formula doubles as the name of its case.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('date functions', () => {
  // DATE gives 60 for 29 February 1900, yet DAY reads 60 and 61 alike as the 1st. A1 is empty
  // here: its parts are 1900, 1 and 0, from which DATE gets back to 0.
  it.each([
    ['DATE(1900,2,28)', 59],
    ['DATE(1900,2,29)', 60],
    ['DATE(1900,3,1)', 61],
    ['DATE(1900,1,0)', 0],
    ['DATE(99,1,1)=DATE(1999,1,1)', true],
    ['DATE(2020,13,1)=DATE(2021,1,1)', true],
    ['DAY(DATE(2020,3,0))', 29],
    ['DATE(10000,1,1)', '#NUM!'],
    ['DATE(-1,1,1)', '#NUM!'],
    ['DATE(2020,1E300,1)', '#NUM!'],
    ['DAY({0,60,60.5,61})', [[31, 1, 1, 1]]],
    ['MONTH(0)', 12],
    ['YEAR(0)', '#NUM!'],
    ['DATE(YEAR(A1),MONTH(A1),DAY(A1))', 0],
    ['MONTH(-10)', '#NUM!'],
    ['YEAR("2021-03-01")', 2021],
    ['HOUR(0.75)', 18],
    ['SECOND(TIME(1,2,{1,2,3,57,58,59}))', [[1, 2, 3, 57, 58, 59]]],
    ['TIME(12,30,0)', 0.520833333333333],
    ['TIME(25,0,0)=25/24', true],
    ['TIME(-1,0,0)', '#NUM!'],
    ['TIMEVALUE("6:30 PM")*24', 18.5],
    ['DATEVALUE("2021-03-01 12:00")', 44256],
    ['DATEVALUE(5)', '#VALUE!'],
    [
      'DATEVALUE({"01-Jan-2024","Jan 1, 2024","Jan 2024","1 Jan 24"})',
      [[45292, 45292, 45292, 45292]],
    ],
    ['DATEVALUE("Room 24")', '#VALUE!'],
    ['EDATE(DATE(2021,1,31),1)=DATE(2021,2,28)', true],
    ['EDATE(DATE(2021,1,31)+0.5,-1)-DATE(2020,12,31)', 0.5],
    ['EOMONTH(DATE(2020,1,15)+0.5,1)=DATE(2020,2,29)', true],
    ['NOW()-TODAY()<1', true],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
