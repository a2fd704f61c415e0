import { ensureDeg, toDegrees, toRadians } from './angles.ts'
import { type KnownMatrix, type MatrixArray, MatrixUtil } from './matrix-util.ts'
import { distance, type Point } from './point.ts'
import {
  copyTransform,
  createDefault,
  type PartialTransform,
  type TransformRecord,
} from './transform-record.ts'

const { apply, applyNoTranslate, fromTransform, multiply2, reverse } = MatrixUtil

type Optional<T> = T | null | undefined

const zero: Point = { x: 0, y: 0 }

/** The direction from `from` to `to` in degrees, clockwise from straight up; nothing when they are one point. */
function bearing(from: Point, to: Point): number | undefined {
  const x = to.x - from.x
  const y = to.y - from.y
  return x === 0 && y === 0 ? undefined : toDegrees(Math.atan2(y, x)) + 90
}

/**
 * Sets rotation and shear from the images of the object's own axes. The rotation comes from the y
 * axis alone: an object mirrored vertically reads as turned by 180 degrees with a negative width.
 */
export function setDegSkewFromPos<T extends TransformRecord>(
  record: T,
  xAxis: Point,
  yAxis: Point,
  origin = zero,
): T {
  const alongX = bearing(origin, xAxis)
  const alongY = bearing(origin, yAxis)
  // An axis without length counts as at a right angle to the other. Unturned, x points at 90 degrees and y at 180.
  const x = alongX ?? (alongY === undefined ? 90 : alongY - 90)
  const y = alongY ?? x + 90
  let between = ensureDeg(y - x)
  if (between > 180) {
    between -= 180
    record.width = -record.width
  }
  record.deg = ensureDeg(y + 180)
  record.skewY = 90 - between
  return record
}

/** Sets the place to where the matrix takes the point (x, y). */
export function mergeMove<T extends TransformRecord>(
  out: T,
  matrix: MatrixArray,
  x: number,
  y: number,
): T {
  const moved = apply({ x, y }, matrix)
  out.left = moved.x
  out.top = moved.y
  return out
}

/** Sets the size to that of `b`, or of `a` where `b` has none. */
export function mergeResize<T extends TransformRecord>(
  out: T,
  a: PartialTransform,
  b: PartialTransform,
): T {
  out.width = Math.abs(b.width ?? a.width ?? 0)
  out.height = Math.abs(b.height ?? a.height ?? 0)
  return out
}

/** Sets rotation and shear to those of the matrix. */
export function mergeRotateSkew<T extends TransformRecord>(out: T, matrix: MatrixArray): T {
  const xAxis = applyNoTranslate({ x: 1, y: 0 }, matrix)
  const yAxis = applyNoTranslate({ x: 0, y: 1 }, matrix)
  return setDegSkewFromPos(out, xAxis, yAxis)
}

/** The record of an object that the matrix places, with the size of `b`, or of `a` where `b` has none. */
function fromFrame(matrix: MatrixArray, a: PartialTransform, b: PartialTransform): TransformRecord {
  const out = mergeResize(mergeMove(createDefault(), matrix, 0, 0), a, b)
  return mergeRotateSkew(out, matrix)
}

/** Where a child of `parent` lies in what the parent lies in. The child's own record counts from the parent. */
export function merge(
  parent: Optional<PartialTransform>,
  child: Optional<PartialTransform>,
  parentMatrix?: KnownMatrix,
  childMatrix?: KnownMatrix,
): TransformRecord {
  if (!parent || !child) return copyTransform(child ?? parent) as TransformRecord
  const matrix = multiply2(
    parentMatrix ?? fromTransform(parent),
    childMatrix ?? fromTransform(child),
  )
  return fromFrame(matrix, parent, child)
}

/** The reverse of `merge`: the record that an object needs in `parent` to lie at this place outside of it. */
export function split(
  parent: Optional<PartialTransform>,
  absolute: Optional<PartialTransform>,
  parentMatrix?: KnownMatrix,
  absoluteMatrix?: KnownMatrix,
): TransformRecord {
  if (!absolute) return createDefault()
  if (!parent) return copyTransform(absolute) as TransformRecord
  const matrix = multiply2(
    reverse(parentMatrix ?? fromTransform(parent)),
    absoluteMatrix ?? fromTransform(absolute),
  )
  return fromFrame(matrix, parent, absolute)
}

/** The record after a further transformation of its surroundings. */
export function applyMatrix(
  matrix: MatrixArray,
  record: PartialTransform,
  recordMatrix?: KnownMatrix,
): TransformRecord {
  const whole = multiply2(matrix, recordMatrix ?? fromTransform(record))
  const origin = apply({ x: 0, y: 0 }, whole)
  const xEnd = apply({ x: Math.abs(record.width ?? 0), y: 0 }, whole)
  const yEnd = apply({ x: 0, y: Math.abs(record.height ?? 0) }, whole)
  const result: TransformRecord = {
    left: origin.x,
    top: origin.y,
    width: distance(xEnd, origin),
    height: distance(yEnd, origin),
    deg: 0,
    skewY: 0,
  }
  setDegSkewFromPos(result, xEnd, yEnd, origin)
  // The sheared x axis is longer than the object is wide.
  result.width *= Math.cos(toRadians(result.skewY))
  return result
}
