/*
 * Checks the shape registry and what its geometries derive from loose input: boxes, adjust values,
 * text places and paints. The bare import of all presets matters, because a lookup gives nothing
 * for a shape whose outline isn't loaded. Lookups return shared objects, so one plain rectangle
 * serves the box and paint cases.
 */
import { describe, expect, it } from 'vitest'
import { geometryFromPresetName, shapeGeometries } from './shape-geometries.ts'
import { shapeTypeOfPreset, shapeTypeToPreset } from './shape-types.ts'
import '../presets/all-presets.ts'

const rect = geometryFromPresetName('rect')!

describe('shape geometries', () => {
  it('exist for every shape type, one of each', () => {
    expect(shapeTypeToPreset.size).toBe(159)
    const names = shapeGeometries.keys()
    // The four text holders join the 159 shape types, while the type for custom outlines is left
    // out: 159 + 4 - 1 = 162.
    expect(new Set(names).size).toBe(162)
    for (const name of names) expect(geometryFromPresetName(name)).toBe(shapeGeometries.get(name))
    expect(geometryFromPresetName('roundRect')).toBeNull()
    // Names are looked up in a set, so a member that every object inherits is not taken for a
    // shape.
    expect(geometryFromPresetName('constructor')).toBeNull()
  })

  it('go by the document’s names', () => {
    expect(shapeTypeOfPreset('bentConnector3')).toBe('connect_line')
    expect(shapeTypeOfPreset('rect')).toBe('rect')
    expect(geometryFromPresetName('rect_round')!.getPresetType()).toBe('roundRect')
  })

  it('tell lines from shapes', () => {
    expect(geometryFromPresetName('connect_line')!.isLine()).toBe(true)
    expect(geometryFromPresetName('bentArrow')!.isLine()).toBe(false)
  })

  // No argument gives the default box, but an empty one gives zeros. A missing side follows from
  // the others: r 200 less w 50 puts l at 150. NaN counts as not given, so h becomes 0.
  it.each([
    [undefined, [0, 0, 120, 120, 120, 120]],
    [{}, [0, 0, 0, 0, 0, 0]],
    [{ w: 50, r: 200 }, [150, 0, 200, 0, 50, 0]],
    [{ l: 10, r: 40, h: NaN }, [10, 0, 40, 0, 30, 0]],
  ])('complete the box %o', (partial, [l, t, r, b, w, h]) => {
    expect(rect.createRectData(partial)).toEqual({ l, t, r, b, w, h })
  })

  it('have a flat default box for arrows with two heads', () => {
    expect(geometryFromPresetName('arrow_left_right')!.createRectData()).toMatchObject({
      w: 120,
      h: 80,
    })
  })

  it('take finite adjust values only, and none but their own', () => {
    // NaN gives way to the default 16667, and `other` is dropped because the shape has no such
    // adjust value.
    const given = { adj: Number.NaN, other: 5 }
    const values = geometryFromPresetName('rect_round')!.extractAdjustData(given)
    expect({ ...values }).toEqual({ adj: 16667 })
  })

  it('put texts into the whole box where their own place cannot be worked out', () => {
    const arrow = geometryFromPresetName('quadArrow')!
    const data = arrow.createGeometryData({ w: 100, h: 60 }, { adj2: 0 })
    expect(data.il).toBeNaN()
    expect(arrow.getTextRect(data)).toEqual({ l: 0, t: 0, r: 100, b: 60, w: 100, h: 60 })
  })

  // Darkening multiplies each channel: cc is 204, times 0.6 is 122, or 7a. Lightening mixes in
  // white: 2e is 46, and 46 × 0.6 + 255 × 0.4 is about 130, or 82.
  it.each([
    ['darken', '#cce6ff', '#7a8a99'],
    ['darkenLess', '#cce6ff', '#a3b8cc'],
    ['lightenLess', '#cce6ff', '#d6ebff'],
    ['lighten', '#2E3133', '#828385'],
    ['darken', 'transparent', 'transparent'],
    ['none', '#cce6ff', 'none'],
    ['norm', '#CCE6FF', '#CCE6FF'],
  ] as const)('%s the fill %s to %s', (fill, color, painted) => {
    expect(rect.getFillColor(fill, color)).toBe(painted)
  })

  it('keep the file id of a picture that fills them', () => {
    const config = rect.createFillConfig({ fill: 'media/image1.png' })
    expect(config).toEqual({ fill: 'media/image1.png', 'fill-opacity': 1 })
    // Brackets rule out a picture id, so the default fill steps in.
    expect(rect.createFillConfig({ fill: 'url(//example.com/#p)' }).fill).toBe('#cce6ff')
  })

  it('take plain colours from a drawing, and nothing that fetches', () => {
    const stroke = {
      stroke: 'url(https://example.com/#p)',
      'stroke-width': null,
      'stroke-opacity': 0,
    }
    // Only null or undefined counts as absent: the width falls back to 1, while an opacity of 0
    // stays.
    expect(rect.createStrokeConfig(stroke)).toEqual({
      stroke: '#2e3133',
      'stroke-opacity': 0,
      'stroke-width': 1,
    })
    expect(rect.createFillConfig({ fill: 'rgba(1, 2, 3, 0.5)' }).fill).toBe('rgba(1, 2, 3, 0.5)')
    expect(rect.createStrokeConfig(false)).toEqual({})
    expect(geometryFromPresetName('line')!.createFillConfig()).toEqual({})
  })
})
