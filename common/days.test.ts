/*
 * Checks day numbers around the 29 February 1900 that only office files count.
 */
import { expect, it } from 'vitest'
import { toOfficeDay } from './days.ts'
import { NumberFormatter } from './number-format/number-formatter.ts'

// 28 February 1900 becomes day 59, 1 March day 61.
it.each(['1900-01-01', '1900-02-28', '1900-03-01', '2024-12-31'])('keeps the date %s', date => {
  expect(new NumberFormatter().format('yyyy-mm-dd', toOfficeDay(Date.parse(date))).v).toBe(date)
})

it('keeps times that are stored with the day before all others', () => {
  expect(toOfficeDay(Date.parse('1899-12-30T12:00Z'))).toBe(0.5)
})
