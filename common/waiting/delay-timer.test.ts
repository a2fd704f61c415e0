/*
 * Moves a fake clock by hand through restarts, early calls and cancelling, so that delays pass at
 * once.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { DelayTimer } from './delay-timer.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('starts again with every delay, and may be asked to keep the one that runs', () => {
  const fn = vi.fn()
  const timer = new DelayTimer(fn, ['a'])
  timer.delay(100)
  vi.advanceTimersByTime(30)
  timer.delay(100)
  expect(timer.getRemainingTime()).toBe(100)
  // Changes nothing, as a call is pending: it still comes 130 ms after the start, not at 530.
  timer.maybeDelay(500)
  vi.advanceTimersByTime(99)
  expect(fn).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(fn.mock.calls).toEqual([['a']])
  expect([timer.isDelaying(), timer.getRemainingTime()]).toEqual([false, 0])
})

it('makes a pending call at once, and none when there is none', () => {
  const fn = vi.fn()
  const timer = new DelayTimer()
  // Taken off its timer, as a callback would be: being an arrow function, it keeps `this`.
  const { flush } = timer
  timer.delay(100, fn)
  flush()
  flush()
  vi.runAllTimers()
  expect(fn).toHaveBeenCalledOnce()
  timer.delay(100)
  expect([timer.cancel(), timer.cancel()]).toEqual([true, false])
})
