import { transposeMatrix } from '../../../shared/matrix.ts'
import { calc, na, value as valueError } from '../../../syntax/error-values.ts'
import { branch, integer, reference, single } from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { EvalValue, type Matrix, type Scalar } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { LambdaValue } from '../../evaluate/lambda-value.ts'
import { LazyValue } from '../../evaluate/lazy-value.ts'
import { fitsArray } from '../../evaluate/limits.ts'
import { readCells } from './read-cells.ts'

type Visit = (value: EvalValue, row: number, col: number) => Scalar

/** Functions that formulas define, and those that call them for each value of a list. */
export const fileLambdas: FunctionFamily = {
  /** The names of its arguments come first, and what is made of them last. */
  LAMBDA: defineFunction({
    args: [branch],
    repeat: [branch],
    size: 'evaluate',
    isLazy: true,
    call(...parts) {
      const body = parts.pop()
      const names = parts.map(one => (one instanceof LazyValue ? one.name?.toLowerCase() : null))
      const isCallable = body instanceof LazyValue && names.every(one => typeof one === 'string')
      return isCallable ? new LambdaValue(names, body, this.locals) : valueError
    },
  }),

  MAP: defineFunction({
    args: [reference, reference],
    repeat: [reference],
    size: 'evaluate',
    call(...given) {
      const lambda = given.pop()!
      const [first = [], ...others] = given.map(one => readCells(one, this))
      return mapRows(first, (value, row, col) => {
        const beside = others.map(rows => {
          const line = rows[row]
          return EvalValue.fromValue(line && col < line.length ? line[col] : na)
        })
        return callForOne(lambda, [value, ...beside], this)
      })
    },
  }),
  REDUCE: defineFunction({
    args: [reference, reference, reference],
    size: 'evaluate',
    call(start, list, lambda) {
      const values = readCells(list, this).flat()
      return values.reduce<EvalValue>(
        (result, one) => callLambda(lambda, [result, EvalValue.fromValue(one)], this),
        start,
      )
    },
  }),
  SCAN: defineFunction({
    args: [reference, reference, reference],
    size: 'evaluate',
    call(start, list, lambda) {
      let last = start
      return mapRows(readCells(list, this), value => {
        const result = callForOne(lambda, [last, value], this)
        last = EvalValue.fromValue(result)
        return result
      })
    },
  }),

  BYROW: defineForLines(rows => rows),
  BYCOL: defineForLines(transposeMatrix),

  MAKEARRAY: defineFunction({
    args: [single(integer), single(integer), reference],
    size: 'evaluate',
    call(height, width, lambda) {
      if (height < 1 || width < 1 || !fitsArray(height, width)) return valueError
      const rows: Matrix = new Array(height).fill(new Array(width).fill(null))
      return mapRows(rows, (_, row, col) => {
        const place = [row + 1, col + 1].map(EvalValue.fromValue)
        return callForOne(lambda, place, this)
      })
    },
  }),
}

/** One value for each row or column, which stays a row or column. */
function defineForLines(turn: (rows: Matrix) => Matrix): FormulaFunction {
  return defineFunction({
    args: [reference, reference],
    size: 'evaluate',
    call(list, lambda) {
      const lines = turn(readCells(list, this))
      return turn(
        lines.map(line => [callForOne(lambda, [EvalValue.fromValue(turn([line]))], this)]),
      )
    },
  })
}

function mapRows(rows: Matrix, visit: Visit): Matrix {
  return rows.map((line, row) => line.map((one, col) => visit(EvalValue.fromValue(one), row, col)))
}

function callLambda(
  lambda: EvalValue,
  args: readonly EvalValue[],
  context: EvalContext,
): EvalValue {
  if (!(lambda instanceof LambdaValue)) return EvalValue.fromValue(valueError)
  return lambda.call(args, context)
}

/**
 * Calls the function for one element of a list. A result with several values is an error, as lists have no lists in
 * them.
 */
function callForOne(lambda: EvalValue, args: readonly EvalValue[], context: EvalContext): Scalar {
  const rows = readCells(callLambda(lambda, args, context), context)
  return rows.length === 1 && rows[0]!.length === 1 ? (rows[0]![0] ?? 0) : calc
}
