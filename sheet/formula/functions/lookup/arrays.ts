/*
 * Sorts, filters, deduplicates, transposes and flattens arrays. Arguments are first brought to
 * rows by `toRows`, which ensures at least one cell. Functions that work on either rows or columns
 * then pass a `byCol` flag to shared helpers, which turn the array or cut its rows accordingly.
 * Sorting and the search for duplicates report their work to the budget of the evaluation context.
 */
import type { Size } from '#common/size.ts'
import { transposeMatrix } from '../../../shared/matrix.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  boolean,
  integer,
  keepNull,
  optional,
  single,
  type Whole,
  whole,
  withErrors,
} from '../../evaluate/argument.ts'
import { toBoolean } from '../../evaluate/converters.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { Matrix, Scalar } from '../../evaluate/eval-value.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { fitsArray } from '../../evaluate/limits.ts'
import { findRepeated, measureList } from '../../evaluate/matrix.ts'
import { asMatrix, flatten, mapValues } from '../../evaluate/value-lists.ts'
import type { WorkBudget } from '../../evaluate/work-budget.ts'
import { getSortOrder } from './sort-order.ts'

const values = whole(withErrors(anything))
/**
 * Sorting needs to tell an empty cell from an empty text, since empty cells go last whatever the
 * direction.
 */
const sortable = keepNull(values)
const order = optional(single(integer))
const oneCell: Size = { height: 1, width: 1 }

export const arrayFunctions: FunctionFamily = {
  SORT: defineFunction({
    args: [sortable, order, order, optional(single(boolean))],
    size: 'evaluate',
    call(array, index = 1, direction = 1, byCol = false) {
      const rows = toRows(array)
      // Columns are sorted by what stands in one row, and rows by one column.
      const keys = byCol ? rows : transposeMatrix(rows)
      // `index` counts from 1 up to the number of keys. {3;1;2} has one column, so index 2 gives
      // #VALUE!.
      if (index < 1 || index > keys.length || !isDirection(direction)) return errors.value
      return sortLines(rows, byCol, [[keys[index - 1]!, direction]], this)
    },
  }),
  SORTBY: defineFunction({
    args: [sortable, sortable, order],
    repeat: [sortable, order],
    size: 'evaluate',
    call(array, ...pairs) {
      const rows = toRows(array)
      const shape = toRows(pairs[0] as Whole<Scalar>)
      // The first key decides for all whether rows or columns move. If it fits both ways, as a
      // single cell does, rows are sorted.
      const byCol = !isColumnOf(rows, shape)
      if (byCol && !isRowOf(rows, shape)) return errors.value
      const keys: SortKey[] = []
      for (let at = 0; at < pairs.length; at += 2) {
        const by = toRows(pairs[at] as Whole<Scalar>)
        // A direction that is left out means ascending.
        const direction = (pairs[at + 1] as number | undefined) ?? 1
        // Later keys need the shape of the first, so that there is a value for each line: C1:C2
        // after B1:B3 gives #VALUE!.
        const isAlike = by.length === shape.length && by[0]!.length === shape[0]!.length
        if (!isAlike || !isDirection(direction)) return errors.value
        keys.push([by.flat(), direction])
      }
      return sortLines(rows, byCol, keys, this)
    },
  }),

  FILTER: defineFunction({
    args: [values, whole(anything), optional(values)],
    size: 'evaluate',
    call(array, include, otherwise = errors.calc) {
      const rows = toRows(array)
      const tests = toRows(include)
      const byCol = isRowOf(rows, tests)
      if (!byCol && !isColumnOf(rows, tests)) return errors.value
      // One test that can't be read as a logical value makes the whole result an error. An empty
      // cell among the tests does so too, with #VALUE!.
      const isKept = byCol ? mapValues<unknown, boolean>(tests[0]!, toBoolean) : readTests(tests)
      if (isError(isKept)) return isKept
      // There is no array without cells, so when nothing is kept the third argument steps in, or
      // #CALC! without one.
      return isKept.includes(true) ? keepLines(rows, byCol, isKept) : (otherwise as Matrix)
    },
  }),
  UNIQUE: defineFunction({
    args: [values, optional(single(boolean)), optional(single(boolean))],
    size: 'evaluate',
    call(array, byCol = false, exactlyOnce = false) {
      const rows = toRows(array)
      const isKept = findUnique(rows, byCol, exactlyOnce, this.budget)
      return isKept.includes(true) ? keepLines(rows, byCol, isKept) : errors.calc
    },
  }),

  TRANSPOSE: defineFunction({
    args: [values],
    size: 'evaluate',
    call: array => transposeMatrix(toRows(array)),
  }),
  FLATTEN: defineFunction({
    args: [values],
    repeat: [values],
    size: 'evaluate',
    call(...arrays) {
      const sizes = arrays.map(one => (Array.isArray(one) ? measureList(one) : oneCell))
      const count = sizes.reduce((sum, { height, width }) => sum + height * width, 0)
      // The cells are counted before the list is built, so a result too long for an array ends as
      // #NUM! without that work.
      return fitsArray(count, 1) ? flatten<Scalar>(arrays).map(one => [one]) : errors.num
    },
  }),
}

