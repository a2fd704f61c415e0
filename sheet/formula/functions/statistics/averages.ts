/*
 * Defines the spreadsheet's averages, from the plain mean to the median, the mode and the trimmed
 * mean. Each function first turns its areas into a list of numbers, and the picker it uses decides
 * what text, logical values and empty cells count for. The list then goes to a small calculation
 * that returns a number or an error value.
 */
import { toEffective } from '#common/number-format/effective-number.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { anything, countConstants, filled, keepFormat, number } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { defineList } from '../define-list.ts'
import { withOlderNames } from '../older-names.ts'
import {
  getMean,
  pickNumberLike,
  pickNumbers,
  readFilled,
  sortAscending,
  sum,
} from './numeric-values.ts'
import { statistics } from './statistics-library.ts'

const values = filled(anything)
const countedConstants = countConstants(values)

const family = {
  AVERAGE: defineList(keepFormat(countedConstants), areas => getMean(pickNumbers(areas))),
  AVERAGEA: defineList(values, areas => getMean(readFilled(areas))),
  AVEDEV: defineList(countedConstants, areas => {
    const numbers = pickNumbers(areas)
    const mean = getMean(numbers)
    // An empty list has no mean, and here that becomes #NUM! where AVERAGE gives #DIV/0!.
    return isError(mean) ? errors.num : getMean(numbers.map(one => Math.abs(one - mean)))
  }),
  GEOMEAN: definePositiveMean(numbers => statistics.geomean(numbers)),
  HARMEAN: definePositiveMean(numbers => numbers.length / sum(numbers.map(one => 1 / one))),
  MEDIAN: defineList(values, areas => {
    const sorted = sortAscending(pickNumberLike(areas))
    const { length } = sorted
    // Both indexes meet in the middle of an odd length; of four numbers they are 1 and 2, whose
    // mean is taken.
    return length > 0 ? (sorted[(length - 1) >> 1]! + sorted[length >> 1]!) / 2 : errors.num
  }),
  'MODE.SNGL': defineList(values, areas => getMode(pickNumberLike(areas))),
  TRIMMEAN: defineFunction({
    args: [values, number],
    call(area, share) {
      const numbers = pickNumberLike([area])
      if (share < 0 || share >= 1) return errors.num
      // The share covers both ends together: 0.25 of ten numbers is 1.25 for each end, so one goes
      // from the bottom and one from the top.
      const cut = Math.floor(toEffective((numbers.length * share) / 2))
      return getMean(sortAscending(numbers).slice(cut, numbers.length - cut))
    },
  }),
} satisfies FunctionFamily

/**
 * The type of withOlderNames demands that the name on the right exists in the family.
 */
export const averageFunctions = withOlderNames(family, { MODE: 'MODE.SNGL' })

function definePositiveMean(calculate: (numbers: readonly number[]) => number): FormulaFunction {
  return defineList(values, areas => {
    const numbers = pickNumberLike(areas)
    // This comes before the calculation because a 0 would be a divisor in HARMEAN.
    return numbers.some(one => one <= 0) ? errors.num : calculate(numbers)
  })
}

/** The value that occurs most often, the smallest of several such. */
function getMode(numbers: readonly number[]): number | ErrorValue {
  const counts = new Map<number, number>()
  for (const one of numbers) counts.set(one, (counts.get(one) ?? 0) + 1)
  let mode: number | ErrorValue = errors.na
  let most = 1
  for (const [one, count] of counts) {
    // A value that occurs once is no mode, so a list without repeats keeps #N/A.
    if (count < most || count === 1) continue
    // In 3, 1, 3, 1, 2 the 3 comes first with two, then 1 ties with it and wins as the smaller.
    if (count > most || isError(mode) || one < mode) mode = one
    most = count
  }
  return mode
}
