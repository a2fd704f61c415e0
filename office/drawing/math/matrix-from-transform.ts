import { Matrix } from './matrix.ts'
import { MatrixUtil } from './matrix-util.ts'
import type { TransformRecord } from './transform-record.ts'

/** A new matrix on every call, which the caller may change. */
export function matrixFromTransform(transform: TransformRecord): Matrix {
  return new Matrix(MatrixUtil.fromTransform(transform))
}
