import { toEffective } from '#common/number-format/effective-number.ts'
import { lowerBound, upperBound } from '../../../shared/sorted-search.ts'
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import {
  anything,
  filled,
  integer,
  number,
  optional,
  type Plain,
  type Whole,
} from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { withOlderNames } from '../older-names.ts'
import { pickNumberLike, sortAscending } from './numeric-values.ts'

const values = filled(anything)

const family = {
  SMALL: defineChoice(place => place - 1),
  LARGE: defineChoice((place, count) => count - place),

  'PERCENTILE.INC': definePercentile(number, getInclusivePercentile),
  'PERCENTILE.EXC': definePercentile(number, getExclusivePercentile),
  'QUARTILE.INC': definePercentile(integer, (sorted, quarter) =>
    quarter < 0 || quarter > 4 ? errors.num : getInclusivePercentile(sorted, quarter / 4),
  ),
  'QUARTILE.EXC': definePercentile(integer, (sorted, quarter) =>
    quarter < 1 || quarter > 3 ? errors.num : getExclusivePercentile(sorted, quarter / 4),
  ),
  'PERCENTRANK.INC': definePercentRank(0, () => 1),
  'PERCENTRANK.EXC': definePercentRank(1, () => 1),

  'RANK.EQ': defineRank(place => place + 1),
  'RANK.AVG': defineRank((place, count) => place + (count + 1) / 2),
} satisfies FunctionFamily

export const rankFunctions = withOlderNames(family, {
  PERCENTILE: 'PERCENTILE.INC',
  QUARTILE: 'QUARTILE.INC',
  PERCENTRANK: 'PERCENTRANK.INC',
  RANK: 'RANK.EQ',
})

/** Formulas that ask for many places, as in =LARGE(A:A,ROW(1:9)), hand the same list over each time. */
const sortedNumbers = new WeakMap<object, Float64Array>()

function sortNumbers(area: Whole<Plain>): Float64Array {
  const known = Array.isArray(area) ? sortedNumbers.get(area) : undefined
  if (known) return known
  const sorted = sortAscending(pickNumberLike([area]))
  if (Array.isArray(area)) sortedNumbers.set(area, sorted)
  return sorted
}

/** The value at a place that counts from 1. */
function defineChoice(getIndex: (place: number, count: number) => number): FormulaFunction {
  return defineFunction({
    args: [values, integer],
    call(area, place) {
      const sorted = sortNumbers(area)
      return sorted[getIndex(place, sorted.length)] ?? errors.num
    },
  })
}

function definePercentile(
  share: typeof number,
  calculate: (sorted: Float64Array, share: number) => number | ErrorValue,
): FormulaFunction {
  return defineFunction({
    args: [values, share],
    call: (area, k) => calculate(sortNumbers(area), k),
  })
}

function getInclusivePercentile(sorted: Float64Array, share: number): number | ErrorValue {
  if (sorted.length === 0 || share < 0 || share > 1) return errors.num
  return interpolate(sorted, share * (sorted.length - 1))
}

function getExclusivePercentile(sorted: Float64Array, share: number): number | ErrorValue {
  const { length: n } = sorted
  if (n === 0) return errors.num
  // A single value is the answer to any share, also to one that is refused for longer lists.
  if (n === 1) return sorted[0]!
  if (share < 1 / (n + 1) || share > 1 - 1 / (n + 1)) return errors.num
  return interpolate(sorted, share * (n + 1) - 1)
}

function interpolate(sorted: Float64Array, place: number): number {
  const before = Math.floor(place)
  const value = sorted[before]!
  const next = sorted[before + 1] ?? value
  return toEffective(value + (place - before) * (next - value))
}

/**
 * The share of the list that lies below a value. With a margin of 1 neither end of the list has a share of 0 or 1. A value
 * that lies between two of the list is interpolated: `countSteps` says how many places apart these are, given how many
 * values equal the lower one.
 */
export function definePercentRank(
  margin: 0 | 1,
  countSteps: (equal: number) => number,
): FormulaFunction {
  return defineFunction({
    args: [values, number, optional(integer)],
    call(area, x, digits = 3) {
      const sorted = sortNumbers(area)
      const { length: n } = sorted
      if (digits < 1 || n === 0) return errors.num
      if (x < sorted[0]! || x > sorted[n - 1]!) return errors.na
      if (n === 1) return 1
      const above = upperBound(sorted, x)
      const below = sorted[above - 1]!
      const next = sorted[above] ?? Number.POSITIVE_INFINITY
      const first = lowerBound(sorted, below)
      const place = first + (countSteps(above - first) * (x - below)) / (next - below)
      const scale = 10 ** Math.min(digits, 15)
      const rank = (place + margin) / (n - 1 + 2 * margin)
      return Math.floor(toEffective(rank * scale)) / scale
    },
  })
}

/** From the greatest value down, unless the order says otherwise. */
function defineRank(getRank: (place: number, count: number) => number): FormulaFunction {
  return defineFunction({
    args: [number, values, optional(number)],
    call(value, area, order = 0) {
      let count = 0
      let before = 0
      for (const one of pickNumberLike([area])) {
        if (one === value) count++
        else if (order === 0 ? one > value : one < value) before++
      }
      return count > 0 ? getRank(before, count) : errors.na
    },
  })
}
