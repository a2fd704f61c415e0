/*
 * Checks that taking the listener off also drops a callback already waiting for its frame.
 */
import { expect, it, vi } from 'vitest'
import { raf } from '../dom/frame.ts'
import { afterResize } from './after-resize.ts'

it('calls back no more once it is taken off, even where the page was resized before', async () => {
  const callback = vi.fn()
  const stop = afterResize(callback)
  window.dispatchEvent(new Event('resize'))
  stop()
  await new Promise<void>(done => raf(done))
  expect(callback).not.toHaveBeenCalled()
})
