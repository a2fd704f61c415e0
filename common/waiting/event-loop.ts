interface TaskScheduler {
  postTask(task: () => void): Promise<void>
}

const { scheduler } = globalThis as { scheduler?: TaskScheduler }

/**
 * Resolves on a later turn of the event loop, after input and drawing that already wait. Timers would
 * do, but nested ones wait 4 ms each time.
 */
export function yieldToEventLoop(): Promise<void> {
  if (scheduler) return scheduler.postTask(() => {})
  return new Promise(resolve => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      // An open port keeps the channel alive.
      port1.close()
      resolve()
    }
    port2.postMessage(null)
  })
}

/** ms. A page that nobody sees draws no frames. */
const longestFrame = 200

/** Resolves when the browser has drawn what is there, so that no other work comes before that. */
export function waitForPaint(): Promise<void> {
  return new Promise(resolve => {
    requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, longestFrame)
  })
}
