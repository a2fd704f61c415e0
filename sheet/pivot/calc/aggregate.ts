import * as errors from '../../syntax/error-values.ts'
import type { PivotAggregation } from '../values/pivot-kinds.ts'
import type { ColumnTotals } from './column-totals.ts'

/** NaN stands for an error. Where numbers are missing it comes by itself, as 0 / 0. */
type Formula = (totals: ColumnTotals, slice: number) => number

/** Of the distances of all numbers from their average, squared and added up; rounding may bring it below 0. */
const sumSquares: Formula = ({ numberCount, sum, squares, origin }, slice) => {
  const count = numberCount[slice]!
  const distance = sum[slice]! / count - origin
  return Math.max(0, squares[slice]! - count * distance * distance)
}

const formulas: Readonly<Record<PivotAggregation, Formula>> = {
  sum: ({ sum }, slice) => sum[slice]!,
  avg: ({ sum, numberCount }, slice) => sum[slice]! / numberCount[slice]!,
  count: ({ numberCount }, slice) => numberCount[slice]!,
  countA: ({ count }, slice) => count[slice]!,
  max: ({ max, numberCount }, slice) => (numberCount[slice]! > 0 ? max[slice]! : 0),
  min: ({ min, numberCount }, slice) => (numberCount[slice]! > 0 ? min[slice]! : 0),
  product: ({ product, numberCount }, slice) => (numberCount[slice]! > 0 ? product[slice]! : 0),
  var: (totals, slice) => sumSquares(totals, slice) / (totals.numberCount[slice]! - 1),
  varP: (totals, slice) => sumSquares(totals, slice) / totals.numberCount[slice]!,
  stdDev: (totals, slice) => Math.sqrt(formulas.var(totals, slice)),
  stdDevP: (totals, slice) => Math.sqrt(formulas.varP(totals, slice)),
}

export function isAggregation(name: string): name is PivotAggregation {
  return Object.hasOwn(formulas, name)
}

export const divisionError = errors.div0.message

/** Reads the values of slices, or the errors that take their places. Without any values all are 0. */
export function createAggregator(
  totals: ColumnTotals,
  aggregation: string,
): (slice: number) => number | string {
  const formula = isAggregation(aggregation) ? formulas[aggregation] : () => 0
  return slice => {
    const value = totals.count[slice] === 0 ? 0 : formula(totals, slice)
    if (Number.isNaN(value)) return divisionError
    // A product of some hundred numbers may well be too large for any.
    return Number.isFinite(value) ? value : errors.num.message
  }
}
