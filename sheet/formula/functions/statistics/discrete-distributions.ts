/*
 * Works out probabilities of whole-number counts (binomial, negative binomial, hypergeometric and
 * Poisson) and the number of ordered picks. The entries check their ranges and return a #NUM!
 * error value outside them, then hand over to helpers. Single probabilities come from products of
 * combinations, or from sums of logarithms where a count of combinations is too large for a
 * number. Cumulative ones come from the incomplete beta and gamma functions, except the
 * hypergeometric, which is summed term by term against the work budget.
 */
import { toEffective } from '#common/number-format/effective-number.ts'
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { boolean, integer, number, optional } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import type { WorkBudget } from '../../evaluate/work-budget.ts'
import { countCombinations } from '../math/combinations.ts'
import { withOlderNames } from '../older-names.ts'
import { getUpperGamma } from './gamma-functions.ts'
import { statistics } from './statistics-library.ts'

/** What the probability of one number of hits takes from the work budget: it may need nine logarithms of factorials. */
const massSteps = 300

const family = {
  'BINOM.DIST': defineFunction({
    args: [integer, integer, number, boolean],
    call(count, trials, p, isCumulative) {
      if (count < 0 || count > trials || p < 0 || p > 1) return errors.num
      return isCumulative
        ? getBinomialCumulative(count, trials, p)
        : getBinomialMass(count, trials, p)
    },
  }),
  'BINOM.INV': defineFunction({
    args: [integer, number, number],
    call(trials, p, wanted) {
      if (trials < 0 || p <= 0 || p >= 1 || wanted <= 0 || wanted >= 1) return errors.num
      // Halves the range until it holds the smallest count whose cumulative probability reaches
      // `wanted`. `high` may start at `trials`, where that probability is 1. For 6 trials, p = 0.5
      // and wanted = 0.75, middle 3 gives 0.656, so low becomes 4; middles 5 and 4 both reach
      // 0.75, and the result is 4.
      let low = 0
      let high = trials
      while (low < high) {
        const middle = Math.floor((low + high) / 2)
        if (toEffective(getBinomialCumulative(middle, trials, p)) >= wanted) high = middle
        else low = middle + 1
      }
      return low
    },
  }),

  'NEGBINOM.DIST': defineFunction({
    args: [integer, integer, number, boolean],
    call: getNegativeBinomial,
  }),
  NEGBINOMDIST: defineFunction({
    args: [integer, integer, number],
    call: (failures, successes, p) => getNegativeBinomial(failures, successes, p, false),
  }),

  'HYPGEOM.DIST': defineFunction({
    args: [integer, integer, integer, integer, boolean],
    call(found, drawn, marked, total, isCumulative) {
      return getHypergeometric({ drawn, marked, total }, found, isCumulative, this.budget)
    },
  }),
  HYPGEOMDIST: defineFunction({
    args: [integer, integer, integer, integer],
    call(found, drawn, marked, total) {
      return getHypergeometric({ drawn, marked, total }, found, false, this.budget)
    },
  }),

  'POISSON.DIST': defineFunction({
    args: [integer, number, optional(boolean)],
    call(count, mean, isCumulative) {
      if (count < 0 || mean < 0) return errors.num
      // The chance of at most `count` events equals the upper share of the gamma integral with
      // shape `count + 1`.
      if (isCumulative) return getUpperGamma(count + 1, mean)
      // The logarithm of 0 is -Infinity, and times a count of 0 it would make NaN below.
      if (mean === 0) return count === 0 ? 1 : 0
      return Math.exp(count * Math.log(mean) - mean - statistics.gammaln(count + 1))
    },
  }),

  PERMUT: defineFunction({
    args: [integer, integer],
    call(all, picked) {
      if (all <= 0 || picked < 0 || all < picked) return errors.num
      // Picking 2 of 5 multiplies 5 · 4 = 20; picking none skips the loop and leaves 1.
      let count = 1
      // Each turn doubles the count at least, so that it ends or is infinite soon.
      for (let left = all; left > all - picked && Number.isFinite(count); left--) count *= left
      return count
    },
  }),
  PERMUTATIONA: defineFunction({
    args: [integer, integer],
    call: (all, picked) => (all < 0 || picked < 0 ? errors.num : all ** picked),
  }),
} satisfies FunctionFamily

