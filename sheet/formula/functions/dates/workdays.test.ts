/*
 * Checks the counting of working days and moving by them, with weekends given as numbers or as
 * text and holidays taken from cells of a small sheet.
 */
import { describe, expect, it } from 'vitest'
import { createCalculator } from '../testing/test-workbook.ts'

/**
 * A1:A5 mixes serial numbers, a text date, a duplicate and the empty A3. Saturday is free already,
 * so only 6 and 9 January take away working days.
 */
const calculate = createCalculator({
  // Friday, Saturday and Monday
  A1: 44932,
  A2: 44933,
  A4: '2023-01-09',
  A5: 44932,
})

describe('working days', () => {
  // Two working days after 4 January come the 5th and, past both holidays and the weekend, the
  // 10th.
  it.each([
    ['NETWORKDAYS(DATE(2023,1,2),DATE(2023,1,8))', 5],
    ['NETWORKDAYS(DATE(2023,1,8),DATE(2023,1,2))', -5],
    ['NETWORKDAYS(DATE(2023,1,2),DATE(2023,1,8),A1:A5)', 4],
    ['NETWORKDAYS.INTL(DATE(2023,1,2),DATE(2023,1,8),"0000011")', 5],
    ['NETWORKDAYS.INTL(DATE(2023,1,2),DATE(2023,1,8),{2,7,12})', [[5, 5, 6]]],
    ['NETWORKDAYS.INTL(DATE(2023,1,2),DATE(2023,1,8),8)', '#NUM!'],
    ['NETWORKDAYS.INTL(DATE(2023,1,2),DATE(2023,1,8),"000001")', '#VALUE!'],
    ['NETWORKDAYS(1,2,"soon")', '#VALUE!'],
    ['NETWORKDAYS(DATE(2000,1,1),DATE(2400,1,1))', 104355],
    ['WORKDAY(DATE(2023,1,6),1)=DATE(2023,1,9)', true],
    ['WORKDAY(DATE(2023,1,9),-1)=DATE(2023,1,6)', true],
    ['WORKDAY(DATE(2023,1,9),-1,A1:A5)=DATE(2023,1,5)', true],
    ['WORKDAY(DATE(2023,1,4),2,A1:A5)=DATE(2023,1,10)', true],
    ['WORKDAY(DATE(2023,1,7),0)=DATE(2023,1,7)', true],
    ['WORKDAY.INTL(DATE(2023,1,6),7,11)=DATE(2023,1,14)', true],
    ['WORKDAY.INTL(DATE(2023,1,6),1,"1111111")', '#NUM!'],
    ['WORKDAY(DATE(2023,1,6),1E300)', '#NUM!'],
  ])('%s', (formula, value) => {
    expect(calculate(formula)).toEqual(value)
  })
})
