/*
 * Lets a mocked network fail a given number of times before it answers, and checks what one
 * `PartLoader` gives and remembers across three loads.
 */
import { expect, it, vi } from 'vitest'
import { PartLoader } from './part-loader.ts'

it('tries again to load a part, and knows which ones are missing in the end', async () => {
  vi.useFakeTimers()
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  const parts = new PartLoader()
  const network = vi.fn(async () => 'part')
  const load = async (failures: number) => {
    for (let at = 0; at < failures; at++) network.mockRejectedValueOnce(new Error('offline'))
    const loading = parts.load('functions', network)
    // Runs the waits between tries without real time passing.
    await vi.runAllTimersAsync()
    return [await loading, parts.isMissingSome]
  }
  // One failure is made up for, three are not, and a later success clears the mark.
  expect([await load(1), await load(3), await load(0)]).toEqual([
    ['part', false],
    [undefined, true],
    ['part', false],
  ])
  expect(report).toHaveBeenCalledOnce()
  vi.useRealTimers()
  report.mockRestore()
})
