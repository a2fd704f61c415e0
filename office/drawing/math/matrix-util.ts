import { combined, type Matrix } from '#common/matrix.ts'
import { toRadians } from './angles.ts'
import type { MutablePoint } from './point.ts'
import type { TransformRecord } from './transform-record.ts'

/**
 * [a, b, c, d, e, f]: a point (x, y) maps to (a·x + c·y + e, b·x + d·y + f). y grows downwards, so a
 * positive angle turns clockwise. Never written to in place: matrices may share one array.
 */
export type MatrixArray = Matrix

/** The matrix of a record that is passed along, where the caller has it: it is worked out otherwise. */
export type KnownMatrix = MatrixArray | null | undefined

export function createTranslate(tx = 0, ty = 0): MatrixArray {
  return [1, 0, 0, 1, tx, ty]
}

export function createRotate(deg: number, cx = 0, cy = 0): MatrixArray {
  const sin = Math.sin(toRadians(deg))
  const cos = Math.cos(toRadians(deg))
  return [cos, sin, -sin, cos, -cx * cos + cy * sin + cx, -cx * sin - cy * cos + cy]
}

export function createScale(sx: number, sy = sx, cx = 0, cy = 0): MatrixArray {
  return [sx, 0, 0, sy, cx * (1 - sx), cy * (1 - sy)]
}

/** Only the signs count; a factor 0 collapses its axis. */
export function createFlip(fx: number, fy = fx, cx = 0, cy = 0): MatrixArray {
  return createScale(Math.sign(fx), Math.sign(fy), cx, cy)
}

/** Shears vertically; the line x = cx stays. */
export function createSkewY(deg: number, cx = 0): MatrixArray {
  const tan = Math.tan(toRadians(deg))
  return [1, tan, 0, 1, 0, -cx * tan]
}

/** The matrix that applies the second one first: `combined`, by the name that apps know. */
export const multiply2: (a: MatrixArray, b: MatrixArray) => MatrixArray = combined

function multiply(first: MatrixArray, ...rest: readonly MatrixArray[]): MatrixArray {
  return rest.reduce(multiply2, first)
}

/** A singular matrix gives numbers that aren't finite. */
export function reverse([a, b, c, d, e, f]: MatrixArray): MatrixArray {
  const det = a * d - b * c
  return [d / det, -b / det, -c / det, a / det, (c * f - d * e) / det, (b * e - a * f) / det]
}

function apply<P extends MutablePoint>(point: P, m: MatrixArray): P {
  const { x, y } = point
  point.x = m[0] * x + m[2] * y + m[4]
  point.y = m[1] * x + m[3] * y + m[5]
  return point
}

function applyNoTranslate<P extends MutablePoint>(point: P, m: MatrixArray): P {
  const { x, y } = point
  point.x = m[0] * x + m[2] * y
  point.y = m[1] * x + m[3] * y
  return point
}

function applyTranslate<P extends MutablePoint>(point: P, dx: number, dy: number): P {
  point.x += dx
  point.y += dy
  return point
}

type ElementaryArguments<F> = F extends (...args: infer A) => MatrixArray ? A : never

const appliesTo =
  <F extends (...args: never[]) => MatrixArray>(create: F) =>
  <P extends MutablePoint>(point: P, ...args: ElementaryArguments<F>): P =>
    apply(point, create(...args))

const appends =
  <F extends (...args: never[]) => MatrixArray>(create: F) =>
  (m: MatrixArray, ...args: ElementaryArguments<F>): MatrixArray =>
    multiply2(m, create(...args))

const prepends =
  <F extends (...args: never[]) => MatrixArray>(create: F) =>
  (m: MatrixArray, ...args: ElementaryArguments<F>): MatrixArray =>
    multiply2(create(...args), m)

/**
 * Maps the record's own box [0, |width|] × [0, |height|] to the page: mirrored where a size is
 * negative, sheared, rotated about its origin, then moved.
 */
function fromTransform(transform: Partial<TransformRecord>): MatrixArray
function fromTransform(transform: Partial<TransformRecord> | null | undefined): MatrixArray | null
function fromTransform(transform: Partial<TransformRecord> | null | undefined): MatrixArray | null {
  if (!transform) return null
  const { left, top, width, height, deg = 0, skewY = 0 } = transform
  const sin = Math.sin(toRadians(deg))
  const cos = Math.cos(toRadians(deg))
  const tan = Math.tan(toRadians(skewY))
  const flipX = width ? Math.sign(width) : 1
  const flipY = height ? Math.sign(height) : 1
  return [
    flipX * (cos - sin * tan),
    flipX * (sin + cos * tan),
    -flipY * sin,
    flipY * cos,
    left || 0,
    top || 0,
  ]
}

/** The value of an SVG or CSS `transform`. */
export function toMatrixStr(m: MatrixArray): string {
  return `matrix(${m.join(',')})`
}

/**
 * Affine matrices as plain arrays. Operations on a point change the point that they are given;
 * `rotate`, `scale` and their like act before what the matrix already does, `prepend…` after it.
 */
export const MatrixUtil = {
  createDefault: (): MatrixArray => [1, 0, 0, 1, 0, 0],
  createTranslate,
  createRotate,
  createScale,
  createFlip,
  createSkewY,

  apply,
  applyNoTranslate,
  applyTranslate,
  applyRotate: appliesTo(createRotate),
  applyScale: appliesTo(createScale),
  applyFlip: appliesTo(createFlip),
  applySkewY: appliesTo(createSkewY),

  reverse,
  multiply2,
  multiply,
  translate: appends(createTranslate),
  rotate: appends(createRotate),
  scale: appends(createScale),
  flip: appends(createFlip),
  skewY: appends(createSkewY),
  prependTranslate: prepends(createTranslate),
  prependRotate: prepends(createRotate),
  prependScale: prepends(createScale),
  prependFlip: prepends(createFlip),
  prependSkewY: prepends(createSkewY),

  fromTransform,
  toMatrixStr,
  transformToMatrixStr: (transform: Partial<TransformRecord>): string =>
    toMatrixStr(fromTransform(transform)),
}