export const discreteDistributions = withOlderNames(family, {
  BINOMDIST: 'BINOM.DIST',
  CRITBINOM: 'BINOM.INV',
  POISSON: 'POISSON.DIST',
})

export function getBinomialCumulative(count: number, trials: number, p: number): number {
  // At least `count + 1` hits is the complement of this, which is why the beta function gets 1 - p
  // and the misses first. With `count` equal to `trials` its parameter would be 0, so that case is
  // answered beforehand.
  return count >= trials ? 1 : statistics.ibeta(1 - p, trials - count, count + 1)
}

function getBinomialMass(count: number, trials: number, p: number): number {
  // A certain outcome has one possible count: 0 hits for p = 0, `trials` hits for p = 1. The
  // logarithms further down could give 0 · -Infinity here, which is NaN.
  if (p === 0 || p === 1) return count === trials * p ? 1 : 0
  const ways = countCombinations(trials, count)
  if (Number.isFinite(ways)) return (ways as number) * p ** count * (1 - p) ** (trials - count)
  return Math.exp(
    getLogCombinations(trials, count) + count * Math.log(p) + (trials - count) * Math.log1p(-p),
  )
}

/** The probability of so many failures before a number of successes. */
function getNegativeBinomial(
  failures: number,
  successes: number,
  p: number,
  isCumulative: boolean,
): number | ErrorValue {
  if (p < 0 || p > 1 || failures < 0 || successes < 1) return errors.num
  if (isCumulative) return statistics.ibeta(p, successes, failures + 1)
  // The last trial must be a success, and the other successes may fall anywhere before it. For 2
  // failures, 3 successes and p = 0.5 that is 0.5 times the chance of 2 hits in 4 trials, 0.5 ·
  // 0.375 = 0.1875.
  return p * getBinomialMass(successes - 1, failures + successes - 1, p)
}

/** What is drawn from, some of it marked. */
interface Urn {
  readonly drawn: number
  readonly marked: number
  readonly total: number
}

function getHypergeometric(
  urn: Urn,
  found: number,
  isCumulative: boolean,
  budget: WorkBudget,
): number | ErrorValue {
  const { drawn, marked, total } = urn
  // Once the unmarked ones run out, the rest of the draw must be marked. Drawing 8 of 10 with 5
  // marked finds at least 8 - 10 + 5 = 3, and at most 5.
  const least = Math.max(0, drawn - total + marked)
  const most = Math.min(drawn, marked)
  if (found < least || found > most) return errors.num
  if (drawn <= 0 || drawn > total || marked < 0 || marked > total) return errors.num
  if (!isCumulative) return getHypergeometricMass(urn, found)

  // The probabilities shrink on either side of the mean, so that few of them matter.
  const isLow = found <= (drawn * marked) / total
  const step = isLow ? -1 : 1
  let sum = 0
  // Sums the tail that leads away from the mean: downwards from `found`, or upwards from the count
  // after it, which is then taken from 1. If `found` is already `most`, the upper tail is empty
  // and the result is 1.
  for (let count = isLow ? found : found + 1; least <= count && count <= most; count += step) {
    budget.spend(massSteps)
    const mass = getHypergeometricMass(urn, count)
    sum += mass
    // What is left is too small to change the sum noticeably. A mass that underflows to 0 on the
    // first turn ends the loop as well.
    if (mass <= sum * Number.EPSILON) break
  }
  return isLow ? sum : 1 - sum
}

function getHypergeometricMass({ drawn, marked, total }: Urn, found: number): number {
  const ways = countCombinations(total, drawn) as number
  // The product below is one part of `ways`, so it can't overflow when `ways` is finite. Finding 1
  // in 4 drawn, with 8 of 20 marked, gives 8 · 220 / 4845 = 0.363.
  if (Number.isFinite(ways)) {
    const hits = countCombinations(marked, found) as number
    return (hits * (countCombinations(total - marked, drawn - found) as number)) / ways
  }
  return Math.exp(
    getLogCombinations(marked, found) +
      getLogCombinations(total - marked, drawn - found) -
      getLogCombinations(total, drawn),
  )
}

function getLogCombinations(all: number, picked: number): number {
  // `gammaln(n + 1)` is the logarithm of n!, so the factorials are divided by subtracting, without
  // overflow.
  const { gammaln } = statistics
  return gammaln(all + 1) - gammaln(picked + 1) - gammaln(all - picked + 1)
}
