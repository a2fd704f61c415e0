import { on } from '../dom/events.ts'
import { cancelRaf, raf } from '../dom/frame.ts'

/** Calls back when the page has another size, as when a phone turns, and its layout has followed. */
export function afterResize(callback: () => void): () => void {
  let frame = 0
  const stop = on(window, 'resize', () => {
    cancelRaf(frame)
    frame = raf(callback)
  })
  return () => {
    stop()
    cancelRaf(frame)
  }
}
