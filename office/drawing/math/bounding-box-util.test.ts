/*
 * Pins down the box operations with small numbers: the source codes of tracked boxes, unions with
 * their change callback, intersections, node placement and the reordering of swapped sides.
 */
import { describe, expect, it } from 'vitest'
import { BoundingBoxUtil } from './bounding-box-util.ts'

const box = (left: number, top: number, right: number, bottom: number) => ({
  left,
  top,
  right,
  bottom,
})

describe('bounding boxes', () => {
  it('know which edge or corner formed each side', () => {
    const upright = BoundingBoxUtil.fromTransform({ width: 10, height: 5 }, null, true)
    // A whole edge is 2 in its own pair of bits: 2, 2 << 2 = 8, 2 << 4 = 32 and 2 << 6 = 128.
    expect(upright).toMatchObject({
      ...box(0, 0, 10, 5),
      ...{ left_source: 2, top_source: 8, right_source: 32, bottom_source: 128, left_pos: null },
    })
    const turned = BoundingBoxUtil.fromTransform({ width: 10, height: 10, deg: 45 }, null, true)
    // Now a corner forms each side and holds 1 for both edges that meet there: 65 is 1 (left) + 64
    // (bottom).
    expect(turned).toMatchObject({
      ...{ left_source: 65, top_source: 5, right_source: 20, bottom_source: 80 },
      top_pos: { x: 0, y: 0 },
    })
    expect(BoundingBoxUtil.recoverSource(5, 'top')).toBe(1)
    expect(BoundingBoxUtil.recoverSource(32, 'right')).toBe(2)
  })

  it('unite', () => {
    const sides: string[] = []
    const union = BoundingBoxUtil.fromBoundingArray([box(0, 0, 10, 10), box(5, -5, 20, 8)], side =>
      sides.push(side),
    )
    expect(union).toEqual(box(0, -5, 20, 10))
    // The first box moves all four infinite sides, the second only top and right.
    expect(sides).toEqual(['left', 'top', 'right', 'bottom', 'top', 'right'])
    expect(BoundingBoxUtil.fromBoundingArray([])).toEqual(
      box(Infinity, Infinity, -Infinity, -Infinity),
    )
  })

  it('intersect, also where they only touch', () => {
    const square = box(0, 0, 10, 10)
    expect(BoundingBoxUtil.getIntersection(square, box(10, 0, 20, 10))).toEqual(box(10, 0, 10, 10))
    expect(BoundingBoxUtil.getIntersection(square, box(11, 0, 20, 10))).toBeNull()
  })

  it('hold floating nodes where their type puts them', () => {
    const node = {
      type: {
        // The mirroring comes from the matrix alone: x from 0 to 10 lands on 50 − x, so the
        // width's sign must not count again.
        getAbsTransform: () => ({ width: -10, height: 5 }),
        getAbsMatrix: () => [-1, 0, 0, 1, 50, 0] as const,
      },
    }
    expect(BoundingBoxUtil.fromNodeArray([node])).toEqual(box(40, 0, 50, 5))
  })

  it('put swapped sides right, with what formed them', () => {
    const swapped = BoundingBoxUtil.calculateSource(box(10, 0, 0, 5))
    expect(BoundingBoxUtil.ensure(swapped)).toMatchObject({
      ...box(0, 0, 10, 5),
      ...{ left_source: 32, right_source: 2, top_source: 8 },
    })
  })
})
