/*
 * Checks the texts that pivot tables show. A workbook's own text replaces the default of the same
 * key, and the other keys keep theirs; names of date groups follow the locale, or are plain
 * English without one.
 */
import { expect, it } from 'vitest'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import type { DatetimeGroupLevel } from './pivot-kinds.ts'
import { PivotLocale } from './pivot-locale.ts'

it('takes from a workbook the texts that it has', () => {
  const locale = new PivotLocale(new LocaleHelper('en_US', { pivot_table: { grand_total: 'All' } }))
  expect([locale.getText('grand_total'), locale.getText('subtotal_template', 'East')]).toEqual([
    'All',
    'East Total',
  ])
  // Names are turned into text keys, a capital becoming an underscore and its small letter:
  // `stdDevP` is looked up as `std_dev_p`.
  const names = (['countA', 'count', 'stdDevP'] as const).map(name =>
    locale.getNameOfAggregationFunction(name),
  )
  expect(names).toEqual(['Count', 'Count Numbers', 'StdDevP'])
})

// Days count within a leap year, so day 60 is 31 days of January and 29 of February.
it.each<[string, DatetimeGroupLevel, number, shown: string, plain: string]>([
  ['en_US', 'days', 60, '2/29', '2/29'],
  ['ja_JP', 'days', 60, '2月29日', '2/29'],
  ['en_US', 'days', 366, '12/31', '12/31'],
  ['en_US', 'seconds', 5, ':05', 'Second 5'],
  ['en_US', 'minutes', 7, ':07', 'Minute 7'],
  ['en_US', 'hours', 0, '12 AM', 'Hour 0'],
  ['en_US', 'hours', 13, '01 PM', 'Hour 13'],
  ['en_US', 'months', 1, 'January', 'Month 1'],
  ['en_US', 'quarters', 4, 'Qtr4', 'Quarter 4'],
])('in %s, names of %s the %i. %s', (code, level, number, shown, plain) => {
  const locale = new PivotLocale(new LocaleHelper(code))
  expect(locale.getDatetimeLevelItem(level, number)).toBe(shown)
  expect(new PivotLocale().getDatetimeLevelItem(level, number)).toBe(plain)
})
