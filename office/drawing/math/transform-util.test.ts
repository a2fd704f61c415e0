/*
 * Exercises `TransformUtil` on small records whose results can be worked out by hand. The cases
 * cover merging a child into its parent and splitting it off, changes about the centre,
 * comparison, angle ranges, pictures in frames and attribute defaults.
 */
import { describe, expect, it } from 'vitest'
import type { PartialTransform, TransformRecord } from './transform-record.ts'
import { TransformUtil } from './transform-util.ts'

const at = (
  left: number,
  top: number,
  width: number,
  height: number,
  deg = 0,
  skewY = 0,
): TransformRecord => ({ left, top, width, height, deg, skewY })

/**
 * Allows for rounding in each number while the set of fields must still match.
 */
const near = (record: PartialTransform) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, expect.closeTo(value, 6)]))

const group = at(100, 50, 200, 100)

describe('transform records', () => {
  // In the turned group, a quarter turn takes (10, 20) to (-20, 10), and adding (100, 50) gives
  // (80, 60). A vertical mirroring comes out as a negative width with a half turn, because
  // rotation is read from the y axis.
  it.each([
    ['a plain child', group, at(10, 20, 30, 40), at(110, 70, 30, 40)],
    ['a child mirrored vertically', group, at(0, 0, 30, -40), at(100, 50, -30, 40, 180)],
    ['a turned group', at(100, 50, 200, 100, 90), at(10, 20, 30, 40, 15), at(80, 60, 30, 40, 105)],
    ['a mirrored group', at(100, 50, -200, 100), at(10, 20, 30, 40, 30), at(90, 70, -30, 40, 330)],
  ])('merge %s and split it off again', (_name, parent, child, merged) => {
    expect(TransformUtil.merge(parent, child)).toEqual(near(merged))
    // The split record is merged again rather than compared with `child`, because one placement
    // can have two records: height -40 comes back as width -30 turned by 180 degrees.
    const back = TransformUtil.split(parent, merged)
    expect(TransformUtil.merge(parent, back)).toEqual(near(merged))
  })

  it('merge with nothing', () => {
    expect(TransformUtil.merge(null, group)).toEqual(group)
    expect(TransformUtil.split(null, group)).toEqual(group)
    expect(TransformUtil.split(group, null)).toEqual(at(0, 0, 100, 100))
  })

  // The centre of the 40 by 20 box is (20, 10). A quarter turn about it takes the origin to (30,
  // -10), and a shear of 45 degrees lifts it by 20. `add` sums places and angles, 350 + 20
  // becoming 10, but replaces the width and keeps its sign.
  it.each([
    [
      'rotateCenter',
      TransformUtil.rotateCenter(at(0, 0, 40, 20), null, 90),
      at(30, -10, 40, 20, 90),
    ],
    ['scaleCenter', TransformUtil.scaleCenter(at(0, 0, 40, 20), null, 2, 1), at(-20, 0, 80, 20)],
    ['flipCenter', TransformUtil.flipCenter(at(0, 0, 40, 20), null, -1, 1), at(40, 0, -40, 20)],
    [
      'skewYCenter',
      TransformUtil.skewYCenter(at(0, 0, 40, 20), null, 45),
      at(0, -20, 40, 20, 0, 45),
    ],
    ['translate', TransformUtil.translate(at(0, 0, 40, 20), 3, 4), at(3, 4, 40, 20)],
    [
      'add',
      TransformUtil.add(at(1, 2, -40, 20, 350), { left: 5, width: 9, deg: 20 }),
      at(6, 2, -9, 20, 10),
    ],
    ['fixDegForLine', TransformUtil.fixDegForLine(at(10, 10, 20, 0, 180)), at(10, 10, -20, 0)],
  ])('%s', (_name, result, expected) => {
    expect(result).toEqual(near(expected))
  })

  it('are compared by what they look like, unless strictly', () => {
    // Mirroring both axes is itself a half turn, so with the 180 degrees it cancels out.
    const turned = at(0, 0, -10, -5, 180)
    expect(TransformUtil.compareShape(at(0, 0, 10, 5), turned)).toBe(true)
    expect(TransformUtil.compareShape(at(0, 0, 10, 5), turned, true)).toBe(false)
    // A difference of 0.0000005 still counts as equal; 0.00001 doesn't.
    expect(TransformUtil.compareCoords({ left: 1.0000005, top: 0 }, { left: 1, top: 0 })).toBe(true)
    expect(TransformUtil.compareCoords({ left: 1.00001, top: 0 }, { left: 1, top: 0 })).toBe(false)
  })

  it('keep angles in range', () => {
    expect([-90, 720].map(TransformUtil.ensureDeg)).toEqual([270, 0])
    // A shear repeats every 180 degrees, so 100 becomes -80, while -90 belongs to the range.
    expect([100, -90].map(TransformUtil.ensureSkew)).toEqual([-80, -90])
  })

  it('place pictures in their frame', () => {
    const centred = TransformUtil.createImageCenter(
      { width: 200, height: 100 },
      { width: 100, height: 100 },
    )
    // The picture takes 100 / 200 = 0.5 of the width, leaving (1 - 0.5) / 2 = 0.25 on the left.
    expect(centred).toEqual(at(0.25, 0, 0.5, 1))
    // The sign of the frame's width is dropped: 0.25 · 200 = 50.
    const absolute = TransformUtil.fromImageTransform({ width: -200, height: 100 }, centred)
    expect(absolute).toEqual(at(50, 0, 100, 100))
    expect(TransformUtil.toImageTransform({ width: 200, height: 100 }, absolute)).toEqual(centred)
  })

  it('tell a node type their defaults', () => {
    const attrs = TransformUtil.getAttrs({ width: 890, height: 60 })
    const defaults = Object.entries(attrs).map(([name, spec]) => [name, spec.default])
    expect(Object.fromEntries(defaults)).toEqual(at(0, 0, 890, 60))
  })
})
