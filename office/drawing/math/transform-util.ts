import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { isNear } from '#office/model/values/numbers.ts'
import { add, addFlip, addRotate, addScale, addSkewY, addTranslate } from './add-transforms.ts'
import { ensureDeg, ensureSkew } from './angles.ts'
import type { BoundingBox } from './bounding-box.ts'
import { compareCoords, compareShape, compareSize, getTrueDeg } from './compare-transforms.ts'
import {
  createImageCenter,
  fromImageTransform,
  type PartialSize,
  toImageTransform,
} from './image-transforms.ts'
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
import {
  flip,
  flipCenter,
  getBottomRightPos,
  getCenterPos,
  getTopLeftPos,
  rotate,
  rotateCenter,
  scale,
  scaleCenter,
  skewY,
} from './turn-transforms.ts'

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

/** A scaling along the axes of the frame that `matrix` stands for. */
function getScaleAppliedMatrix({ x, y }: Point, matrix: MatrixArray): MatrixArray {
  return MatrixUtil.multiply(matrix, MatrixUtil.createScale(x, y), MatrixUtil.reverse(matrix))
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

  getMatrix: MatrixUtil.fromTransform,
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
