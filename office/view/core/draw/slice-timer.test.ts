import { expect, it, vi } from 'vitest'
import { SliceTimer } from './slice-timer.ts'

it('counts the time between slices, but always leaves half for drawing', () => {
  const clock = vi.spyOn(performance, 'now')
  const timer = new SliceTimer(50)
  const at = (ms: number) => {
    clock.mockReturnValue(ms)
    return timer
  }
  at(100).begin()
  expect([at(149).isOver(), at(150).isOver()]).toEqual([false, true])
  // After an ordinary frame.
  at(166).begin()
  expect([at(199).isOver(), at(200).isOver()]).toEqual([false, true])
  // After one that took longer than a slice.
  at(300).begin()
  expect([at(324).isOver(), at(325).isOver()]).toEqual([false, true])
  clock.mockRestore()
})
