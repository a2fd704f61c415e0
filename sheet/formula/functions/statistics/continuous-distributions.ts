/*
 * Defines the spreadsheet functions for continuous distributions: densities, cumulative
 * probabilities, upper tails and inverses. Each one checks its arguments, returns #NUM! where they
 * lie outside the distribution, and otherwise hands them to the statistics library or a short
 * formula. The upper tails of F and t and the beta distribution have helpers below that several
 * functions share. At the end, older names are added for functions that behave the same under
 * both.
 */
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { boolean, integer, number, optional } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { withOlderNames } from '../older-names.ts'
import { getGamma, getUpperGamma } from './gamma-functions.ts'
import { statistics } from './statistics-library.ts'

const { beta, centralF, chisquare, exponential, gamma, lognormal, normal, studentt } = statistics

/** Degrees of freedom: the chi-squared functions take so many, F.DIST, FDIST and F.INV.RT only fewer. Others have no limit. */
const maxFreedom = 1e10

const family = {
  'NORM.DIST': defineFunction({
    args: [number, number, number, boolean],
    call(x, mean, deviation, isCumulative) {
      if (deviation <= 0) return errors.num
      return isCumulative ? normal.cdf(x, mean, deviation) : normal.pdf(x, mean, deviation)
    },
  }),
  'NORM.INV': defineFunction({
    args: [number, number, number],
    call: (p, mean, deviation) =>
      isOpenProbability(p) && deviation > 0 ? normal.inv(p, mean, deviation) : errors.num,
  }),
  'NORM.S.DIST': defineFunction({
    args: [number, optional(boolean)],
    // Without the second argument this gives the density, so at 0 it is about 0.3989, where
    // NORMSDIST gives 0.5.
    call: (z, isCumulative) => (isCumulative ? normal.cdf(z, 0, 1) : normal.pdf(z, 0, 1)),
  }),
  NORMSDIST: defineFunction({ args: [number], call: z => normal.cdf(z, 0, 1) }),
  'NORM.S.INV': defineFunction({
    args: [number],
    call: p => (isOpenProbability(p) ? normal.inv(p, 0, 1) : errors.num),
  }),
  GAUSS: defineFunction({ args: [number], call: z => normal.cdf(z, 0, 1) - 0.5 }),
  PHI: defineFunction({
    args: [number],
    // The same curve as the density of NORM.S.DIST, written out.
    call: x => Math.exp((-x * x) / 2) / Math.sqrt(2 * Math.PI),
  }),

  'LOGNORM.DIST': defineFunction({
    args: [number, number, number, boolean],
    call(x, mean, deviation, isCumulative) {
      // Mean and deviation belong to the logarithm of x, which exists only above 0.
      if (x <= 0 || deviation <= 0) return errors.num
      return isCumulative ? lognormal.cdf(x, mean, deviation) : lognormal.pdf(x, mean, deviation)
    },
  }),
  LOGNORMDIST: defineFunction({
    args: [number, number, number],
    // The older function has no argument to choose the density, so it can't be a mere second name
    // for LOGNORM.DIST.
    call: (x, mean, deviation) =>
      x <= 0 || deviation <= 0 ? errors.num : lognormal.cdf(x, mean, deviation),
  }),
  'LOGNORM.INV': defineFunction({
    args: [number, number, number],
    call: (p, mean, deviation) =>
      isOpenProbability(p) && deviation > 0 ? lognormal.inv(p, mean, deviation) : errors.num,
  }),

  'BETA.DIST': defineFunction({
    args: [number, number, number, boolean, optional(number), optional(number)],
    call: getBeta,
  }),
  BETADIST: defineFunction({
    args: [number, number, number, optional(number), optional(number)],
    call: (x, a, b, from, to) => getBeta(x, a, b, true, from, to),
  }),
  'BETA.INV': defineFunction({
    args: [number, number, number, optional(number), optional(number)],
    // The library answers between 0 and 1, and the result is stretched to the bounds: 0.5 between
    // 2 and 6 becomes 4.
    call: (p, a, b, from = 0, to = 1) =>
      a <= 0 || b <= 0 || p <= 0 || p > 1 || from === to
        ? errors.num
        : beta.inv(p, a, b) * (to - from) + from,
  }),

  'EXPON.DIST': defineFunction({
    args: [number, number, boolean],
    call(x, rate, isCumulative) {
      if (x < 0 || rate <= 0) return errors.num
      return isCumulative ? exponential.cdf(x, rate) : exponential.pdf(x, rate)
    },
  }),
  'WEIBULL.DIST': defineFunction({
    args: [number, number, number, boolean],
    call(x, shape, scale, isCumulative) {
      if (x < 0 || shape <= 0 || scale <= 0) return errors.num
      // The probability of lying above x, which both results need. With shape 1, scale 2 and x = 2
      // it is exp(-1), about 0.3679, so the cumulative value is 0.6321 and the density 0.1839.
      const rest = Math.exp(-((x / scale) ** shape))
      return isCumulative ? 1 - rest : (x ** (shape - 1) * rest * shape) / scale ** shape
    },
  }),

  'GAMMA.DIST': defineFunction({
    args: [number, number, number, boolean],
    call(x, shape, scale, isCumulative) {
      if (x < 0 || shape <= 0 || scale <= 0) return errors.num
      return isCumulative ? gamma.cdf(x, shape, scale) : gamma.pdf(x, shape, scale)
    },
  }),
  'GAMMA.INV': defineFunction({
    args: [number, number, number],
    // A p of 0 has the answer 0, but no finite value has everything below it, so 1 is refused.
    call: (p, shape, scale) =>
      p < 0 || p >= 1 || shape <= 0 || scale <= 0 ? errors.num : gamma.inv(p, shape, scale),
  }),
  GAMMA: defineFunction({
    args: [number],
    // The gamma function has no value at 0 and the negative whole numbers, but it has one between
    // them, so -0.5 goes through.
    call: x => (x <= 0 && Number.isInteger(x) ? errors.num : getGamma(x)),
  }),
  GAMMALN: defineFunction({
    args: [number],
    // Stricter than GAMMA: everything up to 0 is refused, fractions included.
    call: x => (x <= 0 ? errors.num : statistics.gammaln(x)),
  }),

  'CHISQ.DIST': defineFunction({
    args: [number, integer, optional(boolean)],
    call(x, freedom, isCumulative) {
      if (x < 0 || !isChiFreedom(freedom)) return errors.num
      return isCumulative ? chisquare.cdf(x, freedom) : chisquare.pdf(x, freedom)
    },
  }),
  'CHISQ.DIST.RT': defineFunction({
    args: [number, integer],
    // A chi-squared distribution is a gamma distribution with half the freedom as its shape, hence
    // the two halves. Asking for the upper part directly keeps digits that 1 minus the cumulative
    // value would lose in a far tail.
    call: (x, freedom) =>
      x < 0 || !isChiFreedom(freedom) ? errors.num : getUpperGamma(freedom / 2, x / 2),
  }),
  'CHISQ.INV': defineFunction({
    args: [number, integer],
    call: (p, freedom) =>
      p < 0 || p >= 1 || !isChiFreedom(freedom) ? errors.num : chisquare.inv(p, freedom),
  }),
  'CHISQ.INV.RT': defineFunction({
    args: [number, integer],
    // A p above is 1 - p below, so the open end changes sides: here 1 is allowed and 0 refused,
    // the reverse of CHISQ.INV.
    call: (p, freedom) =>
      p <= 0 || p > 1 || !isChiFreedom(freedom) ? errors.num : chisquare.inv(1 - p, freedom),
  }),

  'F.DIST': defineFunction({
    args: [number, integer, integer, boolean],
    call(x, freedom1, freedom2, isCumulative) {
      if (x < 0 || !isFreedom(freedom1) || !isFreedom(freedom2)) return errors.num
      return isCumulative
        ? centralF.cdf(x, freedom1, freedom2)
        : centralF.pdf(x, freedom1, freedom2)
    },
  }),
  'F.DIST.RT': defineFunction({ args: [number, integer, integer], call: getUpperF }),
  FDIST: defineFunction({
    // The last one is accepted and makes no difference.
    args: [number, integer, integer, optional(boolean)],
    // getUpperF checks x and the lower limit itself. The test here adds the upper limit, which
    // F.DIST.RT doesn't have.
    call: (x, freedom1, freedom2) =>
      isFreedom(freedom1) && isFreedom(freedom2) ? getUpperF(x, freedom1, freedom2) : errors.num,
  }),
  'F.INV': defineFunction({
    args: [number, integer, integer],
    call: (p, freedom1, freedom2) =>
      p < 0 || p >= 1 || freedom1 < 1 || freedom2 < 1
        ? errors.num
        : centralF.inv(p, freedom1, freedom2),
  }),
  'F.INV.RT': defineFunction({
    args: [number, integer, integer],
    call: (p, freedom1, freedom2) =>
      p <= 0 || p > 1 || !isFreedom(freedom1) || !isFreedom(freedom2)
        ? errors.num
        : centralF.inv(1 - p, freedom1, freedom2),
  }),

  'T.DIST': defineFunction({
    args: [number, integer, boolean],
    // A negative x is fine here, unlike in the tail functions, which go through getUpperT.
    call(x, freedom, isCumulative) {
      if (freedom < 1) return errors.num
      return isCumulative ? studentt.cdf(x, freedom) : studentt.pdf(x, freedom)
    },
  }),
  'T.DIST.RT': defineFunction({
    args: [number, integer],
    call: (x, freedom) => getUpperT(x, freedom, 1),
  }),
  'T.DIST.2T': defineFunction({
    args: [number, integer],
    call: (x, freedom) => getUpperT(x, freedom, 2),
  }),
  TDIST: defineFunction({
    args: [number, integer, integer],
    // The number of tails is also a factor in getUpperT, so other values must stop here.
    call: (x, freedom, tails) =>
      tails === 1 || tails === 2 ? getUpperT(x, freedom, tails) : errors.num,
  }),
  'T.INV': defineFunction({
    args: [number, integer],
    call: (p, freedom) =>
      isOpenProbability(p) && freedom >= 1 ? studentt.inv(p, freedom) : errors.num,
  }),
  'T.INV.2T': defineFunction({
    args: [number, integer],
    // Half of p lies on each side. The library gives the lower, negative point, and symmetry makes
    // its absolute value the upper one: p = 0.5 with freedom 1 looks up 0.25, finds -1 and returns
    // 1.
    call: (p, freedom) =>
      isOpenProbability(p) && freedom >= 1 ? Math.abs(studentt.inv(p / 2, freedom)) : errors.num,
  }),
} satisfies FunctionFamily

