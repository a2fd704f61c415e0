/** ms, at 60 frames a second */
const frameTime = 16

/**
 * Runs the callback before the next repaint. The number is for `cancelAnimationFrame`, or for
 * `clearTimeout` where the browser has no frames.
 */
export function raf(callback: () => void): number {
  if (typeof requestAnimationFrame === 'function') return requestAnimationFrame(callback)
  return Number(setTimeout(callback, frameTime))
}
