/*
 * Gives a list of values another shape, either broken into lines of a given length or enlarged to
 * a given height and width. Wrapping first builds rows, and a function handed in then leaves them
 * as they are or turns them into columns. Both ways check the size of the result against the
 * limits before they build its array.
 */
import { transposeMatrix } from '../../../shared/matrix.ts'
import * as errors from '../../../syntax/error-values.ts'
import { anything, integer, optional, single, withErrors } from '../../evaluate/argument.ts'
import type { Matrix, Scalar } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { fitsArray } from '../../evaluate/limits.ts'
import { asMatrix, flatten } from '../../evaluate/value-lists.ts'
import { listValues } from './arrays.ts'

const filling = optional(withErrors(single(anything)))
const size = optional(single(integer))

/** Lists in another shape, where places that stay free are #N/A or a given value. */
export const fileShapes: FunctionFamily = {
  WRAPROWS: defineWrapping(rows => rows),
  WRAPCOLS: defineWrapping(transposeMatrix),

  EXPAND: defineFunction({
    args: [listValues, size, size, filling],
    size: 'evaluate',
    // A height or width left out is that of the list. A smaller one is an error, as values would
    // get lost.
    call(list, height, width, free = errors.na) {
      const rows = asMatrix<Scalar>(list)
      const ownWidth = rows[0]?.length ?? 0
      const [high, wide] = [height ?? rows.length, width ?? ownWidth]
      if (high < rows.length || wide < ownWidth || !fitsArray(high, wide)) return errors.value
      return Array.from({ length: high }, (_, row) =>
        Array.from({ length: wide }, (_, col) =>
          row < rows.length && col < ownWidth ? rows[row]![col] : free,
        ),
      )
    },
  }),
}

/** Breaks a single row or column into rows of so many values, or into columns. */
function defineWrapping(turn: (rows: Matrix) => Matrix): FormulaFunction {
  return defineFunction({
    args: [listValues, single(integer), filling],
    size: 'evaluate',
    call(list, length, free = errors.na) {
      const rows = asMatrix<Scalar>(list)
      if (rows.length > 1 && rows[0]!.length > 1) return errors.value
      // Has to come before the division below, where a length of 0 would make the count infinite.
      if (length < 1) return errors.num
      const line = flatten<Scalar>([rows])
      // A line that fits into one row stays as it is.
      const width = Math.min(length, line.length)
      const count = Math.ceil(line.length / width)
      if (!fitsArray(count, width)) return errors.value
      const wrapped = Array.from({ length: count }, (_, row) =>
        Array.from({ length: width }, (_, col) => {
          // With a width of 2, row 1 and column 1 are place 1 * 2 + 1 = 3.
          const at = row * width + col
          return at < line.length ? line[at] : free
        }),
      )
      // For 1 to 5 and a length of 2, the rows 1 2, 3 4 and 5 #N/A become 1 3 5 and 2 4 #N/A as
      // columns.
      return turn(wrapped)
    },
  })
}
