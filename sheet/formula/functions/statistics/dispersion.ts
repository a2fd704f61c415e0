/*
 * Measures how far numbers spread around their mean and how lopsided or peaked they are, and
 * converts single values with STANDARDIZE and the Fisher transformation. The list functions first
 * turn their areas into plain numbers: VARA, VARPA, STDEVA and STDEVPA count words and truth
 * values too, the others take numbers and texts that spell one. Variances and deviations then
 * share `getVariance`, while the shape measures share `sumDeviations`.
 */
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { anything, filled, number } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { defineList } from '../define-list.ts'
import { withOlderNames } from '../older-names.ts'
import { pickNumberLike, readFilled, sum, tolerance } from './numeric-values.ts'
import { statistics } from './statistics-library.ts'

const values = filled(anything)

const family = {
  DEVSQ: defineList(values, areas => {
    const numbers = pickNumberLike(areas)
    // An empty list is #NUM! here, unlike the variances, which give #DIV/0! for it.
    return numbers.length > 0 ? statistics.sumsqerr(numbers) : errors.num
  }),
  'VAR.S': defineList(values, areas => getVariance(pickNumberLike(areas), 1)),
  'VAR.P': defineList(values, areas => getVariance(pickNumberLike(areas), 0)),
  VARA: defineList(values, areas => getVariance(readFilled(areas), 1)),
  VARPA: defineList(values, areas => getVariance(readFilled(areas), 0)),
  'STDEV.S': defineList(values, areas => getDeviation(pickNumberLike(areas), 1)),
  'STDEV.P': defineList(values, areas => getDeviation(pickNumberLike(areas), 0)),
  STDEVA: defineList(values, areas => getDeviation(readFilled(areas), 1)),
  STDEVPA: defineList(values, areas => getDeviation(readFilled(areas), 0)),

  KURT: defineList(values, areas => {
    const numbers = pickNumberLike(areas)
    const { length: n } = numbers
    const deviation = statistics.stdev(numbers, true)
    // Fewer than four numbers would make a divisor below 0, and equal numbers have no deviation to
    // divide by.
    if (n < 4 || deviation < tolerance) return errors.div0
    // For n = 4 the scale is 20 / 6 = 3.33 and the shift 27 / 2 = 13.5.
    const scale = (n * (n + 1)) / ((n - 1) * (n - 2) * (n - 3))
    const shift = (3 * (n - 1) ** 2) / ((n - 2) * (n - 3))
    return (scale * sumDeviations(numbers, 4)) / deviation ** 4 - shift
  }),
  SKEW: defineList(values, areas => {
    const numbers = pickNumberLike(areas)
    const { length: n } = numbers
    const deviation = statistics.stdev(numbers, true)
    if (n < 3 || deviation < tolerance) return errors.div0
    return (n * sumDeviations(numbers, 3)) / ((n - 1) * (n - 2) * deviation ** 3)
  }),
  'SKEW.P': defineList(values, areas => {
    const numbers = pickNumberLike(areas)
    const variance = statistics.variance(numbers)
    // This divides by the population's variance, but still asks for three numbers, as SKEW does.
    if (numbers.length < 3 || variance < tolerance) return errors.div0
    return sumDeviations(numbers, 3) / numbers.length / variance ** 1.5
  }),

  STANDARDIZE: defineFunction({
    args: [number, number, number],
    call: (x, mean, deviation) => (deviation <= tolerance ? errors.num : (x - mean) / deviation),
  }),
  FISHER: defineFunction({
    args: [number],
    // The inverse hyperbolic tangent is infinite at 1 and -1, and undefined beyond them.
    call: x => (Math.abs(x) >= 1 ? errors.num : Math.atanh(x)),
  }),
  FISHERINV: defineFunction({ args: [number], call: Math.tanh }),
} satisfies FunctionFamily

export const dispersionFunctions = withOlderNames(family, {
  VAR: 'VAR.S',
  VARP: 'VAR.P',
  STDEV: 'STDEV.S',
  STDEVP: 'STDEV.P',
})

/** `missing` is 1 for a sample, whose squares are shared out among one value less than there are. */
export function getVariance(numbers: readonly number[], missing: 0 | 1): number | ErrorValue {
  // A sample needs two numbers, a population one. For 1, 2, 3, 4 the squares add up to 5, which
  // gives 5 / 3 for a sample and 5 / 4 for a population.
  if (numbers.length <= missing) return errors.div0
  return statistics.sumsqerr(numbers) / (numbers.length - missing)
}

export function getDeviation(numbers: readonly number[], missing: 0 | 1): number | ErrorValue {
  const variance = getVariance(numbers, missing)
  return isError(variance) ? variance : Math.sqrt(variance)
}

function sumDeviations(numbers: readonly number[], power: number): number {
  const mean = statistics.mean(numbers)
  // An odd power keeps the sign of a deviation, so that the two sides of the mean can cancel out;
  // an even one adds them up.
  return sum(numbers.map(one => (one - mean) ** power))
}
