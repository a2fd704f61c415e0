/*
 * Cuts, picks, flattens and joins arrays for formulas. Arguments become matrices of rows, and the
 * helpers below work on rows alone. What concerns columns is transposed first and, where the
 * result is to keep its shape, transposed back. A result may be an error value instead of a
 * matrix, so a caller checks for that before it transposes again.
 */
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
  whole,
  withErrors,
} from '../../evaluate/argument.ts'
import type { Matrix, Scalar } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { fitsArray } from '../../evaluate/limits.ts'
import { asMatrix, flatten } from '../../evaluate/value-lists.ts'
import { getLargest } from '../statistics/numeric-values.ts'

/** Empty cells stay empty in the result, which shows 0 for them. */
export const listValues = keepNull(whole(withErrors(anything)))
/**
 * Left out, it is undefined, which means no cut in that direction; 0 is a real count, with which
 * TAKE keeps nothing and DROP keeps everything.
 */
const cutCount = optional(single(integer))
const lineNumbers = whole(integer)

/** Lists cut and put together. */
export const fileArrays: FunctionFamily = {
  TAKE: defineCut((lines, count) => (count < 0 ? lines.slice(count) : lines.slice(0, count))),
  DROP: defineCut((lines, count) => (count < 0 ? lines.slice(0, count) : lines.slice(count))),

  CHOOSEROWS: defineFunction({
    args: [listValues, lineNumbers],
    repeat: [lineNumbers],
    size: 'evaluate',
    // Each argument may itself be a list of numbers; together they set the order of the rows, and
    // a number given twice repeats its row.
    call: (array, ...numbers) => chooseLines(asMatrix(array), flatten(numbers)),
  }),
  CHOOSECOLS: defineFunction({
    args: [listValues, lineNumbers],
    repeat: [lineNumbers],
    size: 'evaluate',
    call(array, ...numbers) {
      const chosen = chooseLines(transposeMatrix(asMatrix(array)), flatten(numbers))
      return Array.isArray(chosen) ? transposeMatrix(chosen) : chosen
    },
  }),

  TOCOL: defineLine(list => list.map(one => [one])),
  TOROW: defineLine(list => [list]),

  VSTACK: defineFunction({
    args: [listValues],
    repeat: [listValues],
    size: 'evaluate',
    call: (...arrays) => stack(arrays.map(asMatrix)),
  }),
  HSTACK: defineFunction({
    args: [listValues],
    repeat: [listValues],
    size: 'evaluate',
    call(...arrays) {
      // Since columns are stacked as rows, shorter arrays are filled up at the bottom, not at the
      // right.
      const stacked = stack(arrays.map(one => transposeMatrix(asMatrix(one))))
      return Array.isArray(stacked) ? transposeMatrix(stacked) : stacked
    },
  }),
}

type Lines = readonly (readonly Scalar[])[]

/** `cut` takes or drops so many rows, then so many columns: from the end where the number is negative. */
function defineCut(cut: (lines: Lines, count: number) => Lines): FormulaFunction {
  return defineFunction({
    args: [listValues, cutCount, cutCount],
    size: 'evaluate',
    // For 3 rows of 4 cells, TAKE with 2 and -1 keeps the first two rows, then the last cell of
    // each.
    call(array, rowCount, colCount) {
      const rows = asMatrix<Scalar>(array)
      const high = rowCount === undefined ? rows : cut(rows, rowCount)
      const cols = transposeMatrix(high)
      const wide = colCount === undefined ? high : transposeMatrix(cut(cols, colCount))
      // Covers both a cut that leaves no rows and one that leaves rows without cells.
      return wide[0]?.length ? wide : errors.calc
    },
  })
}

function chooseLines(lines: Lines, numbers: readonly (number | null)[]): Matrix | ErrorValue {
  // Repeated numbers can make the result larger than its source, so its size is checked before it
  // is built.
  if (!fitsArray(numbers.length, lines[0]?.length ?? 0)) return errors.value
  // Numbers count from 1: 3 reads index 2, while -1 goes to `at` unchanged and finds the last
  // line. 0, an empty cell and numbers beyond either end give undefined, and a single one of these
  // fails the whole call.
  const chosen = numbers.map(one => (one ? lines.at(one > 0 ? one - 1 : one) : undefined))
  const isWhole = chosen.every(one => one !== undefined)
  return isWhole ? chosen : errors.value
}

/**
 * All values one after the other. `omitted` tells what is left out: empty cells (1), errors (2) or both (3). A formula's
 * empty text stays.
 */
function defineLine(place: (list: readonly Scalar[]) => Matrix): FormulaFunction {
  return defineFunction({
    args: [listValues, optional(single(integer)), optional(single(boolean))],
    size: 'evaluate',
    call(array, omitted = 0, byCol = false) {
      const rows = asMatrix<Scalar>(array)
      // From the rows 1, 2 and 3, 4 this makes 1, 2, 3, 4, or 1, 3, 2, 4 by column.
      const list = (byCol ? transposeMatrix(rows) : rows).flat()
      const isOmitted = (one: Scalar) =>
        isError(one) ? omitted >= 2 : one === null && omitted % 2 === 1
      const kept = list.filter(one => !isOmitted(one))
      return kept.length > 0 ? place(kept) : errors.calc
    },
  })
}

/** Below each other. What has no value in the shorter rows is #N/A. */
function stack(arrays: readonly Matrix[]): Matrix | ErrorValue {
  // The first row stands for the width of its whole array.
  const width = getLargest(arrays.map(rows => rows[0]?.length ?? 0))
  const height = arrays.reduce((sum, { length }) => sum + length, 0)
  if (!fitsArray(height, width)) return errors.value
  // A row of 3 cells under one of 5 gets two errors at its end.
  return arrays.flatMap(rows =>
    rows.map(row =>
      row.length === width ? row : [...row, ...new Array(width - row.length).fill(errors.na)],
    ),
  )
}
