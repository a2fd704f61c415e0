/*
 * Checks `DrawingGeometryInfo` from a stored config to what is painted and stored again. `shape`
 * fills in the schema, without which no info is made, and the tests then read sizes, matrices,
 * paint and handles from the result. Methods that change a drawing return another info, so several
 * tests look at the first one again to see that it kept its values.
 */
import { describe, expect, it } from 'vitest'
import './adjust-handle-handlers.ts'
import type { DrawingConfig } from './drawing-config.ts'
import { DrawingGeometryInfo } from './drawing-geometry-info.ts'

const shape = (config: DrawingConfig = {}) =>
  DrawingGeometryInfo.createFromShape({ schema: 'shape', ...config })!

/**
 * Six decimals are enough to hide what sines and cosines leave behind in a quarter turn.
 */
const rounded = (rect: object) =>
  Object.fromEntries(Object.entries(rect).map(([key, value]) => [key, +value.toFixed(6)]))

describe('the geometry of a document’s drawing', () => {
  it('has a size, a place and room around it when its config says nothing', () => {
    const info = shape()
    expect(info.getViewRect()).toEqual({ l: 0, t: 0, r: 120, b: 120, w: 120, h: 120 })
    // Each side is the default padding (2, 4, 2 and 0) and 1 px more. The client rect below adds
    // the default place (100, 100), hence 97 and 95.
    expect(info.getPaddingRect()).toEqual({ l: -3, t: -5, r: 123, b: 121, w: 126, h: 126 })
    expect(info.getClientPaddingRect()).toMatchObject({ l: 97, t: 95 })
    expect(info.drawPathAttrs()).toEqual([
      {
        d: 'M 0 0 L 120 0 L 120 120 L 0 120 Z',
        stroke: '#2e3133',
        'stroke-opacity': 1,
        'stroke-width': 1,
        fill: '#cce6ff',
        'fill-opacity': 1,
      },
    ])
  })

  it('has the size that is stored, also where that is a text', () => {
    // Parsed JSON has no static type, which lets texts stand where the config's type asks for
    // numbers.
    const stored = JSON.parse('{ "width": "80", "left": "30" }')
    expect(shape(stored).getClientViewRect()).toMatchObject({ l: 30, w: 80 })
  })

  it('depends on the kind of drawing', () => {
    expect(DrawingGeometryInfo.createFromShape({})).toBeNull()
    const connector = DrawingGeometryInfo.getDefault('connector')
    expect(connector.getPresetName()).toBe('line')
    const sign = DrawingGeometryInfo.createFromShape({
      schema: 'picture',
      file_type: 'binary',
      fill: 'url(x)',
    })!
    // The picture defaults win over the `fill` of this config, because only values that the
    // geometry can extract replace them.
    expect([sign.getRectWidth(), sign.getStrokeWidth(), sign.getFillConfig().fill]).toEqual([
      24,
      0,
      'none',
    ])
  })

  it('is a rectangle without an outline that can be used', () => {
    for (const type of ['customGeometry', 'gear6', 'constructor'])
      expect(shape({ type }).getPresetName()).toBe('rect')
    // A connector falls back to a line except when its type is the custom one; then it is a
    // rectangle like other shapes.
    expect(shape({ schema: 'connector', type: 'customGeometry' }).getPresetName()).toBe('rect')
    const definition = { pathList: [] }
    const custom = shape({ type: 'customGeometry', custGeomDefinition: definition })
    // An empty path list is still a usable definition, unlike a missing one.
    expect(custom.getPresetName()).toBe('customGeometry')
  })

  it('reads a negative size as mirrored', () => {
    const info = shape({ width: -50, height: 20, flip_h: true })
    // The negative width toggles the stored flip rather than setting it, so true becomes false.
    expect([info.getRectWidth(), info.isFlipHorizontal(), info.isFlipVertical()]).toEqual([
      50,
      false,
      false,
    ])
  })

  it('stays finite in a box without width', () => {
    const info = shape({ type: 'arrow', width: 0, height: 50 })
    expect(info.drawPathAttrs()[0]!.d).toBe('')
    expect(Object.values(info.getPaddingRect()).every(Number.isFinite)).toBe(true)
  })

  it('takes the room that it needs when it is turned', () => {
    const info = shape({ width: 120, height: 80 }).rotateTo(90)
    // The centre (60, 40) stays where it is while width and height change places: 60 - 40 = 20 and
    // 40 - 60 = -20.
    expect(rounded(info.getViewRect())).toEqual({ l: 20, t: -20, r: 100, b: 100, w: 80, h: 120 })
  })

  it('is mirrored about its centre, then turned, then moved', () => {
    const info = shape({ width: 40, height: 20, left: 10.4, top: 5, flip_h: true, deg: 90 })
    const map = (x: number, y: number, options = {}) =>
      rounded(
        info.computeViewMatrix({ location: true, locationRound: true, ...options }).apply({ x, y }),
      )
    // (0, 0) becomes (40, 0), which a quarter turn about (20, 10) puts at (30, 30).
    expect(map(0, 0)).toEqual({ x: 40, y: 35 })
    // Texts aren't mirrored.
    expect(map(0, 0, { flipMode: 'vertical' })).toEqual({ x: 40, y: -5 })
    // With `originateCenter` points are measured from the box's centre: (20, 0) is mirrored to
    // (-20, 0), and the quarter turn takes that to (0, -20).
    expect(map(20, 0, { location: false, originateCenter: true })).toEqual({ x: 0, y: -20 })
  })

  it('mirrors its rotation with one axis, but not with both', () => {
    const info = shape({ deg: 30 })
    // Mirroring one axis negates the 30 degrees, and -30 is kept as 330. With both axes the two
    // changes cancel out.
    expect(info.flip(true).getRotateDegree()).toBe(330)
    expect(info.flip(true, true).getRotateDegree()).toBe(30)
    expect(info.rotateTo(-90).getRotateDegree()).toBe(270)
    expect(info.getRotateDegree()).toBe(30)
  })

  it('shows what is left of a cropped picture', () => {
    const crop = { l: 10000, t: 0, r: 10000, b: 0 }
    const picture = shape({ schema: 'picture', width: 80, height: 60, crop })
    // The box shows 80% of the picture, so the whole is 80 / 0.8 = 100 wide and starts 10% of that
    // before the box.
    expect(rounded(picture.getImageRect())).toEqual({ l: -10, t: 0, r: 90, b: 60, w: 100, h: 60 })
    const gone = shape({ schema: 'picture', width: 80, height: 60, crop: { ...crop, r: 95000 } })
    // Cuts of 10% and 95% leave nothing to scale by, so the width falls back to that of the box.
    expect(gone.getImageRect()).toMatchObject({ l: 0, w: 80 })
  })

  it('gives lines their arrow heads, in their own colour', () => {
    const config = { stroke: '#ff0000', start_marker: 'arrow', width: 100, height: 0 }
    const line = shape({ schema: 'connector', type: 'line', ...config })
    const [content, head] = line.drawAllPathAttrs()
    // The line is shortened to make room for the head, so it starts about 9.48 in and not at 0.
    expect(content!.d).toMatch(/^M 9\.48/)
    expect(head).toMatchObject({ fill: '#ff0000', 'fill-opacity': 1, stroke: '#ff0000' })
    // Markers count only on lines; an ellipse with the same config has none.
    expect(shape({ type: 'ellipse', ...config }).getArrowHead()).toBe('none')
    const unseen = shape({ schema: 'connector', type: 'line', ...config, 'stroke-opacity': 0 })
    // The head's fill follows the stroke's opacity too, or an invisible line would still show its
    // head.
    expect(unseen.drawAllPathAttrs()[1]).toMatchObject({ 'fill-opacity': 0, 'stroke-opacity': 0 })
  })

  it('stores what was changed, and not its kind', () => {
    const line = shape({ schema: 'connector', note: 'kept' }).resize(30, 40)
    const stored = line.extractShapeConfig()
    // `transparent` is written out for a line without fill, and a key that the config type doesn't
    // list survives.
    expect(stored).toMatchObject({ width: 30, height: 40, fill: 'transparent', note: 'kept' })
    expect(stored).not.toHaveProperty('schema')
  })

  it('follows a dragged handle', () => {
    const info = shape({ type: 'rect_round', width: 200, height: 100 })
    // The value is in 1/100000 of the shorter side: 30 of 100 gives 30000. An index without a
    // handle returns the very same info.
    expect({ ...info.setAdjustPoint(0, { x: 30, y: 0 }).getAdjustData() }).toEqual({ adj: 30000 })
    expect(info.setAdjustPoint(5, { x: 0, y: 0 })).toBe(info)
    expect({ ...info.getAdjustData() }).toEqual({ adj: 16667 })
  })

  it('tells where connectors attach', () => {
    // Negative indexes count from the end: of the four sites 0 to 3, -2 is number 2, the middle of
    // the bottom edge.
    expect(shape().getConnectionData(-2)).toEqual({ pos: { x: 60, y: 120 }, ang: 90 })
    expect(shape().getConnectionData(4)).toBeUndefined()
  })
})
