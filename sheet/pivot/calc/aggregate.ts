import type { PivotAggregation } from '../values/pivot-kinds.ts'

/** What is known of the values of one column in some records. */
export interface Statistic {
  /** all but the missing ones */
  readonly count: number
  readonly numberCount: number
  readonly sum: number
  /** of the squares */
  readonly squares: number
  readonly product: number
  readonly max: number
  readonly min: number
}

const divisionError = '#DIV/0!'

type Formula = (statistic: Statistic) => number | typeof divisionError

const sampleVariance: Formula = ({ numberCount: n, sum, squares }) => {
  if (n < 2) return divisionError
  const average = sum / n
  // What is lost in the last digits may bring it below 0.
  return Math.max(0, squares / (n - 1) - (average * average * n) / (n - 1))
}

const variance: Formula = ({ numberCount: n, sum, squares }) =>
  n < 1 ? divisionError : Math.max(0, squares / n - (sum / n) ** 2)

const rootOf =
  (formula: Formula): Formula =>
  statistic => {
    const value = formula(statistic)
    return typeof value === 'number' ? Math.sqrt(value) : value
  }

const formulas: Readonly<Record<PivotAggregation, Formula>> = {
  sum: ({ sum }) => sum,
  avg: ({ sum, numberCount }) => (numberCount > 0 ? sum / numberCount : divisionError),
  count: ({ numberCount }) => numberCount,
  countA: ({ count }) => count,
  max: ({ max, numberCount }) => (numberCount > 0 ? max : 0),
  min: ({ min, numberCount }) => (numberCount > 0 ? min : 0),
  product: ({ product, numberCount }) => (numberCount > 0 ? product : 0),
  var: sampleVariance,
  varP: variance,
  stdDev: rootOf(sampleVariance),
  stdDevP: rootOf(variance),
}

/** The value, or the error that takes its place. Without any values all are 0. */
export function aggregate(statistic: Statistic | null, aggregation: string): number | string {
  if (!statistic || statistic.count === 0 || !Object.hasOwn(formulas, aggregation)) return 0
  return formulas[aggregation as PivotAggregation](statistic)
}
