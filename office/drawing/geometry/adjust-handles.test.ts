import { describe, expect, it } from 'vitest'
import { getPresetShape, presetNames } from '#office/drawing/presets/all-presets.ts'
import { adjustHandleHandlers } from './adjust-handle-handlers.ts'
import { geometryFromPresetName } from './shape-geometries.ts'
import { shapeTypeOfPreset } from './shape-types.ts'

function drag(
  preset: string,
  [w, h]: readonly [number, number],
  handle: number,
  x: number,
  y: number,
) {
  const geometry = geometryFromPresetName(shapeTypeOfPreset(preset))!
  const data = geometry.createGeometryData({ w, h })
  geometry.adjustGeometryData(data, geometry.getAdjustHandles()[handle]!, x, y)
  return { ...geometry.extractAdjustData(data) }
}

/** Their formulas only come near their place; mathDivide's default lies beyond what it allows. */
const inexact = new Set([
  'blockArc 1',
  'circularArrow 2',
  'circularArrow 3',
  'mathDivide 1',
  'mathNotEqual 1',
])

describe('adjust handles', () => {
  it('each do something, but for two', () => {
    expect(adjustHandleHandlers.size).toBe(110)
    const idle = presetNames.filter(name => {
      const handles = getPresetShape(name)!._getAdjustHandles().length
      return handles !== (adjustHandleHandlers.get(name)?.length ?? 0)
    })
    expect(idle).toEqual(['hexagon', 'octagon'])
  })

  it.each([
    [300, 180],
    [160, 220],
  ])('change nothing when the pointer only touches them, in a box of %d × %d', (w, h) => {
    const moved: string[] = []
    for (const preset of adjustHandleHandlers.keys()) {
      const geometry = geometryFromPresetName(shapeTypeOfPreset(preset))!
      const data = geometry.createGeometryData({ w, h })
      const before = geometry.extractAdjustData(data)
      for (const [index, handle] of geometry.getAdjustHandles().entries()) {
        const { x, y } = handle.pos(data)
        const after = drag(preset, [w, h], index, x, y)
        const isSame = Object.keys(before).every(
          name => Math.abs(before[name]! - after[name]!) <= 1 + 1e-4 * Math.abs(before[name]!),
        )
        if (!isSame && !inexact.has(`${preset} ${index}`)) moved.push(`${preset} ${index}`)
      }
    }
    expect(moved).toEqual([])
  })

  it.each([
    ['roundRect', 0, 30, 0, { adj: 30000 }],
    ['roundRect', 0, 80, 0, { adj: 50000 }],
    ['roundRect', 0, -5, 0, { adj: 0 }],
    ['pie', 0, 100, 10, { adj1: 16200000 }],
    ['pie', 0, 10, 50, { adj1: 10800000 }],
    ['pie', 0, 190, 50, { adj1: 0 }],
    // The very centre has no direction.
    ['pie', 1, 100, 50, { adj2: 16200000 }],
    ['bentConnector3', 0, 300, 0, { adj1: 150000 }],
  ])('of %s, number %d, dragged to (%d, %d), give %o', (preset, handle, x, y, values) => {
    expect(drag(preset, [200, 100], handle, x, y)).toMatchObject(values)
  })
})
