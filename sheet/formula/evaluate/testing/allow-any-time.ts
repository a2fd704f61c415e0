import { WorkClock } from '../work-clock.ts'

const { pass } = WorkClock.prototype

/**
 * For tests: no formula takes too long, however slow the machine is. What isn't done at the end of a turn is put off as always.
 */
export function allowAnyTime(clock: WorkClock): void {
  clock.pass = steps => pass.call(clock, steps, { time: Number.NEGATIVE_INFINITY })
}
