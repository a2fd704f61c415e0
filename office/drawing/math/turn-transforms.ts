/*
 * Turns, scales, mirrors and skews a drawn object's transform record, and finds the points of the
 * object that such changes pivot on. Each plain change builds one matrix and hands it to
 * `applyMatrix` with the record and the matrix already known for it. The centre variants first ask
 * where the object's middle lies on the page, then call the plain variant with that point as the
 * pivot.
 */
import { type KnownMatrix, MatrixUtil } from './matrix-util.ts'
import type { Point } from './point.ts'
import { applyMatrix } from './transform-frames.ts'
import type { PartialTransform } from './transform-record.ts'

const { apply, createFlip, createRotate, createScale, createSkewY, fromTransform } = MatrixUtil

/** The point at this share of the object's own width and height, as it lies on the page. */
function placed(record: PartialTransform, matrix: KnownMatrix, share: number): Point {
  // A missing size counts as 0, and of a negative one only the amount is used. A record 200 wide
  // and -100 high has its centre at 100, 50 before the matrix places it.
  const own = {
    x: Math.abs(record.width ?? 0) * share,
    y: Math.abs(record.height ?? 0) * share,
  }
  return apply(own, matrix ?? fromTransform(record))
}

export const getTopLeftPos = (record: PartialTransform, matrix?: KnownMatrix) =>
  placed(record, matrix, 0)
export const getCenterPos = (record: PartialTransform, matrix?: KnownMatrix) =>
  placed(record, matrix, 0.5)
export const getBottomRightPos = (record: PartialTransform, matrix?: KnownMatrix) =>
  placed(record, matrix, 1)

export function rotate(record: PartialTransform, matrix: KnownMatrix, deg: number, cx = 0, cy = 0) {
  return applyMatrix(createRotate(deg, cx, cy), record, matrix)
}

export function scale(
  record: PartialTransform,
  matrix: KnownMatrix,
  sx: number,
  sy = sx,
  cx = 0,
  cy = 0,
) {
  return applyMatrix(createScale(sx, sy, cx, cy), record, matrix)
}

export function flip(
  record: PartialTransform,
  matrix: KnownMatrix,
  fx: number,
  fy = fx,
  cx = 0,
  cy = 0,
) {
  return applyMatrix(createFlip(fx, fy, cx, cy), record, matrix)
}

export function skewY(record: PartialTransform, matrix: KnownMatrix, deg: number, cx = 0) {
  return applyMatrix(createSkewY(deg, cx), record, matrix)
}

export function rotateCenter(record: PartialTransform, matrix: KnownMatrix, deg: number) {
  // The pivot has to come from the same matrix that `rotate` gets, or the object would shift as it
  // turns.
  const { x, y } = getCenterPos(record, matrix)
  return rotate(record, matrix, deg, x, y)
}

export function scaleCenter(record: PartialTransform, matrix: KnownMatrix, sx: number, sy = sx) {
  const { x, y } = getCenterPos(record, matrix)
  return scale(record, matrix, sx, sy, x, y)
}

export function flipCenter(record: PartialTransform, matrix: KnownMatrix, fx: number, fy = fx) {
  const { x, y } = getCenterPos(record, matrix)
  return flip(record, matrix, fx, fy, x, y)
}
