/*
 * Checks weekday numbers and week numbers under several numberings, one formula per case.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

const calculate = createCalculator()

describe('weekdays and weeks', () => {
  // 1 January 2023 was a Sunday. 1 January 2021 was a Friday, whose week has its Thursday in 2020,
  // hence week 53.
  it.each([
    ['WEEKDAY(DATE(2023,1,1),{1,2,3,11,14,17})', [[1, 7, 6, 7, 4, 1]]],
    ['WEEKDAY(DATE(2023,1,1),4)', '#NUM!'],
    ['WEEKNUM(DATE(2023,1,1))', 1],
    ['WEEKNUM(DATE(2023,1,8))', 2],
    ['WEEKNUM(DATE(2023,1,{1,2,9}),2)', [[1, 2, 3]]],
    ['WEEKNUM(DATE(2021,1,1),21)', 53],
    ['WEEKNUM(DATE(2021,1,1),3)', '#NUM!'],
    ['ISOWEEKNUM(DATE(2021,1,{1,3,4}))', [[53, 53, 1]]],
    ['ISOWEEKNUM(DATE(2024,12,30))', 1],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
