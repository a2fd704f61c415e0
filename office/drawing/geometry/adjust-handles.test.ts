/*
 * Checks that the registered handlers undo the formulas which place the handles. Importing
 * `adjust-handle-handlers.ts` also registers them; without that, drags would change nothing. The
 * cases go from the list's completeness, through drags that must leave the outline as it is, to
 * handles found by searching and to single values worked out by hand.
 */
import { describe, expect, it } from 'vitest'
import { getPresetShape, presetNames } from '#office/drawing/presets/all-presets.ts'
import type { Point } from '../math/point.ts'
import { adjustHandleHandlers } from './adjust-handle-handlers.ts'
import { createGuideData, type GeometryData } from './guides.ts'
import { geometryFromPresetName } from './shape-geometries.ts'
import type { ShapeGeometry } from './shape-geometry.ts'
import { shapeTypeOfPreset } from './shape-types.ts'

/**
 * Runs one drag on a shape with default adjust values and returns the values that result.
 */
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

/** Of the outline */
const numbersOf = (geometry: ShapeGeometry, data: GeometryData) =>
  geometry
    .getPaths(data)
    .flatMap(({ path }) => path.flatMap(command => Object.values(command)))
    .filter(value => typeof value === 'number')

/** The default, less and more of every adjust value, and what is only right in part */
const scales: readonly (readonly number[])[] = [[1], [0.4], [1.3], [0.3, 1.5], [1.5, 0.6]]

describe('adjust handles', () => {
  it('each do something, but for two', () => {
    expect(adjustHandleHandlers.size).toBe(110)
    const idle = presetNames.filter(name => {
      const handles = getPresetShape(name)!._getAdjustHandles().length
      // A preset without an entry counts as 0 handlers, so those without handles pass and those
      // with unhandled ones are listed.
      return handles !== (adjustHandleHandlers.get(name)?.length ?? 0)
    })
    expect(idle).toEqual(['hexagon', 'octagon'])
  })

  it.each([
    [300, 180],
    [160, 220],
    [400, 30],
  ])('change nothing when the pointer only touches them, in a box of %d × %d', (w, h) => {
    const moved: string[] = []
    for (const preset of adjustHandleHandlers.keys()) {
      const geometry = geometryFromPresetName(shapeTypeOfPreset(preset))!
      const defaults = Object.entries(geometry.getDefaultAdjustValues())
      for (const scale of scales) {
        // The factors take turns: [0.3, 1.5] scales the first and third values by 0.3 and the
        // second by 1.5.
        const values = defaults.map(([name, value], at) => [
          name,
          value * scale[at % scale.length]!,
        ])
        const data = geometry.createGeometryData({ w, h }, Object.fromEntries(values))
        for (const [index, handle] of geometry.getAdjustHandles().entries()) {
          const { x, y } = handle.pos(data)
          // Handlers write into the data they are given, so the drag gets its own and `data` still
          // describes the shape before it.
          const after = geometry.adjustGeometryData(createGuideData(data), handle, x, y)
          const numbers = numbersOf(geometry, after)
          const apart = numbersOf(geometry, data).map((value, at) => Math.abs(value - numbers[at]!))
          // The outline is compared, not the adjust values: a value beyond its bounds is clamped
          // by the drag, yet may draw the same shape.
          if (Math.max(...apart) > 0.1) moved.push(`${preset} ${index}, by ${scale}`)
        }
      }
    }
    expect(moved).toEqual([])
  })

  it.each([
    ['blockArc', 1],
    ['circularArrow', 2],
    ['circularArrow', 3],
    ['mathNotEqual', 1],
  ])('of %s, number %d, stand where they are dragged to', (preset, index) => {
    const geometry = geometryFromPresetName(shapeTypeOfPreset(preset))!
    const handle = geometry.getAdjustHandles()[index]!
    const data = geometry.createGeometryData({ w: 200, h: 90 })
    const dragTo = ({ x, y }: Point) =>
      handle.pos(geometry.adjustGeometryData(createGuideData(data), handle, x, y))
    const start = handle.pos(data)
    // Not every place can be reached.
    const reached = dragTo({ x: start.x - 9, y: start.y + 5 })
    expect(Math.hypot(reached.x - start.x, reached.y - start.y)).toBeGreaterThan(2)
    // `reached` is a place where the handle has stood, so this time it must arrive there, within
    // half a pixel.
    const { x, y } = dragTo(reached)
    expect(Math.hypot(x - reached.x, y - reached.y)).toBeLessThan(0.5)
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
    // The shorter side is 100, so for `roundRect` 30 px make 30000; the connector's 300 of 200 px
    // make 150000, as it has no bounds.
    expect(drag(preset, [200, 100], handle, x, y)).toMatchObject(values)
  })
})
