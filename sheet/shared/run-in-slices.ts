import { yieldToEventLoop } from './event-loop.ts'

/** ms. Input and drawing never wait longer, but for a single step that takes more. */
const longestSlice = 8

/**
 * Does long work step by step and gives way to the event loop in between, as soon as that is due. Ends early,
 * with undefined, once nobody wants the result any more.
 */
export async function runInSlices<Result>(
  steps: Iterator<unknown, Result>,
  isWanted: () => boolean = () => true,
): Promise<Result | undefined> {
  let end = performance.now() + longestSlice
  for (let step = steps.next(); ; step = steps.next()) {
    if (step.done) return step.value
    if (performance.now() < end) continue
    await yieldToEventLoop()
    if (!isWanted()) return undefined
    end = performance.now() + longestSlice
  }
}
