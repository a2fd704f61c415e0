/*
 * Checks that a new placement resizes the outline and renews its bounds.
 */
import { expect, it } from 'vitest'
import { TransformedGeometryInfo } from './transformed-geometry-info.ts'

const transform = { left: 100, top: 50, width: 40, height: 20, deg: 90, skewY: 0 }

const info = TransformedGeometryInfo.create(
  'rect',
  { w: 40, h: 20 },
  undefined,
  undefined,
  undefined,
  undefined,
  { transform },
)!

it('takes the size of a new placement', () => {
  const resized = info.updateTransform({ ...transform, width: -80, deg: 0 })
  expect(resized.getRectWidth()).toBe(80)
  // The negative width mirrors the box about its left of 100, so it spans 20 to 100.
  expect(resized.getTransformedRect()).toEqual({ l: 20, t: 50, r: 100, b: 70, w: 80, h: 20 })
})
