import { expect, it, vi } from 'vitest'
import { SliceTimer } from './slice-timer.ts'

interface Pace {
  readonly block: number
  readonly pause: number
  readonly isScrolling?: boolean
}

it.each<[string, Pace, number[]]>([
  ['ends before a block that would take too long', { block: 7, pause: 0 }, [49, 49, 49]],
  ['counts the time between slices', { block: 7, pause: 16 }, [49, 28, 28]],
  ['but leaves half for drawing', { block: 7, pause: 60 }, [49, 21, 21]],
  ['draws at least one block', { block: 80, pause: 16 }, [80, 80, 80]],
  ['draws less while somebody scrolls', { block: 7, pause: 16, isScrolling: true }, [28, 14, 14]],
])('%s', (_, { block, pause, isScrolling = false }, expected) => {
  let now = 100
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now)
  const timer = new SliceTimer(50, () => isScrolling)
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
