/*
 * Tests whether samples differ by more than chance, and works out the half-width of confidence
 * intervals. Each test reduces its ranges to one statistic and then looks up the probability of a
 * value at least as extreme in the matching distribution. Unusable input ends in an error value
 * before that lookup. T.TEST picks its statistic from `studentTests` by the number in the formula,
 * and the two CONFIDENCE functions share one check of their arguments.
 */
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  integer,
  number,
  optional,
  type Plain,
  single,
  type Whole,
  whole,
} from '../../evaluate/argument.ts'
import { parseNumber, toNumberOrSelf } from '../../evaluate/converters.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { flatten, parseNumberList } from '../../evaluate/value-lists.ts'
import { withOlderNames } from '../older-names.ts'
import { getUpperF, getUpperT } from './continuous-distributions.ts'
import { getDeviation, getVariance } from './dispersion.ts'
import { getUpperGamma } from './gamma-functions.ts'
import { pickNumberLike, sum, tolerance } from './numeric-values.ts'
import { statistics } from './statistics-library.ts'

const { normal, studentt, mean } = statistics
const values = whole(anything)
/** Texts that spell numbers count as these. */
const table = { ...values, convert: toNumberOrSelf }

const family = {
  'CHISQ.TEST': defineFunction({ args: [table, table], call: testIndependence }),

  'F.TEST': defineFunction({
    args: [values, values],
    call(first, second) {
      const [xs, ys] = [pickNumberLike([first]), pickNumberLike([second])]
      const [a, b] = [getVariance(xs, 1), getVariance(ys, 1)]
      // A sample with fewer than two numbers has no variance, and one without spread can't serve
      // as a divisor; both end as #DIV/0!.
      if (isError(a) || isError(b) || Math.min(a, b) < tolerance) return errors.div0
      // The greater variance comes first.
      const upper =
        a > b
          ? getUpperF(a / b, xs.length - 1, ys.length - 1)
          : getUpperF(b / a, ys.length - 1, xs.length - 1)
      // Of small samples, even the greater variance may be less than is to be expected.
      return isError(upper) ? upper : 2 * Math.min(upper, 1 - upper)
    },
  }),

  'T.TEST': defineFunction({
    args: [values, values, integer, integer],
    call(first, second, tails, type) {
      // By convention, a text among the values is an error here, while F.TEST and Z.TEST leave it out.
      const xs = parseNumberList(flatten<Plain>([first]))
      const ys = parseNumberList(flatten<Plain>([second]))
      if (isError(xs)) return xs
      if (isError(ys)) return ys
      if (xs.length <= 1 || ys.length <= 1) return errors.div0
      // Type 1 is at index 0. A type outside 1 to 3 finds nothing, which the next line turns into
      // #NUM!.
      const getStatistic = studentTests[type - 1]
      if ((tails !== 1 && tails !== 2) || !getStatistic) return errors.num
      // Paired values are subtracted position by position, so both lists must be equally long.
      if (type === 1 && xs.length !== ys.length) return errors.na
      const [t, freedom] = getStatistic(xs, ys)
      // Samples without any spread divide by 0, which makes t infinite or NaN.
      return Number.isFinite(t) ? getUpperT(t, freedom, tails) : errors.div0
    },
  }),

  'Z.TEST': defineFunction({
    args: [values, single(anything), optional(number)],
    call(area, x, known) {
      const numbers = pickNumberLike([area])
      const expected = parseNumber(x)
      if (isError(expected)) return expected
      if (numbers.length === 0) return errors.div0
      if (known !== undefined && known <= 0) return errors.num
      // Without a known deviation, that of the sample takes its place, which needs at least two
      // numbers.
      const deviation = known ?? getDeviation(numbers, 1)
      if (isError(deviation)) return deviation
      if (deviation <= 0) return errors.div0
      const distance = (mean(numbers) - expected) / (deviation / Math.sqrt(numbers.length))
      // The sign is turned to get the probability above the distance directly; taking it from 1
      // would lose digits where it is small.
      return normal.cdf(-distance, 0, 1)
    },
  }),

  'CONFIDENCE.NORM': defineFunction({
    args: [number, number, integer],
    call(level, deviation, size) {
      if (!isConfidence(level, deviation, size)) return errors.num
      // `level` is the chance of missing on both sides together, so half of it goes to each. That
      // quantile is negative, hence the absolute value. A level of 0.05 gives 1.96, and with
      // deviation 2.5 and size 50 the result is 1.96 · 2.5 / 7.07 = 0.693.
      return (Math.abs(normal.inv(level / 2, 0, 1)) * deviation) / Math.sqrt(size)
    },
  }),
  'CONFIDENCE.T': defineFunction({
    args: [number, number, integer],
    call(level, deviation, size) {
      if (!isConfidence(level, deviation, size)) return errors.num
      // A single value leaves no degrees of freedom for the distribution.
      if (size === 1) return errors.div0
      return (Math.abs(studentt.inv(level / 2, size - 1)) * deviation) / Math.sqrt(size)
    },
  }),
} satisfies FunctionFamily

