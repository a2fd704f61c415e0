/*
 * Runs the limit on fake timers against a document that never comes, through arrival, reading, a
 * pause and more reading.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Deferred } from '#common/waiting/deferred.ts'
import { EndlessReadingError, ReadingLimit } from './reading-limit.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('gives up a file that is read without end, but waits for the network and for a password', async () => {
  const arrival = new Deferred<number>()
  const limit = new ReadingLimit(arrival.promise)
  const failed = vi.fn()
  limit.hold(new Promise(() => {})).catch(failed)
  await vi.advanceTimersByTimeAsync(60_000)
  // Allows 20 + 10,000,000 / 5,000,000 = 22 s from here; the minute before costs nothing.
  arrival.resolve(10_000_000)
  await vi.advanceTimersByTimeAsync(15_000)
  limit.pause()
  await vi.advanceTimersByTimeAsync(60_000)
  limit.start()
  // 15 + 6 = 21 s are used, the paused minute not counted; two more pass 22.
  await vi.advanceTimersByTimeAsync(6_000)
  expect(failed).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2_000)
  expect(failed).toHaveBeenCalledWith(expect.any(EndlessReadingError))
})
