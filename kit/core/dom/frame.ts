/** ms, at 60 frames a second */
const frameTime = 16

/** Runs the callback before the next repaint. */
export function raf(callback: () => void): number {
  // Timers and frames are both cancelled by number, each by its own function.
  if (typeof requestAnimationFrame === 'function') return requestAnimationFrame(callback)
  return Number(setTimeout(callback, frameTime))
}
