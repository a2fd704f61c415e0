import jStat from 'jstat'
import { maxLoopTurns } from '../evaluate/limits.ts'

/*
 * The distributions of the library rest on a few functions that are good to ten digits or fewer, or take
 * as many turns as a parameter says. Those below take their places.
 */
const { erf, erfcinv, loggam } = jStat
jStat.gammaln = loggam
jStat.erf = x => (x === 0 ? 0 : erf(x))
jStat.erfcinv = y => (y === 1 ? 0 : erfcinv(y))
jStat.lowRegGamma = getLowerGamma
jStat.betacf = getBetaFraction

export { jStat as statistics }

/** Smaller changes don't reach a number's last digit. */
const precision = 1e-16
/** Stands in for 0 in a divisor. */
const tiny = 1e-30

function getLowerGamma(a: number, x: number): number {
  if (x < 0 || a <= 0) return Number.NaN
  const scale = Math.exp(-x + a * Math.log(x) - loggam(a))
  return x < a + 1 ? scale * sumGammaSeries(a, x) : 1 - scale * getGammaFraction(a, x)
}

function sumGammaSeries(a: number, x: number): number {
  let term = 1 / a
  let sum = term
  for (let turn = 1; turn < maxLoopTurns && term > sum * precision; turn++) {
    term *= x / (a + turn)
    sum += term
  }
  return sum
}

function getGammaFraction(a: number, x: number): number {
  let b = x + 1 - a
  let c = 1 / tiny
  let d = 1 / b
  let result = d
  for (let turn = 1; turn < maxLoopTurns; turn++) {
    const factor = -turn * (turn - a)
    b += 2
    d = 1 / (factor * d + b)
    c = b + factor / c
    result *= d * c
    if (Math.abs(d * c - 1) <= precision) break
  }
  return result
}

function getBetaFraction(x: number, a: number, b: number): number {
  let c = 1
  let d = 1 / avoidZero(1 - ((a + b) * x) / (a + 1))
  let result = d
  const extend = (factor: number) => {
    d = 1 / avoidZero(1 + factor * d)
    c = avoidZero(1 + factor / c)
    result *= d * c
  }
  for (let turn = 1; turn < maxLoopTurns; turn++) {
    const at = a + 2 * turn
    extend((turn * (b - turn) * x) / ((at - 1) * at))
    extend((-(a + turn) * (a + b + turn) * x) / (at * (at + 1)))
    if (Math.abs(d * c - 1) <= precision) break
  }
  return result
}

function avoidZero(value: number): number {
  return Math.abs(value) < tiny ? tiny : value
}
