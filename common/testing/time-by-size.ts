const parts = 20
const fewestRounds = 3
const mostRounds = 6
/** From here on, it is clear that the time doesn't grow faster than the size. */
const even = 3
/** ms. Less than this says nothing: the clock goes in steps, and others have their turns. */
const leastTime = 1

/**
 * For tests: how many times as long a work takes for so many things at once as for twenty times a twentieth. That is 1 where
 * its time grows with the size, and 20 where it grows with the square of that, however slow the machine is. Others have
 * their turns meanwhile, so the least of several rounds counts.
 */
export function timeAtOnce(size: number, work: (size: number) => unknown): number {
  let atOnce = Number.POSITIVE_INFINITY
  let inParts = Number.POSITIVE_INFINITY
  for (let round = 1; round <= mostRounds; round += 1) {
    const start = performance.now()
    for (let part = 0; part < parts; part += 1) work(size / parts)
    const middle = performance.now()
    work(size)
    inParts = Math.min(inParts, middle - start)
    atOnce = Math.min(atOnce, performance.now() - middle)
    if (round >= fewestRounds && atOnce < even * Math.max(inParts, leastTime)) break
  }
  return atOnce / Math.max(inParts, leastTime)
}