/**
 * Both names share one function, checks included. Note that CHIDIST, CHIINV and FINV stand for the
 * right-tailed versions and TINV for the two-tailed one. NORMSDIST, LOGNORMDIST, BETADIST, FDIST
 * and TDIST are absent because they take other arguments or limits and are defined above.
 */
export const continuousDistributions = withOlderNames(family, {
  NORMDIST: 'NORM.DIST',
  NORMINV: 'NORM.INV',
  NORMSINV: 'NORM.S.INV',
  LOGINV: 'LOGNORM.INV',
  BETAINV: 'BETA.INV',
  EXPONDIST: 'EXPON.DIST',
  WEIBULL: 'WEIBULL.DIST',
  GAMMADIST: 'GAMMA.DIST',
  GAMMAINV: 'GAMMA.INV',
  'GAMMALN.PRECISE': 'GAMMALN',
  CHIDIST: 'CHISQ.DIST.RT',
  CHIINV: 'CHISQ.INV.RT',
  FINV: 'F.INV.RT',
  TINV: 'T.INV.2T',
})

/** The probability of what lies above, for one side or both. */
export function getUpperT(x: number, freedom: number, tails: number): number | ErrorValue {
  if (x < 0 || freedom < 1) return errors.num
  // The incomplete beta function gives both tails together, so one tail takes half. For x = 1 and
  // freedom 1 it is 0.5, which makes 0.25 for one side.
  return (tails / 2) * statistics.ibeta(freedom / (freedom + x * x), freedom / 2, 0.5)
}

