import { type Coord, offsetCoord } from '../../../range/coord.ts'
import * as errors from '../../../syntax/error-values.ts'
import { branch, integer, reference, single } from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { EvalValue, type Matrix, type Scalar } from '../../evaluate/eval-value.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { LambdaValue } from '../../evaluate/lambda-value.ts'
import { LazyValue } from '../../evaluate/lazy-value.ts'
import { fitsArray } from '../../evaluate/limits.ts'
import { RefValue } from '../../evaluate/ref-value.ts'
import { readRows } from '../cell-area.ts'
import { getCorners, withCorners } from '../lookup/reference-corners.ts'

type Visit = (row: number, col: number) => Scalar

/** Functions that formulas define, and those that call them for each value of a list. */
export const fileLambdas: FunctionFamily = {
  /** The names of its arguments come first, and what is made of them last, as in LAMBDA(x, y, x + y). */
  LAMBDA: defineFunction({
    args: [branch],
    repeat: [branch],
    size: 'evaluate',
    isLazy: true,
    call(...parts) {
      const body = parts.pop()
      const names = parts.map(one => (one instanceof LazyValue ? one.name?.toLowerCase() : null))
      const isCallable = body instanceof LazyValue && names.every(one => typeof one === 'string')
      return isCallable ? new LambdaValue(names, body, this.evaluation.names.locals) : errors.value
    },
  }),

  /** The first list says how many results there are: where another is shorter it gives #N/A, and what it has beyond is left out. */
  MAP: defineFunction({
    args: [reference, reference],
    repeat: [reference],
    size: 'evaluate',
    call(...given) {
      const lambda = given.pop()!
      const lists = given.map(one => splitCells(one, this))
      return mapRows(lists[0]?.rows ?? [], (row, col) => {
        const values = lists.map(({ rows, getPart }) =>
          col < (rows[row]?.length ?? 0) ? getPart({ row, col }) : EvalValue.fromValue(errors.na),
        )
        return callForOne(lambda, values, this)
      })
    },
  }),
  REDUCE: defineFunction({
    args: [reference, reference, reference],
    size: 'evaluate',
    call(start, list, lambda) {
      const { rows, getPart } = splitCells(list, this)
      let result = start
      for (const [row, line] of rows.entries()) {
        for (const col of line.keys()) {
          result = callLambda(lambda, [result, getPart({ row, col })], this)
        }
      }
      return result
    },
  }),
  SCAN: defineFunction({
    args: [reference, reference, reference],
    size: 'evaluate',
    call(start, list, lambda) {
      let last = start
      const { rows, getPart } = splitCells(list, this)
      return mapRows(rows, (row, col) => {
        const result = callForOne(lambda, [last, getPart({ row, col })], this)
        last = EvalValue.fromValue(result)
        return result
      })
    },
  }),

  BYROW: defineFunction({
    args: [reference, reference],
    size: 'evaluate',
    call(list, lambda) {
      const { rows, getPart } = splitCells(list, this)
      return rows.map(({ length }, row) => {
        return [callForOne(lambda, [getPart({ row, col: 0 }, { row, col: length - 1 })], this)]
      })
    },
  }),
  BYCOL: defineFunction({
    args: [reference, reference],
    size: 'evaluate',
    call(list, lambda) {
      const { rows, getPart } = splitCells(list, this)
      const lastRow = rows.length - 1
      const cols = Array.from(rows[0] ?? [], (_, col) => col)
      return [
        cols.map(col =>
          callForOne(lambda, [getPart({ row: 0, col }, { row: lastRow, col })], this),
        ),
      ]
    },
  }),

  MAKEARRAY: defineFunction({
    args: [single(integer), single(integer), reference],
    size: 'evaluate',
    call(height, width, lambda) {
      if (height < 1 || width < 1 || !fitsArray(height, width)) return errors.value
      const rows: Matrix = new Array(height).fill(new Array(width).fill(null))
      return mapRows(rows, (row, col) => {
        const place = [row + 1, col + 1].map(EvalValue.fromValue)
        return callForOne(lambda, place, this)
      })
    },
  }),
}

interface SplitCells {
  readonly rows: Matrix
  /** The cells from one place to another, which count from the list's corner */
  getPart(from: Coord, to?: Coord): EvalValue
}

/** Parts of a range are handed on as references: SUM leaves out a text in a cell, but fails for the text by itself. */
function splitCells(list: EvalValue, context: EvalContext): SplitCells {
  const rows = readRows(list, context)
  const corner = list instanceof RefValue ? getCorners(list, context)?.from : undefined
  if (list instanceof RefValue && corner) {
    return {
      rows,
      getPart: (from, to = from) =>
        withCorners(list, offsetCoord(corner, from), offsetCoord(corner, to)),
    }
  }
  return {
    rows,
    getPart(from, to = from) {
      if (from === to) return EvalValue.fromValue(rows[from.row]![from.col])
      return EvalValue.fromValue(
        rows.slice(from.row, to.row + 1).map(line => line.slice(from.col, to.col + 1)),
      )
    },
  }
}

function mapRows(rows: Matrix, visit: Visit): Matrix {
  return rows.map((line, row) => line.map((_, col) => visit(row, col)))
}

function callLambda(
  lambda: EvalValue,
  args: readonly EvalValue[],
  context: EvalContext,
): EvalValue {
  if (!(lambda instanceof LambdaValue)) return EvalValue.fromValue(errors.value)
  return lambda.call(args, context)
}

/**
 * Calls the function for one element of a list. A result with several values is an error, as lists have no lists in
 * them.
 */
function callForOne(lambda: EvalValue, args: readonly EvalValue[], context: EvalContext): Scalar {
  const rows = readRows(callLambda(lambda, args, context), context)
  return rows.length === 1 && rows[0]!.length === 1 ? (rows[0]![0] ?? 0) : errors.calc
}
