/*
 * Checks with worked numbers how place deltas change a transform record or the scale noted beside
 * it, mostly by applying a delta and then its inverse.
 */
import { describe, expect, it } from 'vitest'
import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import { ScaleDelta } from './scale-delta.ts'
import {
  MoveSizeDelta,
  ParentChangeDelta,
  ScaledTransform,
  ScaleFactorDelta,
} from './transform-deltas.ts'

const at = (left: number, top: number, width = 10, height = 10, deg = 0): TransformRecord => ({
  left,
  top,
  width,
  height,
  deg,
  skewY: 0,
})

/**
 * Rotation goes through sines and cosines, whose floating-point noise would fail the exact
 * `toEqual`.
 */
const rounded = (record: TransformRecord) =>
  Object.fromEntries(
    Object.entries(record).map(([key, value]) => [key, Math.round(value * 1e9) / 1e9]),
  )

describe('a group that is fitted to its members', () => {
  // Sizes change by magnitude and keep their sign: -20 grown by 10 is -30. At 90 degrees, 5 along
  // the object's own x axis is 5 down the slide.
  it.each([
    ['grows away from a mirrored side', [0, 0, 10, -5], at(3, 4, -20, 30), at(3, 4, -30, 25)],
    ['grows from nothing', [0, 0, 30, 0], at(3, 4, 0, 50), at(3, 4, 30, 50)],
    ['moves along its own axes', [5, 0, 0, 0], at(0, 0, 20, 30, 90), at(0, 5, 20, 30, 90)],
  ] as const)('%s', (_case, [x, y, w, h], before, after) => {
    const delta = new MoveSizeDelta({ x, y }, { x: w, y: h })
    const changed = delta.apply(before)
    expect(rounded(changed)).toEqual(after)
    expect(rounded(delta.invert().apply(changed))).toEqual(before)
  })
})

it('carries along by how much a group was scaled', () => {
  const delta = new ScaleFactorDelta({ x: 2, y: 4 })
  const record = delta.applyResult(new ScaledTransform(at(1, 2), { x: 0.5, y: 0.5 }))
  expect(record).toEqual({ trans: at(1, 2), scale: { x: 1, y: 2 } })
  // `applyResult` changes the record in place, so this starts from 1 and 2: 1 / 2 and 2 / 4 are
  // both 0.5.
  expect(delta.invert().applyResult(record).scale).toEqual({ x: 0.5, y: 0.5 })
})

it('scales members from the corner of the group', () => {
  const group = at(100, 100, 50, 50)
  const matrix = MatrixUtil.fromTransform(group)
  // The scaled group is also the direct parent here, hence passed twice. Left becomes 100 + 2 * 10
  // = 120.
  const delta = new ScaleDelta({ x: 2, y: 2 }, group, matrix, group, matrix)
  expect(rounded(delta.applyWithInfo(at(10, 20)).new_final_trans)).toEqual(at(120, 140, 20, 20))
})

it('keeps the place on the slide of what leaves a group', () => {
  // Without a new parent the result counts from the slide; inverting swaps the two parents.
  const leave = new ParentChangeDelta(at(100, 50))
  expect(leave.apply(at(10, 10))).toEqual(at(110, 60))
  expect(leave.invert().apply(at(110, 60))).toEqual(at(10, 10))
  expect(new ParentChangeDelta().apply(at(1, 2))).toEqual(at(1, 2))
})
