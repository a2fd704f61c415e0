/*
 * Computes products, determinants and inverses on plain arrays of numbers. Both MDETERM and
 * MINVERSE rest on solve, which works out the two results together, and each takes the one it
 * needs. Shapes and contents are checked first, then the work is charged to the budget, and only
 * then do the long loops run.
 */
import { transposeMatrix } from '../../../shared/matrix.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import { anything, integer, single, type Whole, whole } from '../../evaluate/argument.ts'
import type { Matrix, Scalar } from '../../evaluate/eval-value.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { fitsArray } from '../../evaluate/limits.ts'
import { asMatrix } from '../../evaluate/value-lists.ts'
import type { WorkBudget } from '../../evaluate/work-budget.ts'

const values = whole(anything)

export const fileMatrices: FunctionFamily = {
  MMULT: defineFunction({
    args: [values, values],
    size: 'evaluate',
    call(left, right) {
      return multiply(asMatrix(left), asMatrix(right), this.budget)
    },
  }),
  MDETERM: defineFunction({
    args: [values],
    call(matrix) {
      const solved = solve(matrix, this.budget)
      return isError(solved) ? solved : solved.determinant
    },
  }),
  MINVERSE: defineFunction({
    args: [values],
    size: 'evaluate',
    call(matrix) {
      const solved = solve(matrix, this.budget)
      if (isError(solved)) return solved
      // A matrix such as {1,2;2,4} has no inverse and gives #NUM! here, while MDETERM answers 0
      // for it.
      return solved.determinant === 0 ? errors.num : solved.inverse
    },
  }),
  MUNIT: defineFunction({
    args: [single(integer)],
    size: 'evaluate',
    // The limit is checked before the array is built.
    call: size => (size >= 1 && fitsArray(size, size) ? createUnit(size) : errors.value),
  }),
}

/** Rows by columns, as matrices are multiplied. */
function multiply(left: Matrix, right: Matrix, budget: WorkBudget): Matrix | ErrorValue {
  const width = right[0]?.length ?? 0
  const isNumeric = isOfNumbers(left) && isOfNumbers(right)
  // The left matrix needs as many columns as the right one has rows: 2 by 3 times 3 by 2 gives 2
  // by 2.
  if (!isNumeric || left[0]?.length !== right.length || !fitsArray(left.length, width)) {
    return errors.value
  }
  budget.spend(left.length * width * right.length)
  const cols = transposeMatrix(right) as readonly (readonly number[])[]
  // {1,2;3,4} times {5;6} gives 1*5+2*6 = 17 and 3*5+4*6 = 39.
  return left.map(row =>
    cols.map(col => col.reduce((sum, one, at) => sum + one * (row[at] as number), 0)),
  )
}

function isOfNumbers(matrix: Matrix): boolean {
  // One text or null is enough to refuse the whole matrix.
  return matrix.every(row => row.every(one => typeof one === 'number'))
}

function createUnit(size: number): number[][] {
  return Array.from({ length: size }, (_, row) =>
    Array.from({ length: size }, (_, col) => Number(row === col)),
  )
}

/**
 * Gauss-Jordan elimination: the steps that turn the matrix into the unit matrix turn that into the inverse. With a determinant of 0
 * the inverse is unfinished, and of no use.
 */
function solve(
  given: Whole<unknown>,
  budget: WorkBudget,
): { readonly determinant: number; readonly inverse: number[][] } | ErrorValue {
  const matrix = asMatrix(given as Whole<Scalar>)
  const size = matrix.length
  if (!isOfNumbers(matrix) || matrix[0]?.length !== size) return errors.value
  budget.spend(size ** 3)
  const rows = matrix.map(row => [...(row as readonly number[])])
  const inverse = createUnit(size)
  let determinant = 1
  for (let at = 0; at < size; at++) {
    // The largest pivot loses the fewest digits.
    let best = at
    for (let row = at + 1; row < size; row++) {
      if (Math.abs(rows[row]![at]!) > Math.abs(rows[best]![at]!)) best = row
    }
    const pivot = rows[best]![at]!
    // The determinant is the product of the pivots, and each swap of two rows turns its sign.
    // {0,1;1,0} swaps once and has pivots of 1, which makes -1.
    determinant *= best === at ? pivot : -pivot
    // If even the largest candidate is 0, no row can clear this column. Leaving here also avoids
    // the division by 0 below.
    if (pivot === 0) return { determinant: 0, inverse }
    for (const side of [rows, inverse]) {
      // The pivot's row is kept before its place is overwritten, as both rows may be the same one.
      const line = side[best]!
      side[best] = side[at]!
      side[at] = line.map(one => one / pivot)
    }
    for (let row = 0; row < size; row++) {
      // The factor is read before either side changes, because the first pass clears this element
      // and the inverse needs the same factor.
      const factor = rows[row]![at]!
      // The pivot's row would wipe itself out, as its own factor is 1 by now.
      if (row === at || factor === 0) continue
      for (const side of [rows, inverse]) {
        const line = side[at]!
        side[row] = side[row]!.map((one, col) => one - factor * line[col]!)
      }
    }
  }
  return { determinant, inverse }
}
