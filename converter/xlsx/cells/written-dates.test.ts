import { expect, it } from 'vitest'
import { WrittenDates } from './written-dates.ts'

const columnOf = (...texts: string[]) =>
  new Map([['Data', { ...texts.map(v => ({ 0: { s: 0, v } })) }]])

it.each([
  [['a', '05/03/2024', '25/03/2024'], 'en-US', true],
  [['05/03/2024', '03/25/2024'], 'de', false],
  [['05/03/2024'], 'en-US', false],
  [['05/03/2024'], 'en-GB', true],
])(
  'knows by the dates %j, or the language %s, whether the day comes first',
  (texts, language, expected) => {
    expect(new WrittenDates(columnOf(...texts), { language }).isDayFirst()).toBe(expected)
  },
)

it.each([
  [12, true],
  [-47, false],
])('knows it by the %d days that had passed when a file was stored', (days, expected) => {
  const dates = new WrittenDates(columnOf('05/03/2024'), { savedDay: 45_368 })
  dates.learn('TODAY()-Data!A1', 'Other', days)
  expect(dates.isDayFirst()).toBe(expected)
})
