/*
 * Lets the same failing load run with short and long patience, under fake time.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { loadLatePart, loadPatiently } from './load-patiently.ts'

it('gives up on what people wait for, and has the rest when the network is back', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let isReachable = false
  const load = async () => {
    if (!isReachable) throw new Error('No network')
    return 'part'
  }
  const awaited = expect(loadPatiently(load)).rejects.toThrow('No network')
  const late = loadLatePart(load)
  // Past 300 + 1200 ms, so the third and last usual try has failed, while the late one waits on.
  await vi.advanceTimersByTimeAsync(2000)
  await awaited
  isReachable = true
  dispatchEvent(new Event('online'))
  expect(await late).toBe('part')
})
