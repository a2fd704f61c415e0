import jStat from 'jstat'
import { maxLoopTurns } from '../../evaluate/limits.ts'

const { loggam } = jStat

/*
 * The library has functions of these kinds, too, but they are good to ten digits or fewer: `statistics-library.ts` puts ours
 * in their places.
 */

/** Smaller changes don't reach a number's last digit. */
const precision = 1e-16
/** The gamma function of anything greater is beyond what a number can hold. */
const largestArgument = 171.624

/** W. J. Cody's rational approximation of the gamma function from 1 to 2 */
const numerators = [
  -1.716185138865495, 24.76565080557592, -379.80425647094563, 629.3311553128184, 866.9662027904133,
  -31451.272968848367, -36144.413418691176, 66456.14382024054,
]
const denominators = [
  -30.8402300119739, 315.35062697960416, -1015.1563674902192, -3107.771671572311, 22538.11842098015,
  4755.846277527881, -134659.9598649693, -115132.2596755535,
]

/** The factorial of x - 1, also between the whole numbers. */
export function getGamma(x: number): number {
  if (x > largestArgument) return Number.POSITIVE_INFINITY
  if (x < 0) {
    const whole = Math.round(x)
    const sine = Math.sin(Math.PI * (x - whole)) * (whole % 2 === 0 ? 1 : -1)
    return Math.PI / (sine * getGamma(1 - x))
  }
  let rest = x
  let factor = 1
  while (rest >= 2) {
    rest--
    factor *= rest
  }
  return rest < 1 ? approximate(rest) / rest : factor * approximate(rest - 1)
}

/** The gamma function of 1 + z, for z from 0 to 1. */
function approximate(z: number): number {
  let above = 0
  let below = 1
  for (const [at, numerator] of numerators.entries()) {
    above = (above + numerator) * z
    below = below * z + denominators[at]!
  }
  return above / below + 1
}

/*
 * Where x is small beside a, a series gives the integral up to x within few turns. Elsewhere a continued fraction gives
 * what lies above x.
 */

/** The share of the gamma function's integral that lies below x. */
export function getLowerGamma(a: number, x: number): number {
  if (x < 0 || a <= 0) return Number.NaN
  return x < a + 1 ? sumSeries(a, x) : 1 - getFraction(a, x)
}

/** What lies above x, of which a difference from 1 would lose the digits where it is small. */
export function getUpperGamma(a: number, x: number): number {
  if (x < 0 || a <= 0) return Number.NaN
  return x < a + 1 ? 1 - sumSeries(a, x) : getFraction(a, x)
}

/** The share of the normal distribution within so many units of its middle, a unit being √2 deviations. */
export function getErf(x: number): number {
  return Math.sign(x) * getLowerGamma(0.5, x * x)
}

export function getErfc(x: number): number {
  return x < 0 ? 1 + getLowerGamma(0.5, x * x) : getUpperGamma(0.5, x * x)
}

function sumSeries(a: number, x: number): number {
  let term = 1 / a
  let sum = term
  for (let turn = 1; turn < maxLoopTurns && term > sum * precision; turn++) {
    term *= x / (a + turn)
    sum += term
  }
  return sum * getScale(a, x)
}

/** Lentz's method for continued fractions: each turn adds a level and brings the result closer. */
function getFraction(a: number, x: number): number {
  let b = x + 1 - a
  let c = Number.POSITIVE_INFINITY
  let d = 1 / b
  let result = d
  for (let turn = 1; turn < maxLoopTurns; turn++) {
    const factor = -turn * (turn - a)
    b += 2
    d = 1 / (factor * d + b)
    c = b + factor / c
    result *= d * c
    // Written so that NaN ends it too.
    if (!(Math.abs(d * c - 1) > 2 * Number.EPSILON)) break
  }
  return result * getScale(a, x)
}

/** The factor before both the series and the fraction: x^a · e^-x / Γ(a). */
function getScale(a: number, x: number): number {
  return Math.exp(-x + a * Math.log(x) - loggam(a))
}
