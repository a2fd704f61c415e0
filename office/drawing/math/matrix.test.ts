/*
 * Checks the chained `Matrix` class by mapping sample points and comparing the coordinates, which
 * pins down the order in which combined steps act. It also covers inverses, text output and
 * directions, and the matrix that `MatrixUtil` makes from a transform record.
 */
import { describe, expect, it } from 'vitest'
import { Matrix } from './matrix.ts'
import { MatrixUtil } from './matrix-util.ts'

describe('matrices', () => {
  // Each matrix maps (1, 1). With translate before scale in the chain, the scale acts first: 1 · 2
  // + 10 = 12. The other way round, it is (1 + 10) · 2 = 22.
  it.each([
    ['translate, scale', Matrix.create().translate(10, 0).scale(2), { x: 12, y: 2 }],
    ['scale, translate', Matrix.create().scale(2).translate(10, 0), { x: 22, y: 2 }],
    ['scale, prependTranslate', Matrix.create().scale(2).prependTranslate(10, 0), { x: 12, y: 2 }],
    ['scale about a point', Matrix.createScale(2, 3, 10, 10), { x: -8, y: -17 }],
    ['mirror about x = 5', Matrix.createFlip(true, false, 5, 0), { x: 9, y: 1 }],
    ['collapse', Matrix.createFlip(0), { x: 0, y: 0 }],
    ['shear', Matrix.createSkewY(45, 10), { x: 1, y: -8 }],
    ['quarter turn clockwise', Matrix.createRotate(90), { x: -1, y: 1 }],
  ])('%s', (_name, matrix, mapped) => {
    // Sines and cosines round, so a quarter turn doesn't give whole numbers exactly.
    const { x, y } = matrix.apply({ x: 1, y: 1 })
    expect(x).toBeCloseTo(mapped.x)
    expect(y).toBeCloseTo(mapped.y)
  })

  it('multiply from either side', () => {
    const [move, double] = [Matrix.createTranslate(10, 0), Matrix.createScale(2)]
    expect(move.copy().multiply(double).apply({ x: 1, y: 1 })).toEqual({ x: 12, y: 2 })
    // `double` acts twice and `move` last: 1 · 2 · 2 + 10 = 14.
    expect(double.copy().preMultiply(move, double).apply({ x: 1, y: 1 })).toEqual({ x: 14, y: 4 })
  })

  it('have an inverse, or none', () => {
    const matrix = Matrix.create().translate(3, 4).rotate(30).scale(2, 5)
    const { x, y } = matrix
      .copy()
      .inverse()
      .apply(matrix.apply({ x: 7, y: 8 }))
    expect([x, y]).toEqual([expect.closeTo(7), expect.closeTo(8)])
    expect(Matrix.createScale(0).inverse().matrix).toEqual(Array(6).fill(NaN))
  })

  it('write themselves as SVG has them', () => {
    expect(String(Matrix.create())).toBe('matrix(1,0,0,1,0,0)')
  })

  it('map directions', () => {
    expect(Matrix.create().applyDirected({ x: 0, y: 0, ang: -90 }).ang).toBe(270)
    // Mirroring x turns 45 degrees into 180 - 45 = 135.
    expect(Matrix.createFlip(-1, 1).applyDirected({ x: 2, y: 0, ang: 45 })).toEqual({
      x: -2,
      y: 0,
      ang: expect.closeTo(135),
    })
  })

  it('place the box of a transform record', () => {
    const record = { left: 10, top: 20, width: -50, height: 30, deg: 0, skewY: 0 }
    // (50, 30) is the far corner of the record's own box; mirrored, x becomes 10 - 50 = -40.
    const mapped = MatrixUtil.apply({ x: 50, y: 30 }, MatrixUtil.fromTransform(record))
    expect(mapped).toEqual({ x: -40, y: 50 })
    expect(MatrixUtil.fromTransform(null)).toBeNull()
  })
})
