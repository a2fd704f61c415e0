/*
 * Fakes `performance.now` and checks how `WorkClock` limits the time that rules take within a
 * frame.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { EvaluationLateError } from './evaluation-errors.ts'
import { WorkClock } from './work-clock.ts'

afterEach(() => vi.restoreAllMocks())

it('has half a second of each frame for rules, whatever they spend it on', () => {
  let time = 0
  vi.spyOn(performance, 'now').mockImplementation(() => time)
  const clock = new WorkClock()
  const rule = () => clock.runRule(() => (time += 100))
  for (let frame = 0; frame < 2; frame++) {
    clock.drawFrame(() => {
      // After five rules the sum is 500 ms, which isn't above the limit yet, so a sixth runs and
      // the seventh throws.
      for (let cell = 0; cell < 6; cell++) rule()
      expect(rule).toThrow(EvaluationLateError)
    })
  }
  for (let cell = 0; cell < 9; cell++) rule()
})
