import type { WorkClock } from '../work-clock.ts'

/**
 * For tests: no formula takes too long, however slow the machine is. What isn't done at the end of a turn is put off as always.
 */
export function allowAnyTime(clock: WorkClock): void {
  const pass = clock.pass.bind(clock)
  clock.pass = steps => pass(steps, { time: Number.NEGATIVE_INFINITY })
}
