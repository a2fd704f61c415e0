/** Calls back once, as soon as the document should be drawn again. */
export interface ScheduleTimer {
  request(callback: () => void): number
  cancel(handle: number): void
}

/** About the time of a frame. A hidden page gets no animation frames, and still has to be drawn. */
const hiddenFrameTime = 16

/** Made for the visibility that the document has now; make another when that changes. */
export function createScheduleTimer(document: Document): ScheduleTimer {
  const window = document.defaultView ?? globalThis.window
  if (document.visibilityState === 'hidden') {
    return {
      request: callback => window.setTimeout(callback, hiddenFrameTime),
      cancel: handle => window.clearTimeout(handle),
    }
  }
  return {
    request: callback => window.requestAnimationFrame(() => callback()),
    cancel: handle => window.cancelAnimationFrame(handle),
  }
}
