/** Gives the digits of a number. */
export type WriteNumber = (value: number) => string

const superscripts = ['', '', '²', '³', '⁴', '⁵', '⁶']

/** as a share of the largest factor: smaller ones are 0 but for rounding */
const leastFactor = 1e-12

/** The highest power comes first. */
export function writePolynomial(factors: readonly number[], write: WriteNumber): string {
  // Relative to the largest factor, so the cut works for any scale: with factors 5e6 and 1e-7, the
  // second falls below 5e-6 and is dropped.
  const least = leastFactor * factors.reduce((most, one) => Math.max(most, Math.abs(one)), 0)
  const terms = factors.map((factor, power) => {
    return { factor, text: write(Math.abs(factor)) + (power ? `x${superscripts[power]}` : '') }
  })
  const seen = terms.filter(({ factor }) => Math.abs(factor) > least)
  // If all factors are 0, none passes the strict comparison, and the constant term alone keeps the
  // formula from ending up empty.
  return (seen.length ? seen : terms.slice(0, 1))
    .reverse()
    .map(({ factor, text }, at) => {
      // Texts hold absolute values, so signs are added here: factors [3, -2] give "-2x + 3".
      if (at === 0) return (factor < 0 ? '-' : '') + text
      return (factor < 0 ? ' - ' : ' + ') + text
    })
    .join('')
}

export const writeLogarithm = (slope: number, start: number, write: WriteNumber) =>
  `${write(slope)}ln(x) ${start < 0 ? '-' : '+'} ${write(Math.abs(start))}`

/**
 * The line was fitted to ln(y), so its start is a logarithm: ln(y) = start + slope·x means y =
 * e^start · e^(slope·x).
 */
export const writeExponential = (slope: number, start: number, write: WriteNumber) =>
  `${write(Math.exp(start))}e^(${write(slope)}x)`

export const writePower = (slope: number, start: number, write: WriteNumber) =>
  `${write(Math.exp(start))}x^${write(slope)}`
