/*
 * Checks the table of preset shapes: how many members it holds, that its formulas give finite
 * numbers, how names are looked up, and one outline in full. The `shape` helper works out the
 * guides of a preset for a box and turns its paths into SVG path data.
 */
import { expect, it } from 'vitest'
import { createGuideData } from '#office/drawing/geometry/guides.ts'
import { pathsToSvgPathData } from '#office/drawing/geometry/path-data.ts'
import { getPresetShape, presetNames } from './preset-shapes.ts'

/** The data of a preset in a box, with its guides worked out. */
function shape(name: string, w: number, h: number, adjusts: Record<string, number> = {}) {
  const preset = getPresetShape(name)!
  const box = { l: 0, t: 0, r: w, b: h, w, h }
  const data = createGuideData({ ...box, ...preset.getDefaultAdjustValues(), ...adjusts })
  // The guides are written into `data`, which the paths, text rectangles and connection sites are
  // then worked out from, so this comes first.
  preset.updateShapeGuides(data)
  return { preset, data, outline: preset.getPaths(data).map(path => pathsToSvgPathData(path.path)) }
}

it('holds 158 shapes with all their members', () => {
  const presets = presetNames.map(name => shape(name, 200, 100))
  const count = (has: (entry: ReturnType<typeof shape>) => number) =>
    presets.reduce((sum, entry) => sum + has(entry), 0)
  expect(presets).toHaveLength(158)
  expect(count(({ preset }) => preset.getAdjustValueNames().length)).toBe(275)
  expect(count(({ preset }) => preset._getAdjustHandles().length)).toBe(220)
  expect(count(({ preset }) => preset.getConnections().length)).toBe(723)
  expect(count(({ outline }) => outline.length)).toBe(239)
  expect(presets.filter(({ preset, data }) => !preset.getTextRect(data))).toHaveLength(2)
})

it('works out every point of every shape to a finite number', () => {
  for (const name of presetNames) {
    const { preset, data, outline } = shape(name, 200, 100)
    // A failed formula would show up as one of these words in the path data.
    expect(outline.join(), name).not.toMatch(/NaN|Infinity|undefined/)
    for (const site of preset.getConnections()) {
      const { x, y } = site.pos(data)
      expect([x, y, site.ang(data)].every(Number.isFinite), name).toBe(true)
    }
  }
})

it('finds a shape by its exact name only', () => {
  // "constructor" and "__proto__" would be found on the prototype of a plain object, so a bare
  // property lookup would fail here.
  for (const name of ['RoundRect', 'gear6', 'constructor', '__proto__', '']) {
    expect(getPresetShape(name)).toBeUndefined()
  }
})

it('draws an arc of more than half a turn around its centre', () => {
  const [outline] = shape('pie', 120, 120).outline
  const rounded = outline?.replace(/\d+\.\d+/g, number => String(Math.round(Number(number))))
  // The box gives radius 60 around (60, 60). From the right edge clockwise to the top is 270°,
  // more than half a turn, so the large-arc flag has to be 1.
  expect(rounded).toBe('M 120 60 A 60 60 0 1 1 60 0 L 60 60 Z')
})
