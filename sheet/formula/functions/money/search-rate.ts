import { type ErrorValue, num } from '../../../syntax/error-values.ts'

/** From the usual guess, the steps towards many rates lead away from them. */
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
      // Nobody loses more than everything.
      if (!(next > -1 && next < Number.POSITIVE_INFINITY)) break
      if (isFound) return next
      rate = next
    }
  }
  return num
}
