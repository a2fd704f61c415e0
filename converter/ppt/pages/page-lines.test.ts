/*
 * Checks under a faked clock that form 9 of `todayAs` writes midnight as 00 and the last hour as
 * 23.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { todayAs } from './page-lines.ts'

afterEach(() => vi.useRealTimers())

it('counts the hours of a day from 0 to 23', () => {
  const hoursAndMinutes = 9
  vi.useFakeTimers({ now: new Date(2026, 0, 5, 0, 7) })
  expect(todayAs(hoursAndMinutes)).toBe('00:07')
  vi.setSystemTime(new Date(2026, 0, 5, 23, 7))
  expect(todayAs(hoursAndMinutes)).toBe('23:07')
})
