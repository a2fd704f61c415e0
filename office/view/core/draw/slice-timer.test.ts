import { expect, it, vi } from 'vitest'
import { SliceTimer } from './slice-timer.ts'

it.each([
  ['ends before a block that would take too long', { block: 7, pause: 0 }, [49, 49, 49]],
  ['counts the time between slices', { block: 7, pause: 16 }, [49, 28, 28]],
  ['but leaves half for drawing', { block: 7, pause: 60 }, [49, 21, 21]],
  ['draws at least one block', { block: 80, pause: 16 }, [80, 80, 80]],
])('%s', (_, { block, pause }, expected) => {
  let now = 100
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now)
  const timer = new SliceTimer(50)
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
