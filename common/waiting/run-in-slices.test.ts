/*
 * Checks that a result is dropped when interest ends during a step.
 */
import { expect, it } from 'vitest'
import { runInSlices } from './run-in-slices.ts'

it('drops what nobody wants any more when it comes', async () => {
  const taken: string[] = []
  let isWanted = true
  async function* read() {
    yield 'top'
    // Runs once the second step is asked for, so "next" comes unwanted.
    isWanted = false
    yield 'next'
    return 'whole'
  }
  const whole = await runInSlices(
    read(),
    () => isWanted,
    part => taken.push(part),
  )
  expect([whole, taken]).toEqual([null, ['top']])
})
