/*
 * Wraps a matrix array in an object whose changing methods return the object itself, so that calls
 * can be chained. The factories of `matrix-util.ts` make the array for each elementary step, and
 * `#append` or `#prepend` multiplies it in from the right or the left. Every change puts a new
 * array into `matrix` and leaves the old one as it was, which is what lets copies share an array.
 */
import { mapped } from '#common/matrix.ts'
import { ensureDeg, toDegrees, toRadians } from './angles.ts'
import {
  createFlip,
  createRotate,
  createScale,
  createSkewY,
  createTranslate,
  type MatrixArray,
  multiply2,
  reverse,
  toMatrixStr,
} from './matrix-util.ts'
import type { Point } from './point.ts'

/** A point with a direction in degrees, clockwise from the x axis. */
export interface DirectedPoint extends Point {
  /**
   * Any angle will do as input; `applyDirected` brings it into range first and gives its result in
   * range too.
   */
  readonly ang: number
}

/** A factor, or true for mirrored and false for not. */
type Flip = number | boolean

/**
 * A number passes through as it is, since `createFlip` takes its sign: -1 mirrors, 1 doesn't and 0
 * collapses the axis.
 */
function flipFactor(flip: Flip): number {
  if (typeof flip === 'number') return flip
  return flip ? -1 : 1
}

/**
 * With `fy` left out, both axes are treated alike: `flip(true)` mirrors x and y.
 */
const flipMatrix = (fx: Flip, fy: Flip = fx, cx = 0, cy = 0) =>
  createFlip(flipFactor(fx), flipFactor(fy), cx, cy)

/**
 * An affine matrix that chained calls change; `MatrixUtil` does the same with plain arrays. `translate`, `rotate` and
 * their like act before what the matrix already does (in the object's own coordinates), `prepend…` after it.
 */
export class Matrix {
  /**
   * Keeps the given array itself, which therefore mustn't be written to afterwards.
   */
  constructor(public matrix: MatrixArray) {}

  static from(a: number, b: number, c: number, d: number, e: number, f: number): Matrix {
    return new Matrix([a, b, c, d, e, f])
  }

  static create(): Matrix {
    return new Matrix([1, 0, 0, 1, 0, 0])
  }

  static createTranslate(tx?: number, ty?: number): Matrix {
    return new Matrix(createTranslate(tx, ty))
  }

  static createRotate(deg: number, cx?: number, cy?: number): Matrix {
    return new Matrix(createRotate(deg, cx, cy))
  }

  /**
   * Arguments left out reach the factory as undefined and take its defaults, so `createScale(2)`
   * scales both axes by 2.
   */
  static createScale(sx: number, sy?: number, cx?: number, cy?: number): Matrix {
    return new Matrix(createScale(sx, sy, cx, cy))
  }

  static createFlip(fx: Flip, fy?: Flip, cx?: number, cy?: number): Matrix {
    return new Matrix(flipMatrix(fx, fy, cx, cy))
  }

  static createSkewY(deg: number, cx?: number): Matrix {
    return new Matrix(createSkewY(deg, cx))
  }

  static applyTranslate(p: Point, dx: number, dy: number): Point {
    return { x: p.x + dx, y: p.y + dy }
  }

  static applyRotate(p: Point, deg: number, cx?: number, cy?: number): Point {
    return Matrix.createRotate(deg, cx, cy).apply(p)
  }

  static applyScale(p: Point, sx: number, sy?: number, cx?: number, cy?: number): Point {
    return Matrix.createScale(sx, sy, cx, cy).apply(p)
  }

  static applyFlip(p: Point, fx: Flip, fy?: Flip, cx?: number, cy?: number): Point {
    return Matrix.createFlip(fx, fy, cx, cy).apply(p)
  }

  static applySkewY(p: Point, deg: number, cx?: number): Point {
    return Matrix.createSkewY(deg, cx).apply(p)
  }

  apply(point: Point): Point {
    return mapped(this.matrix, point)
  }

