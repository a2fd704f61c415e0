import type { Size } from '#common/size.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { isNear } from '#office/model/values/numbers.ts'
import { ensureDeg, ensureSkew } from './angles.ts'
import type { BoundingBox } from './bounding-box.ts'
import { type KnownMatrix, type MatrixArray, MatrixUtil } from './matrix-util.ts'
import type { Point } from './point.ts'
import {
  applyMatrix,
  merge,
  mergeMove,
  mergeResize,
  mergeRotateSkew,
  setDegSkewFromPos,
  split,
} from './transform-frames.ts'
import {
  assignFields,
  copyTransform,
  createDefault,
  createImageDefault,
  type PartialTransform,
  type TransformRecord,
  transformFields,
} from './transform-record.ts'

const { apply, createFlip, createRotate, createScale, createSkewY, fromTransform } = MatrixUtil

type PartialSize = Partial<Size>

/** In the order in which documents store them. */
function toAttrs(defaults: PartialTransform, fallback: TransformRecord): AttrMap {
  const attrs: Record<string, AttrSpec> = {}
  for (const field of [...transformFields].reverse())
    attrs[field] = new AttrSpec({ default: defaults[field] ?? fallback[field] })
  return attrs
}

function fromValues(record: TransformRecord, values: readonly number[]): TransformRecord {
  for (const [index, value] of values.slice(0, transformFields.length).entries())
    record[transformFields[index]!] = value
  return record
}

/** A picture of this size in the middle of its frame, not scaled. */
function createImageCenter(frame: PartialSize, image: PartialSize): TransformRecord {
  const width = frame.width ? (image.width ?? 0) / frame.width : 0
  const height = frame.height ? (image.height ?? 0) / frame.height : 0
  return { left: (1 - width) / 2, top: (1 - height) / 2, width, height, deg: 0, skewY: 0 }
}

const compareCoords = (a: PartialTransform, b: PartialTransform): boolean =>
  a === b || (isNear(a.left, b.left) && isNear(a.top, b.top))

const sameSize = (a: PartialTransform, b: PartialTransform) =>
  isNear(a.width, b.width) && isNear(a.height, b.height)

const mirroredSize = (a: PartialTransform, b: PartialTransform) =>
  isNear(-(a.width ?? NaN), b.width) && isNear(-(a.height ?? NaN), b.height)

function compareSize(a: PartialTransform, b: PartialTransform, strict = false): boolean {
  return a === b || sameSize(a, b) || (!strict && mirroredSize(a, b))
}

/** Unless strict, a half turn with both axes mirrored is the same shape. */
function compareShape(a: PartialTransform, b: PartialTransform, strict = false): boolean {
  if (a === b) return true
  if (!isNear(a.skewY, b.skewY)) return false
  if (isNear(a.deg, b.deg) && sameSize(a, b)) return true
  return !strict && isNear(ensureDeg((a.deg ?? NaN) + 180), b.deg) && mirroredSize(a, b)
}

/** The rotation as it is seen: an object upside down is turned by a further 180 degrees, and so is one without height. */
function getTrueDeg({ deg = 0, height = 0 }: PartialTransform): number {
  return height > 0 ? deg : ensureDeg(deg + 180)
}

function addTranslate<T extends TransformRecord>(record: T, dx = 0, dy = 0): T {
  record.left += dx
  record.top += dy
  return record
}

/** Sets the size, with the signs that the old one had; what had no size isn't mirrored. */
function addScale<T extends TransformRecord>(record: T, width?: number, height?: number): T {
  if (width != null) record.width = width * (Math.sign(record.width) || 1)
  if (height != null) record.height = height * (Math.sign(record.height) || 1)
  return record
}

function addFlip<T extends TransformRecord>(record: T, fx?: number, fy?: number): T {
  if (fx != null) record.width *= Math.sign(fx)
  if (fy != null) record.height *= Math.sign(fy)
  return record
}

function addRotate<T extends TransformRecord>(record: T, deg = 0): T {
  if (deg) record.deg = ensureDeg(record.deg + deg)
  return record
}

function addSkewY<T extends TransformRecord>(record: T, deg = 0): T {
  if (deg) record.skewY = ensureSkew(record.skewY + deg)
  return record
}

/** Moved and turned by the delta, but with the size that it names, not one that is larger by so much. */
function add(
  base: TransformRecord | null | undefined,
  delta: PartialTransform | null | undefined,
): TransformRecord {
  if (!base || !delta) return copyTransform(base ?? delta) as TransformRecord
  const sum = copyTransform(base)
  addTranslate(sum, delta.left, delta.top)
  addScale(sum, delta.width, delta.height)
  addRotate(sum, delta.deg)
  return addSkewY(sum, delta.skewY)
}

/** The point at this share of the object's own width and height, as it lies on the page. */
function placed(record: PartialTransform, matrix: KnownMatrix, share: number): Point {
  const own = {
    x: Math.abs(record.width ?? 0) * share,
    y: Math.abs(record.height ?? 0) * share,
  }
  return apply(own, matrix ?? fromTransform(record))
}

const getTopLeftPos = (record: PartialTransform, matrix?: KnownMatrix) => placed(record, matrix, 0)
const getCenterPos = (record: PartialTransform, matrix?: KnownMatrix) => placed(record, matrix, 0.5)
const getBottomRightPos = (record: PartialTransform, matrix?: KnownMatrix) =>
  placed(record, matrix, 1)

function rotate(record: PartialTransform, matrix: KnownMatrix, deg: number, cx = 0, cy = 0) {
  return applyMatrix(createRotate(deg, cx, cy), record, matrix)
}

function scale(record: PartialTransform, matrix: KnownMatrix, sx: number, sy = sx, cx = 0, cy = 0) {
  return applyMatrix(createScale(sx, sy, cx, cy), record, matrix)
}

