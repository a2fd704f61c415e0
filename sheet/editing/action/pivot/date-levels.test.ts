/*
 * Checks which levels `findDateLevels` picks for columns of serial day numbers, mixed in some
 * cases with missing values or text.
 */
import { expect, it } from 'vitest'
import { SharedItems } from '../../../pivot/cache/shared-items.ts'
import type { PivotValue } from '../../../pivot/pivot-json.ts'
import { findDateLevels } from './date-levels.ts'

/** 43831 is 1 January 2020, a leap year. */
const newYear = 43_831
/**
 * Half a day, so the sum with `newYear` stays on the same date and differs in its hour.
 */
const noon = 0.5
const text: PivotValue = { type: 'string', value: 'soon' }
const missing: PivotValue = { type: 'missing', value: null }

// Adding 366 gives 1 January 2021, so only the year differs. Adding 400 gives 4 February 2021:
// days differ too, but three levels are the limit.
it.each<[string, (number | PivotValue)[], room: number, levels: string[]]>([
  ['over several years', [newYear, newYear + 400], 9, ['years', 'quarters', 'months']],
  ['with little room', [newYear, newYear + 400], 2, ['years', 'quarters']],
  ['on one day of several years', [newYear, newYear + 366], 9, ['years', 'quarters']],
  ['of one year', [newYear, missing, newYear + 40], 9, ['months', 'days']],
  ['of one day', [newYear, newYear + noon], 9, ['hours']],
  ['that are one', [newYear, missing], 9, []],
  ['among which is a text', [newYear, newYear + 400, text], 9, []],
])('groups dates %s by what tells them apart', (_, values, room, levels) => {
  const items = new SharedItems()
  for (const value of values) {
    items.add(typeof value === 'number' ? { type: 'datetime', value } : value)
  }
  expect(findDateLevels({ id: 'day', sharedItems: items.toJSON() }, room)).toEqual(levels)
})
