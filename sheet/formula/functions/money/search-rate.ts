import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'

/** Tried one after the other where the steps from the given guess lead away from the rate. */
const otherGuesses = [0.1, 0.3, 1, 0.001, -0.05, -0.5, -0.9]

/**
 * Tries one guess after the other. `step` gives the rate that follows one, and whether the search may end there. Where
 * it leads nowhere, `next` is no number.
 */
export function searchRate(
  guess: number,
  mostSteps: number,
  step: (rate: number) => { readonly next: number; readonly isFound: boolean },
): number | ErrorValue {
  for (const start of [guess, ...otherGuesses]) {
    let rate = start
    for (let count = 0; count < mostSteps; count++) {
      const { next, isFound } = step(rate)
      // At -1 all the money is lost, so no rate is lower.
      if (!(next > -1 && next < Number.POSITIVE_INFINITY)) break
      if (isFound) return next
      rate = next
    }
  }
  return errors.num
}
