/*
 * Computes correlation, regression, covariance and probability from two lists matched by place.
 * Most functions go through `definePaired`, where `readPairs` drops incomplete pairs before the
 * calculation sees them; PROB calls `readPairs` itself. INTERCEPT and FORECAST share `forecast`,
 * which refuses a list with a value that is no number instead of skipping it. The sums from
 * `getDeviations` feed both the correlation and the regression line.
 */
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  number,
  optional,
  type Plain,
  type Whole,
  whole,
} from '../../evaluate/argument.ts'
import { parseNumber } from '../../evaluate/converters.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { flatten, parseNumberList } from '../../evaluate/value-lists.ts'
import { withOlderNames } from '../older-names.ts'
import { sum, tolerance } from './numeric-values.ts'
import { statistics } from './statistics-library.ts'

const values = whole(anything)

/** Two lists whose values belong together by their places. */
interface Pairs {
  readonly xs: readonly number[]
  readonly ys: readonly number[]
}

const family = {
  PEARSON: definePaired(getCorrelation),
  RSQ: definePaired(pairs => {
    const correlation = getCorrelation(pairs)
    return isError(correlation) ? correlation : correlation ** 2
  }),
  // The dependent values come first.
  SLOPE: definePaired(({ xs: ys, ys: xs }) => {
    // The parameters are swapped on the way in, so that `xs` holds the known values and `xx` is
    // the divisor of the slope.
    const { xx, xy } = getDeviations({ xs, ys })
    return xs.length === 0 || xx < tolerance ? errors.div0 : xy / xx
  }),
  STEYX: definePaired(({ xs: ys, ys: xs }) => {
    const { xx, yy, xy } = getDeviations({ xs, ys })
    // Two pairs would make the divisor below 0, and constant known values would make `xx` 0.
    if (xs.length < 3 || xx < tolerance) return errors.div0
    return Math.sqrt((yy - (xy * xy) / xx) / (xs.length - 2))
  }),
  'COVARIANCE.P': definePaired(pairs =>
    pairs.xs.length === 0 ? errors.div0 : getDeviations(pairs).xy / pairs.xs.length,
  ),
  'COVARIANCE.S': definePaired(({ xs, ys }) =>
    xs.length <= 1 ? errors.div0 : statistics.covariance(xs, ys),
  ),

  INTERCEPT: defineFunction({ args: [values, values], call: (ys, xs) => forecast(0, ys, xs) }),
  FORECAST: defineFunction({ args: [number, values, values], call: forecast }),

  PROB: defineFunction({
    args: [values, values, number, optional(number)],
    call(area, probabilities, lower, upper = lower) {
      const pairs = readPairs(area, probabilities)
      if (isError(pairs)) return pairs
      const { xs, ys: shares } = pairs
      if (shares.some(share => share <= 0 || share > 1)) return errors.num
      const total = sum(shares)
      // Each share is above 0 by now, so only an empty list of pairs gets here with a total of 0.
      if (total === 0) return errors.div0
      if (Math.abs(total - 1) > tolerance) return errors.num
      // Both ends are included: from 1 to 3 the shares 0.3, 0.1 and 0.4 give 0.8. Without an upper
      // limit only values equal to the lower one count.
      return sum(shares.filter((_, at) => lower <= xs[at]! && xs[at]! <= upper))
    },
  }),
} satisfies FunctionFamily

export const pairFunctions = withOlderNames(family, {
  CORREL: 'PEARSON',
  COVAR: 'COVARIANCE.P',
})

function definePaired(calculate: (pairs: Pairs) => number | ErrorValue): FormulaFunction {
  return defineFunction({
    args: [values, values],
    call(first, second) {
      const pairs = readPairs(first, second)
      return isError(pairs) ? pairs : calculate(pairs)
    },
  })
}

/** Only pairs of two numbers count. */
function readPairs(first: Whole<Plain>, second: Whole<Plain>): Pairs | ErrorValue {
  const left = flatten<Plain>([first])
  const right = flatten<Plain>([second])
  // Lengths are compared before pairs are dropped, so a gap in one list can't shift the other. The
  // result may still be empty, which the callers have to handle.
  if (left.length !== right.length || left.length === 0) return errors.na
  const xs: number[] = []
  const ys: number[] = []
  for (const [at, one] of left.entries()) {
    const x = parseNumber(one)
    const y = parseNumber(right[at])
    // Both values go or neither does, which keeps `xs` and `ys` equally long.
    if (isError(x) || isError(y)) continue
    xs.push(x)
    ys.push(y)
  }
  return { xs, ys }
}

/** The sums of the products of the deviations from the means. */
function getDeviations({ xs, ys }: Pairs): { xx: number; yy: number; xy: number } {
  const meanX = statistics.mean(xs)
  const meanY = statistics.mean(ys)
  let xx = 0
  let yy = 0
  let xy = 0
  for (const [at, one] of xs.entries()) {
    const x = one - meanX
    const y = ys[at]! - meanY
    xx += x * x
    yy += y * y
    // For {3,2,4,5,6} and {9,7,12,15,17} the means are 4 and 12. The products 3, 10, 0, 3 and 10
    // add up to 26, and COVARIANCE.P divides that by 5 to get 5.2.
    xy += x * y
  }
  return { xx, yy, xy }
}

function getCorrelation(pairs: Pairs): number | ErrorValue {
  const { xx, yy, xy } = getDeviations(pairs)
  const isConstant = pairs.xs.length === 0 || xx < tolerance || yy < tolerance
  return isConstant ? errors.div0 : xy / Math.sqrt(xx * yy)
}

/** Where the line through the points is at x. All values must be numbers. */
function forecast(x: number, dependent: Whole<Plain>, known: Whole<Plain>): number | ErrorValue {
  const ys = parseNumberList(flatten<Plain>([dependent]))
  const xs = parseNumberList(flatten<Plain>([known]))
  if (isError(ys)) return ys
  if (isError(xs)) return xs
  if (xs.length !== ys.length) return errors.na
  const { xx, xy } = getDeviations({ xs, ys })
  // The line passes through both means. In FORECAST(30,{6,7,9,15,21},{20,28,31,38,40}) they are
  // 11.6 and 31.4, the slope is 183.8 / 259.2, and 1.4 steps back from the mean give 10.607.
  // INTERCEPT asks for x = 0.
  return xx === 0 ? errors.div0 : statistics.mean(ys) + (xy / xx) * (x - statistics.mean(xs))
}
