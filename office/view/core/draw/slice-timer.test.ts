/*
 * Drives a `SliceTimer` of 50 ms slices, which may grow to 100, with a made-up clock that moves
 * only by the block and pause times of each case. The lengths of three slices in a row are
 * compared, since a slice depends on when the one before ended.
 */
import { expect, it, vi } from 'vitest'
import { SliceTimer } from './slice-timer.ts'

interface Pace {
  readonly block: number
  readonly pause: number
  readonly isScrolling?: boolean
  readonly hasInput?: boolean
}

it.each<[string, Pace, number[]]>([
  ['ends before a block that would take too long', { block: 7, pause: 0 }, [49, 98, 98]],
  ['counts the time between slices', { block: 7, pause: 16 }, [49, 84, 84]],
  ['but leaves half for drawing', { block: 7, pause: 120 }, [49, 49, 49]],
  ['draws at least one block', { block: 180, pause: 16 }, [180, 180, 180]],
  ['draws less while somebody scrolls', { block: 7, pause: 16, isScrolling: true }, [28, 14, 14]],
  ['ends early for what somebody does', { block: 7, pause: 16, hasInput: true }, [35, 28, 35]],
])('%s', (_, { block, pause, isScrolling = false, hasInput = false }, expected) => {
  let now = 100
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now)
  const timer = new SliceTimer(50, {
    longest: 100,
    isScrolling: () => isScrolling,
    hasInput: () => hasInput,
  })
  // With blocks of 7 and pauses of 16, the second slice starts at 165 but counts from 149: its
  // deadline is 249, after 84 ms.
  const slices = expected.map(() => {
    const start = now
    timer.begin()
    do now += block
    while (!timer.isOver())
    const time = now - start
    now += pause
    return time
  })
  clock.mockRestore()
  expect(slices).toEqual(expected)
})