export const hypothesisTests = withOlderNames(family, {
  CHITEST: 'CHISQ.TEST',
  FTEST: 'F.TEST',
  TTEST: 'T.TEST',
  ZTEST: 'Z.TEST',
  CONFIDENCE: 'CONFIDENCE.NORM',
})

/** How likely the counts differ so much from the expected ones by chance. */
function testIndependence(actual: Whole<Plain>, expected: Whole<Plain>): number | ErrorValue {
  if (!Array.isArray(actual) || !Array.isArray(expected)) return errors.value
  const { length: height } = actual
  const width = actual[0]?.length ?? 0
  const isAlike = [...actual, ...expected].every(row => row.length === width)
  // Both tables must have the same shape, and a single cell leaves nothing to compare.
  if (expected.length !== height || height * width <= 1 || !isAlike) return errors.na

  let distance = 0
  for (let row = 0; row < height; row++) {
    for (let col = 0; col < width; col++) {
      const found = actual[row]![col]
      const wanted = expected[row]![col]
      if (typeof wanted !== 'number' || wanted === 0) return errors.div0
      // A found value that is not a number counts as 0, whereas an expected one has already ended
      // the test with an error.
      distance += ((typeof found === 'number' ? found : 0) - wanted) ** 2 / wanted
    }
  }
  // A table of 3 rows and 2 columns has 2 · 1 = 2 degrees of freedom. A single row of 5 has 1 · 4
  // = 4, as the lower limit of 1 keeps the product from becoming 0.
  const freedom = Math.max(height - 1, 1) * Math.max(width - 1, 1)
  // The chi-squared distribution is a gamma distribution with both the freedom and the distance
  // halved.
  return getUpperGamma(freedom / 2, distance / 2)
}

type Statistic = (xs: readonly number[], ys: readonly number[]) => [t: number, freedom: number]

/**
 * By the number that a formula gives for its test, from 1 on: for pairs of values, for samples of equal variance, and
 * for any two samples
 */
const studentTests: readonly Statistic[] = [
  (xs, ys) => {
    const { length: n } = xs
    const differences = xs.map((x, at) => x - ys[at]!)
    const total = sum(differences)
    const squares = sum(differences.map(one => one * one))
    // The mean difference over its standard error, rearranged to need just two sums. Differences
    // of 1, 2 and 3 have total 6 and squares 14, so t = √2 · 6 / √(42 - 36) = 3.46 with 2 degrees
    // of freedom.
    const t = (Math.sqrt(n - 1) * Math.abs(total)) / Math.sqrt(n * squares - total * total)
    return [t, n - 1]
  },
  (xs, ys) => {
    const freedom = xs.length + ys.length - 2
    // Both samples are taken to spread alike, so their squares are pooled into one variance.
    const variance = (statistics.sumsqerr(xs) + statistics.sumsqerr(ys)) / freedom
    const t = getDistance(xs, ys) / Math.sqrt(variance * (1 / xs.length + 1 / ys.length))
    return [t, freedom]
  },
  (xs, ys) => {
    const a = statistics.variance(xs, true) / xs.length
    const b = statistics.variance(ys, true) / ys.length
    const share = a / (a + b)
    // The freedom depends on how much each sample adds to the uncertainty, and need not be whole.
    // Two samples of 5 with equal variances have share 0.5, and 1 / (0.0625 + 0.0625) = 8, the
    // same as for pooled samples.
    const freedom = 1 / (share ** 2 / (xs.length - 1) + (1 - share) ** 2 / (ys.length - 1))
    return [getDistance(xs, ys) / Math.sqrt(a + b), freedom]
  },
]

function getDistance(xs: readonly number[], ys: readonly number[]): number {
  return Math.abs(mean(xs) - mean(ys))
}

function isConfidence(level: number, deviation: number, size: number): boolean {
  // At level 0 the quantile would be infinite, so both ends of the range are excluded.
  return level > 0 && level < 1 && deviation > 0 && size >= 1
}