  /** Maps a direction: the matrix's move plays no part. */
  applyWithoutTranslate({ x, y }: Point): Point {
    const [a, b, c, d] = this.matrix
    return { x: a * x + c * y, y: b * x + d * y }
  }

  /**
   * Maps the point and a second one 100 units ahead, then measures the angle between the images;
   * the move cancels out in the difference. Mirroring x takes 45 degrees to 135. Where the matrix
   * collapses both onto one point, the angle comes out as 0.
   */
  applyDirected(p: DirectedPoint): DirectedPoint {
    const angle = toRadians(ensureDeg(p.ang))
    const { x, y } = this.apply(p)
    // Any point in that direction will do.
    const ahead = this.apply({ x: p.x + 100 * Math.cos(angle), y: p.y + 100 * Math.sin(angle) })
    return { x, y, ang: ensureDeg(toDegrees(Math.atan2(ahead.y - y, ahead.x - x))) }
  }

  /** A matrix that can't be inverted becomes all NaN. */
  inverse(): this {
    const [a, b, c, d] = this.matrix
    // Only a determinant of exactly 0 is caught, for which `reverse` would give a mixture of
    // infinite and NaN entries.
    const singular = a * d - b * c === 0
    this.matrix = singular ? [NaN, NaN, NaN, NaN, NaN, NaN] : reverse(this.matrix)
    return this
  }

  /**
   * The matrices are appended in turn, giving this·m1·m2, so the last one acts on a point first.
   */
  multiply(...others: readonly Matrix[]): this {
    for (const { matrix } of others) this.#append(matrix)
    return this
  }

  /** Puts m1·m2·…·mn before this matrix. */
  preMultiply(...others: readonly Matrix[]): this {
    // Going backwards keeps the order given: m2 is put in front first, then m1 in front of that,
    // which makes m1·m2·this.
    for (const { matrix } of [...others].reverse()) this.#prepend(matrix)
    return this
  }

  translate(tx?: number, ty?: number): this {
    return this.#append(createTranslate(tx, ty))
  }

  /**
   * The centre counts in the object's own coordinates, before the existing matrix acts; for
   * `prependRotate` it counts in those that the matrix maps to.
   */
  rotate(deg: number, cx?: number, cy?: number): this {
    return this.#append(createRotate(deg, cx, cy))
  }

  scale(sx: number, sy?: number, cx?: number, cy?: number): this {
    return this.#append(createScale(sx, sy, cx, cy))
  }

  flip(fx: Flip, fy?: Flip, cx?: number, cy?: number): this {
    return this.#append(flipMatrix(fx, fy, cx, cy))
  }

  skewY(deg: number, cx?: number): this {
    return this.#append(createSkewY(deg, cx))
  }

  prependTranslate(tx?: number, ty?: number): this {
    return this.#prepend(createTranslate(tx, ty))
  }

  prependRotate(deg: number, cx?: number, cy?: number): this {
    return this.#prepend(createRotate(deg, cx, cy))
  }

  prependScale(sx: number, sy?: number, cx?: number, cy?: number): this {
    return this.#prepend(createScale(sx, sy, cx, cy))
  }

  prependFlip(fx: Flip, fy?: Flip, cx?: number, cy?: number): this {
    return this.#prepend(flipMatrix(fx, fy, cx, cy))
  }

  prependSkewY(deg: number, cx?: number): this {
    return this.#prepend(createSkewY(deg, cx))
  }

  /**
   * Both objects hold the same array until one of them changes and gets a new one.
   */
  copy(): Matrix {
    return new Matrix(this.matrix)
  }

  toString(): string {
    return toMatrixStr(this.matrix)
  }

  /**
   * `multiply2` applies its second argument first, so `other` acts on a point before the present
   * matrix does.
   */
  #append(other: MatrixArray): this {
    this.matrix = multiply2(this.matrix, other)
    return this
  }

  #prepend(other: MatrixArray): this {
    this.matrix = multiply2(other, this.matrix)
    return this
  }
}
