import { lowerBound } from '../../../shared/sorted-search.ts'
import { type ErrorValue, isError, na, value as valueError } from '../../../syntax/error-values.ts'
import {
  anything,
  boolean,
  filled,
  omittable,
  optional,
  type Plain,
  single,
  type Whole,
  whole,
} from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { asMatrix, flatten } from '../../evaluate/value-lists.ts'
import { sortAscending, sum } from '../statistics/numeric-values.ts'

const values = whole(anything)
const flag = optional(single(boolean))

/** The line that comes nearest to points. */
interface Line {
  readonly slope: number
  readonly start: number
}

export const fileTrends: FunctionFamily = {
  LINEST: defineFunction({
    args: [values, optional(omittable(values)), flag, flag],
    size: 'evaluate',
    call(ys, xs, hasStart = true, wantsMore = false) {
      const line = wantsMore ? refuse(this) : findLine(ys, xs, hasStart, this)
      return isError(line) ? line : [[line.slope, line.start]]
    },
  }),
  TREND: defineFunction({
    args: [values, optional(omittable(values)), optional(omittable(values)), flag],
    size: 'evaluate',
    call(ys, xs, wanted = xs ?? countUp(ys), hasStart = true) {
      const line = findLine(ys, xs, hasStart, this)
      if (isError(line)) return line
      return asMatrix<Plain>(wanted).map(row =>
        row.map(x => (typeof x === 'number' ? line.start + line.slope * x : valueError)),
      )
    },
  }),

  /** How many numbers are in each class, which ends with its limit, and how many are above all. */
  FREQUENCY: defineFunction({
    args: [filled(anything), filled(anything)],
    size: 'evaluate',
    call(data, limits) {
      const ends = pickNumbers(limits)
      const sorted = sortAscending(ends)
      const counts: number[] = new Array(ends.length + 1).fill(0)
      for (const one of pickNumbers(data)) counts[lowerBound(sorted, one)]! += 1
      const above = counts.pop()!
      // Of several classes with one limit, the first has all.
      const taken = new Set<number>()
      const inOrder = ends.map(end => {
        if (taken.has(end)) return 0
        taken.add(end)
        return counts[lowerBound(sorted, end)]!
      })
      return [...inOrder, above].map(count => [count])
    },
  }),
}

function pickNumbers(area: Whole<Plain>): number[] {
  return flatten<Plain>([area]).filter(one => typeof one === 'number')
}

function findLine(
  ys: Whole<Plain>,
  xs: Whole<Plain> | undefined,
  hasStart: boolean,
  context: EvalContext,
): Line | ErrorValue {
  const above = flatten<Plain>([ys])
  const along = flatten<Plain>([xs ?? countUp(ys)])
  // Points that have several places each lie around no line, but a plane.
  if (above.length !== along.length) return refuse(context)
  const points = above.flatMap((y, at) => {
    const x = along[at]
    return typeof x === 'number' && typeof y === 'number' ? [{ x, y }] : []
  })
  if (points.length === 0) return na
  const middle = (side: 'x' | 'y') =>
    hasStart ? sum(points.map(one => one[side])) / points.length : 0
  const [x, y] = [middle('x'), middle('y')]
  const spread = sum(points.map(one => (one.x - x) ** 2))
  const slope = spread === 0 ? 0 : sum(points.map(one => (one.x - x) * (one.y - y))) / spread
  return { slope, start: y - slope * x }
}

/** Other programs know the answer, and may have stored it. */
function refuse(context: EvalContext): ErrorValue {
  context.markBeyondEngine()
  return valueError
}

/** 1, 2, 3 and so on, in the shape of the values. */
function countUp(ys: Whole<Plain>): Whole<Plain> {
  let count = 0
  return asMatrix<Plain>(ys).map(row => row.map(() => ++count))
}
