import jStat from 'jstat'
import { maxLoopTurns } from '../../evaluate/limits.ts'
import { getErfc, getGamma, getLowerGamma } from './gamma-functions.ts'

/*
 * The distributions of the library rest on a few functions that are good to ten digits or fewer, or take
 * as many turns as a parameter says. Those below take their places.
 */
const { erfcinv, loggam, lognormal, normal } = jStat
jStat.gammafn = getGamma
jStat.gammaln = loggam
jStat.erfc = getErfc
jStat.erfcinv = y => (y === 1 ? 0 : erfcinv(y))
jStat.lowRegGamma = getLowerGamma
jStat.betacf = getBetaFraction
normal.cdf = (x, mean, deviation) => getErfc((mean - x) / deviation / Math.SQRT2) / 2
lognormal.cdf = (x, mean, deviation) => normal.cdf(Math.log(x), mean, deviation)

export { jStat as statistics }

/** Stands in for 0 in a divisor. */
const tiny = 1e-30

/** The continued fraction inside `ibeta`, by Lentz's method: each `extend` adds a level and brings the result closer. */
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
    // Written so that NaN ends it too.
    if (!(Math.abs(d * c - 1) > 2 * Number.EPSILON)) break
  }
  return result
}

function avoidZero(value: number): number {
  return Math.abs(value) < tiny ? tiny : value
}
