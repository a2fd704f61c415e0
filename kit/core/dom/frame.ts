/** ms, at 60 frames a second */
const frameTime = 16

/** Runs the callback before the next repaint. The number is for `cancelRaf`. */
export function raf(callback: () => void): number {
  if (typeof requestAnimationFrame === 'function') return requestAnimationFrame(callback)
  return Number(setTimeout(callback, frameTime))
}

export function cancelRaf(id: number): void {
  if (typeof cancelAnimationFrame === 'function') cancelAnimationFrame(id)
  else clearTimeout(id)
}
