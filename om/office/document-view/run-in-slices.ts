import { sleep } from '#common/sleep.ts'

/** ms that a slice takes, unless a single step takes longer */
const sliceTime = 30

/**
 * Runs a long work step by step, and lets the page answer in between. Gives null when nobody wants
 * the result any more.
 */
export async function runInSlices<Result>(
  steps: Generator<void, Result>,
  isWanted: () => boolean,
): Promise<Result | null> {
  let end = performance.now() + sliceTime
  for (;;) {
    const { done, value } = steps.next()
    if (done) return value
    if (performance.now() < end) continue
    await sleep(0)
    if (!isWanted()) return null
    end = performance.now() + sliceTime
  }
}
