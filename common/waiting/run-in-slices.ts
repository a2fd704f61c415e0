import { yieldToEventLoop } from './event-loop.ts'

/** ms. Input and drawing never wait longer, but for a single step that takes more. */
const longestSlice = 8

/**
 * Does long work step by step and gives way to the event loop in between, as soon as that is due. Ends early,
 * with null, once nobody wants the result any more. `take` gets what the steps give.
 */
export async function runInSlices<Step, Result>(
  steps: Iterator<Step, Result> | AsyncIterator<Step, Result>,
  isWanted: () => boolean = () => true,
  take?: (value: Step) => void,
): Promise<Result | null> {
  let end = performance.now() + longestSlice
  for (;;) {
    const next = steps.next()
    const step = next instanceof Promise ? await next : next
    if (next instanceof Promise && !isWanted()) return null
    if (step.done) return step.value
    take?.(step.value)
    if (performance.now() < end) continue
    await yieldToEventLoop()
    if (!isWanted()) return null
    end = performance.now() + longestSlice
  }
}

/** Does work that comes in steps without a break. */
export function runToEnd<Result>(steps: Iterator<unknown, Result>): Result {
  for (;;) {
    const { done, value } = steps.next()
    if (done) return value
  }
}

/** As `runToEnd`, but gives up after so many ms, with null: `steps` can be run on from there. */
export function runFor<Result>(steps: Iterator<unknown, Result>, ms: number): Result | null {
  const end = performance.now() + ms
  for (;;) {
    const { done, value } = steps.next()
    if (done) return value
    if (performance.now() >= end) return null
  }
}
