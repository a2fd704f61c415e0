import { transposeMatrix } from '../../../shared/matrix.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  boolean,
  omittable,
  optional,
  type Plain,
  single,
  type Whole,
  whole,
} from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { Matrix, Scalar } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { asMatrix, flatten } from '../../evaluate/value-lists.ts'
import { type FittedLine, fitLine, type Series } from './fit-line.ts'

const values = whole(anything)
const flag = optional(single(boolean))

/** Lines through points, or curves that are lines on a logarithmic scale */
export const fileTrends: FunctionFamily = {
  LINEST: defineLine(false),
  LOGEST: defineLine(true),
  TREND: defineTrend(false),
  GROWTH: defineTrend(true),
}

/**
 * A row with the slopes, that of the last series first, and the value where all series are 0: its start. Where the formula
 * `wantsMore`, four rows follow that say how well the line fits. Without a start of its own (`hasStart`), the line goes
 * through 0.
 */
function defineLine(isCurve: boolean): FormulaFunction {
  const write = (one: number) => (isCurve ? Math.exp(one) : one)
  return defineFunction({
    args: [values, optional(omittable(values)), flag, flag],
    size: 'evaluate',
    call(ys, xs, hasStart = true, wantsMore = false) {
      const line = findLine(ys, xs, hasStart, isCurve, this)
      if (isError(line)) return line
      const { slopes, start, slopeErrors, startError, missed, explained, freedom, deviation } = line
      const numbers = [...slopes.toReversed(), start].map(write)
      if (!wantsMore) return [numbers]
      // The last rows have two numbers each, and #N/A in all other columns.
      const fill = (pair: readonly Scalar[]) => numbers.map((_, at) => pair[at] ?? errors.na)
      const rSquared = explained / (explained + missed)
      const fStatistic = missed === 0 ? errors.num : explained / slopes.length / (missed / freedom)
      return [
        numbers,
        [...slopeErrors.toReversed(), hasStart ? startError : errors.na],
        fill([rSquared, deviation]),
        fill([fStatistic, freedom]),
        fill([explained, missed]),
      ]
    },
  })
}

/** What the line says for other points. */
function defineTrend(isCurve: boolean): FormulaFunction {
  return defineFunction({
    args: [values, optional(omittable(values)), optional(omittable(values)), flag],
    size: 'evaluate',
    call(ys, xs, wanted = xs ?? countUp(ys), hasStart = true) {
      const line = findLine(ys, xs, hasStart, isCurve, this)
      if (isError(line)) return line
      const getValue = (point: readonly Plain[]) => {
        if (!point.every(one => typeof one === 'number')) return errors.value
        const value = point.reduce((sum, x, at) => sum + x * line.slopes[at]!, line.start)
        return isCurve ? Math.exp(value) : value
      }
      const rows = asMatrix<Plain>(wanted)
      if (line.slopes.length === 1) return rows.map(row => row.map(x => getValue([x])))
      const isAcross = asMatrix(ys).length === 1
      const points = isAcross ? transposeMatrix(rows) : rows
      if (points[0]?.length !== line.slopes.length) return errors.value
      const results = points.map(point => [getValue(point)])
      return isAcross ? transposeMatrix(results) : results
    },
  })
}

/** Undefined `xs` count up from 1. Points with anything but numbers are left out. */
function findLine(
  ys: Whole<Plain>,
  xs: Whole<Plain> | undefined,
  hasStart: boolean,
  isCurve: boolean,
  context: EvalContext,
): FittedLine | ErrorValue {
  const heights = flatten<Plain>([ys])
  const series = asMatrix(xs ?? countUp(ys))
  // A range beyond the end of its sheet has no rows.
  if (heights.length === 0) return errors.na
  if (series.length === 0) return errors.value
  const lists = listSeries(asMatrix(ys), series)
  if (lists.some(({ length }) => length !== heights.length)) return errors.value
  const points = heights
    .map((_, at) => at)
    .filter(at => [heights, ...lists].every(list => typeof list[at] === 'number'))
  if (points.length === 0) return errors.na
  const pick = (list: readonly Plain[]) => points.map(at => list[at] as number)
  const picked = pick(heights)
  if (isCurve && picked.some(one => one <= 0)) return errors.num
  // Each series is compared with those before it, and again for the errors.
  context.budget.spend(points.length * lists.length ** 2 + lists.length ** 3)
  return fitLine(isCurve ? picked.map(Math.log) : picked, lists.map(pick) as Series, hasStart)
}

/**
 * The series on which the values depend. For values in a column, each column of `xs` is one, and for values in a row each
 * row. All `xs` are a single series where they have the shape of the values, where they stand in one row or column and are
 * as many, and where the values fill several rows and columns.
 */
function listSeries(ys: Matrix, xs: Matrix): readonly (readonly Plain[])[] {
  const isAlike = xs.length === ys.length && xs[0]!.length === ys[0]!.length
  if (isAlike || (ys.length > 1 && ys[0]!.length > 1)) return [flatten<Plain>([xs as Whole<Plain>])]
  const isLine = xs.length === 1 || xs[0]!.length === 1
  const length = Math.max(ys.length, ys[0]!.length)
  if (isLine && xs.length * xs[0]!.length === length) return [flatten<Plain>([xs as Whole<Plain>])]
  return (ys.length === 1 ? xs : transposeMatrix(xs)) as readonly (readonly Plain[])[]
}

/** 1, 2, 3 and so on, in the shape of the values. */
function countUp(ys: Whole<Plain>): Whole<Plain> {
  let count = 0
  return asMatrix<Plain>(ys).map(row => row.map(() => ++count))
}
