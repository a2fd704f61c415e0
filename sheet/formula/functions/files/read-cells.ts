import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { EvalValue, Matrix, Scalar } from '../../evaluate/eval-value.ts'
import { keepNullReading } from '../../evaluate/reading-options.ts'
import { asMatrix } from '../../evaluate/value-lists.ts'

/** The rows of a range or a list. Empty cells are null. */
export function readCells(source: EvalValue, context: EvalContext): Matrix {
  return asMatrix(source.resolve(context, keepNullReading) as Scalar | Matrix)
}
