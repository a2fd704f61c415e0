/*
 * Checks the widths that `TabHandler` gives tabs from set stops, default steps and the text that
 * follows.
 */
import { expect, it } from 'vitest'
import { TabHandler } from './tab-handler.ts'

it('falls back to default stops', () => {
  const tabs = new TabHandler([], 30)
  // A tab that starts right at 30 gets a whole step, not 0.
  expect([0, 29, 30, -5].map(x => tabs.computeTabWidth(x, 0))).toEqual([30, 1, 30, 5])
  expect(new TabHandler([], -30).computeTabWidth(7, 0)).toBe(0)
})

it('goes on from a stop that sums of widths miss by a hair', () => {
  const tabs = new TabHandler([{ pos: 100, type: 'left' }], 30)
  expect(tabs.computeTabWidth(29.999999999999996, 0)).toBeCloseTo(70)
  // Within the tolerance of 100, so that stop is behind it and the next default one is 120.
  expect(tabs.computeTabWidth(99.99999999999999, 0)).toBeCloseTo(20)
  expect(tabs.computeTabWidth(119.99999999999999, 0)).toBeCloseTo(30)
})

it('takes the next stop, whichever was asked for before', () => {
  const tabs = new TabHandler([{ pos: 40 }, { pos: 100 }, { pos: 200 }])
  // 40 lies before the stop at 100 that the search from 150 passed, so the search starts over.
  const stopsAfter = [150, 40, 0, 200, 199].map(x => tabs.findNextTabStop(x)?.pos)
  expect(stopsAfter).toEqual([200, 100, 40, undefined, 200])
})

it.each([
  ['left', 150, 0],
  ['right', 0, 110],
  ['center', 0, 130],
  ['decimal', 0, 0],
])('widens a tab before a %s stop at once by %d, later by %d', (type, initial, extra) => {
  const tabs = new TabHandler([{ pos: 200, type }])
  expect(tabs.computeTabInitialWidth(50)).toBe(initial)
  // At a center stop half the text counts: 200 - 50 - 40 / 2 = 130.
  expect(tabs.computeTabExtraWidth(50, 40)).toBe(extra)
  expect(tabs.computeTabExtraWidth(50, 400)).toBe(0)
})
