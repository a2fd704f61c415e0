import { on } from '../dom/events.ts'
import { raf } from '../dom/frame.ts'

/** Calls back when the page has another size, as when a phone turns, and its layout has followed. */
export function afterResize(callback: () => void): () => void {
  return on(window, 'resize', () => raf(callback))
}
