/** Calls back once, as soon as the document should be drawn again. Only one callback waits at a time. */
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
  return createFrameTimer(window)
}

/**
 * ms. After a longer frame, a browser begins the next one at once, and all else on the page would have to wait until the
 * last slice is drawn.
 */
const longFrame = 40

/** Lets others have their turn after a long frame, before it asks for the next one. */
function createFrameTimer(window: Window): ScheduleTimer {
  let isLate = false
  let timeout = 0
  let frame = 0
  return {
    request: callback => {
      const start = performance.now()
      const requestFrame = () => {
        frame = window.requestAnimationFrame(() => {
          isLate = performance.now() - start > longFrame
          callback()
        })
        return frame
      }
      if (!isLate) return requestFrame()
      timeout = window.setTimeout(requestFrame)
      return timeout
    },
    cancel: () => {
      window.clearTimeout(timeout)
      window.cancelAnimationFrame(frame)
    },
  }
}
