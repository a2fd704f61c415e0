/*
 * Runs slow copies against a clipboard and a clock that the tests control. One copy fails in its
 * steps; the others wait for theirs while the window loses and perhaps regains the focus, which
 * decides whether the clipboard still gets the text.
 */
import { afterEach, expect, it, onTestFinished, vi } from 'vitest'
import { Deferred } from '../waiting/deferred.ts'
import { SlowCopy } from './slow-copy.ts'

afterEach(() => vi.restoreAllMocks())

it('has ended when its steps fail', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const copy = new SlowCopy<{ text: string }>()
  const done = copy.finish(Promise.reject(new Error('The file is gone.')))
  expect(copy.isRunning()).toBe(true)
  await done
  expect(copy.isRunning()).toBe(false)
})

it.each([
  ['is still done just after the page was left', { blur: 4900 }, 'text'],
  ['is still done when the page was left for a moment', { blur: 1000, focus: 9000 }, 'text'],
  ['is given up before something else can have been copied elsewhere', { blur: 5100 }, null],
])('%s', async (_name, times, copied) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // No copy event comes, so nothing takes the content and it has to go through the promise.
  vi.spyOn(document, 'execCommand').mockReturnValue(false)
  const write = vi
    .spyOn(navigator.clipboard, 'write')
    .mockImplementation(async ([item]) => void (await item!.getType('text/plain')))
  onTestFinished(() => void vi.useRealTimers())
  const steps = new Deferred<Iterator<unknown, { text: string }>>()
  const copy = new SlowCopy<{ text: string }>()
  const done = copy.finish(steps.promise)
  // The copy listens as soon as `finish` is called. It gives up 5000 ms after a blur: 4900 is too
  // short, 5100 is enough, and a focus after 1000 stops the clock.
  for (const [event, time] of Object.entries(times)) {
    dispatchEvent(new Event(event))
    vi.advanceTimersByTime(time)
  }
  steps.resolve({ next: () => ({ done: true, value: { text: 'text' } }) })
  await done
  const [item] = write.mock.calls[0]![0]
  const text = await item!.getType('text/plain').then(
    blob => blob.text(),
    () => null,
  )
  expect(text).toBe(copied)
})