/** What lines, which are rows or columns, are sorted by: a value for each line, and 1 for ascending or -1 for descending. */
type SortKey = readonly [values: readonly Scalar[], direction: number]

/**
 * Moves whole lines by one or more keys, of which an earlier one outranks the later ones. Each key
 * needs a value for every line.
 */
function sortLines(
  rows: Matrix,
  byCol: boolean,
  keys: readonly SortKey[],
  context: EvalContext,
): Matrix {
  const { budget } = context
  const lines = byCol ? transposeMatrix(rows) : rows
  const places = getSortOrder(
    {
      itemCount: lines.length,
      keyCount: keys.length,
      getKey: (item, key) => keys[key]![0][item],
      isAscending: key => keys[key]![1] === 1,
      onCompare: () => budget.pass(),
    },
    context.getLocale().getCollator(),
  )
  const sorted = new Array<readonly Scalar[]>(lines.length)
  // `places` tells where each line goes, not which line comes next. For {3;1;2} it is 2, 0, 1, so
  // the first line lands at index 2.
  for (const [at, place] of places.entries()) sorted[place] = lines[at]!
  return byCol ? transposeMatrix(sorted) : sorted
}

/** From `repeated` on all rows are the same, so one test stands for them. */
function readTests(tests: Matrix): boolean[] | ErrorValue {
  const isKept: boolean[] = new Array(tests.length)
  const repeated = findRepeated(tests)
  // If five tests are alike from index 2 on, this reads the first three, and `fill` copies the
  // third to the last two. That saves work for tests on a long range.
  for (let at = 0; at <= repeated; at++) {
    const test = toBoolean(tests[at]![0])
    if (isError(test)) return test
    isKept[at] = test
  }
  return isKept.fill(isKept[repeated]!, repeated + 1)
}

/**
 * `isKept` has an entry for each column with `byCol`, and for each row otherwise. The order of
 * what is kept doesn't change.
 */
function keepLines(rows: Matrix, byCol: boolean, isKept: readonly boolean[]): Matrix {
  if (!byCol) return rows.filter((_, at) => isKept[at])
  return rows.map(row => row.filter((_, at) => isKept[at]))
}

/** Which rows or columns to keep. They are alike when all their values are, letter case included. */
function findUnique(
  rows: Matrix,
  byCol: boolean,
  exactlyOnce: boolean,
  budget: WorkBudget,
): boolean[] {
  const lines = byCol ? transposeMatrix(rows) : rows
  const ids = new Map<Scalar, number>()
  budget.watch()
  // Each line becomes a text of value numbers. By column, {1,2,1;3,4,3} gives "0,1", "2,3" and
  // "0,1", so the third column repeats the first. Joining the values themselves would mix up 1
  // with "1", and texts that contain commas.
  const keys = lines.map(line => {
    budget.pass(line.length)
    return line
      .map(value => {
        if (!ids.has(value)) ids.set(value, ids.size)
        return ids.get(value)
      })
      .join()
  })
  const counts = new Map<string, number>()
  const isFirst = keys.map(key => {
    const count = counts.get(key) ?? 0
    counts.set(key, count + 1)
    return count === 0
  })
  // This must wait until all lines are counted. For {1;1;2} the counts are 2 and 1, so only the 2
  // is kept, while `isFirst` keeps one 1 as well.
  return exactlyOnce ? keys.map(key => counts.get(key) === 1) : isFirst
}

/** A range beyond the end of its sheet has no rows. It is one empty cell then. */
function toRows<Value extends Scalar>(array: Whole<Value>): readonly (readonly (Value | '')[])[] {
  const rows = asMatrix(array)
  // The callers read `rows[0]` without a check and rely on this.
  return rows[0]?.length ? rows : [['']]
}

/**
 * One value for each row, so that whole rows are sorted or kept.
 */
function isColumnOf(rows: Matrix, by: Matrix): boolean {
  return by.length === rows.length && by[0]!.length === 1
}

/**
 * One value for each column, so that whole columns are sorted or kept.
 */
function isRowOf(rows: Matrix, by: Matrix): boolean {
  return by.length === 1 && by[0]!.length === rows[0]!.length
}

function isDirection(direction: number): boolean {
  return direction === 1 || direction === -1
}