/**
 * The probability that an F value lies above x. The beta parameters are swapped, freedom2 first,
 * which yields the upper part without a subtraction from 1. For x = 3 and freedoms 2 and 2 the
 * share is 2 / 8, and the result 0.25.
 */
export function getUpperF(x: number, freedom1: number, freedom2: number): number | ErrorValue {
  if (x < 0 || freedom1 < 1 || freedom2 < 1) return errors.num
  return statistics.ibeta(freedom2 / (freedom2 + freedom1 * x), freedom2 / 2, freedom1 / 2)
}

/**
 * Serves BETA.DIST directly and BETADIST with isCumulative fixed to true. Bounds that are left out
 * become 0 and 1.
 */
function getBeta(
  x: number,
  a: number,
  b: number,
  isCumulative: boolean,
  from = 0,
  to = 1,
): number | ErrorValue {
  // Reversed bounds fail too, since no x is both at least from and at most to. Equal ones would
  // divide by 0 below.
  if (a <= 0 || b <= 0 || x < from || x > to || from === to) return errors.num
  const share = (x - from) / (to - from)
  // The density is spread over the width of the bounds so that its area stays 1: over a width of
  // 4, a flat density of 1 becomes 0.25. A cumulative probability needs no such change.
  return isCumulative ? beta.cdf(share, a, b) : beta.pdf(share, a, b) / (to - from)
}

/**
 * Both ends are left out because the normal and t curves reach 0 and 1 at no finite value.
 */
function isOpenProbability(p: number): boolean {
  return p > 0 && p < 1
}

function isChiFreedom(freedom: number): boolean {
  return freedom >= 1 && freedom <= maxFreedom
}

/**
 * Differs from isChiFreedom at the limit itself: 1e10 passes there and fails here, so the two
 * can't be merged.
 */
function isFreedom(freedom: number): boolean {
  return freedom >= 1 && freedom < maxFreedom
}