function flip(record: PartialTransform, matrix: KnownMatrix, fx: number, fy = fx, cx = 0, cy = 0) {
  return applyMatrix(createFlip(fx, fy, cx, cy), record, matrix)
}

function skewY(record: PartialTransform, matrix: KnownMatrix, deg: number, cx = 0) {
  return applyMatrix(createSkewY(deg, cx), record, matrix)
}

function rotateCenter(record: PartialTransform, matrix: KnownMatrix, deg: number) {
  const { x, y } = getCenterPos(record, matrix)
  return rotate(record, matrix, deg, x, y)
}

function scaleCenter(record: PartialTransform, matrix: KnownMatrix, sx: number, sy = sx) {
  const { x, y } = getCenterPos(record, matrix)
  return scale(record, matrix, sx, sy, x, y)
}

function flipCenter(record: PartialTransform, matrix: KnownMatrix, fx: number, fy = fx) {
  const { x, y } = getCenterPos(record, matrix)
  return flip(record, matrix, fx, fy, x, y)
}

/** A scaling along the axes of the frame that `matrix` stands for. */
function getScaleAppliedMatrix({ x, y }: Point, matrix: MatrixArray): MatrixArray {
  return MatrixUtil.multiply(matrix, createScale(x, y), MatrixUtil.reverse(matrix))
}

function getScale(from: PartialSize, to: PartialSize): Point {
  return {
    x: to.width != null && from.width ? Math.abs(to.width / from.width) : 1,
    y: to.height != null && from.height ? Math.abs(to.height / from.height) : 1,
  }
}

/** A line without rotation: its direction lies in the signs and sizes of width and height. */
function fixDegForLine(
  record: TransformRecord,
  matrix?: KnownMatrix,
  copyFirst = true,
): TransformRecord {
  const from = getTopLeftPos(record, matrix)
  const to = getBottomRightPos(record, matrix)
  return Object.assign(copyFirst ? { ...record } : record, {
    left: from.x,
    top: from.y,
    width: to.x - from.x,
    height: to.y - from.y,
    deg: 0,
    skewY: 0,
  })
}

/** From fractions of the frame to the frame's units; `toImageTransform` goes back, which takes a frame with a size. */
function fromImageTransform(frame: PartialSize, image: TransformRecord): TransformRecord {
  const width = Math.abs(frame.width ?? 0)
  const height = Math.abs(frame.height ?? 0)
  return copyTransform(image, {
    left: image.left * width,
    top: image.top * height,
    width: image.width * width,
    height: image.height * height,
  })
}

function toImageTransform(frame: PartialSize, absolute: TransformRecord): TransformRecord {
  const width = Math.abs(frame.width ?? 0)
  const height = Math.abs(frame.height ?? 0)
  return copyTransform(absolute, {
    left: absolute.left / width,
    top: absolute.top / height,
    width: absolute.width / width,
    height: absolute.height / height,
  })
}

/**
 * Operations on transform records. They give new records, `add` and `merge` as well; only `addTranslate`, `mergeMove` and
 * their like, `setDegSkewFromPos`, and `fixDegForLine` without `copyFirst` change the one that they are given. Wherever a
 * record's matrix can be passed along, it saves computing it again. `compare…` tells whether two are equal, not their order.
 */
export const TransformUtil = {
  prop_list: transformFields,
  createDefault,
  createImageDefault,
  createImageCenter,
  createFilled: (record?: PartialTransform) => assignFields(createDefault(), record),
  createImageFilled: (record?: PartialTransform) => assignFields(createImageDefault(), record),
  createFilledFromArray: (values: readonly number[]) => fromValues(createDefault(), values),
  createImageFilledFromArray: (values: readonly number[]) =>
    fromValues(createImageDefault(), values),
  copy: copyTransform,

  /** What a node type says of a `transform` attribute. */
  getAttrs: (defaults: PartialTransform = {}) => toAttrs(defaults, createDefault()),
  getImageAttrs: (defaults: PartialTransform = {}) => toAttrs(defaults, createImageDefault()),

  compareCoords,
  compareSize,
  compareShape,
  compareDeg: (a: PartialTransform, b: PartialTransform): boolean =>
    a === b || isNear(getTrueDeg(a), getTrueDeg(b)),
  compare: (a: PartialTransform, b: PartialTransform, strict = false): boolean =>
    compareCoords(a, b) && compareShape(a, b, strict),

  add,
  addTranslate,
  addScale,
  addFlip,
  addRotate,
  addSkewY,
  merge,
  split,
  mergeMove,
  mergeResize,
  mergeRotateSkew,
  setDegSkewFromPos,
  applyMatrix,

  translate: (record: TransformRecord, dx: number, dy: number) =>
    addTranslate(copyTransform(record), dx, dy),
  rotate,
  rotateCenter,
  scale,
  scaleCenter,
  flip,
  flipCenter,
  skewY,
  skewYCenter: (record: PartialTransform, matrix: KnownMatrix, deg: number) =>
    skewY(record, matrix, deg, getCenterPos(record, matrix).x),
  getScaleAppliedMatrix,

  getCenterPos,
  getTopLeftPos,
  getBottomRightPos,
  getScale,
  getTrueDeg,
  ensureDeg,
  ensureSkew,
  fixDegForLine,
  fromImageTransform,
  toImageTransform,

  getMatrix: fromTransform,
  matrixToStr: MatrixUtil.toMatrixStr,
  getMatrixStr: MatrixUtil.transformToMatrixStr,
  fromBoundingBox: ({ left, top, right, bottom }: BoundingBox): TransformRecord => ({
    left,
    top,
    width: right - left,
    height: bottom - top,
    deg: 0,
    skewY: 0,
  }),
}
