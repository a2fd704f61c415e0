/*
 * Checks the geometry of all preset shapes, common and rare, by working them out in boxes of given
 * sizes. The import from `all-presets.ts` matters, as it adds the rare texts to the table before a
 * test asks for them. `measure` fills a data object with the box, the adjust values and the
 * guides, and `draw` and `sites` turn paths and connection sites into short texts that can be
 * compared. Compiled shapes are kept between tests, while each measurement starts from new data.
 */
import { describe, expect, it } from 'vitest'
import { createGuideData, type GeometryData } from '#office/drawing/geometry/guides.ts'
import { pathsToSvgPathData } from '#office/drawing/geometry/path-data.ts'
import type { PresetShapeDefinition } from '#office/drawing/geometry/shape-definition.ts'
import { getPresetShape, presetNames } from './all-presets.ts'

type Size = readonly [w: number, h: number]
type Values = Readonly<Record<string, number>>

/**
 * Guides hold angles in 1/60000 degree, so a quarter turn is 5400000. The tables multiply by this
 * to stay readable.
 */
const degree = 60000

/**
 * The order of the spreads decides: a test's own adjust values replace the shape's defaults.
 * `updateShapeGuides` then writes its results into the same object, so it has to run before paths,
 * sites or text rectangles are read from it.
 */
function measure(shape: PresetShapeDefinition, [w, h]: Size, adjust: Values = {}): GeometryData {
  const data = createGuideData({
    ...{ l: 0, t: 0, r: w, b: h, w, h },
    ...shape.getDefaultAdjustValues(),
    ...adjust,
  })
  shape.updateShapeGuides(data)
  return data
}

/**
 * The pattern takes in "e" and "-" so that a number such as -1e-15 is read whole, and comes out as
 * 0. The plus sign drops trailing zeros: 20.0004 becomes "20.00" and then 20.
 */
const round = (text: string) =>
  text.replace(/-?\d[\d.e-]*/g, n => String(+Number(n).toFixed(2) || 0))

/** The path data of each path, with two decimals. */
function draw(name: string, size: Size, adjust?: Values): string[] {
  const shape = getPresetShape(name)!
  const paths = shape.getPaths(measure(shape, size, adjust))
  return paths.map(({ path }) => round(pathsToSvgPathData(path)))
}

/**
 * Angle and position of a site are functions of the measured data, not numbers. For `line` at 30
 * by 20, the first site `cd4 l t` gives "90° 0 0".
 */
function sites(name: string, size: Size): string[] {
  const shape = getPresetShape(name)!
  const data = measure(shape, size)
  return shape.getConnections().map(({ ang, pos }) => {
    const { x, y } = pos(data)
    return round(`${ang(data) / degree}° ${x} ${y}`)
  })
}

describe('the preset shapes', () => {
  it('are complete', () => {
    const box: Size = [120, 120]
    // Totals over all shapes, which reveal a section that was lost or misread in any one text.
    const counts = { adjustValues: 0, handles: 0, sites: 0, textRects: 0, paths: 0 }
    for (const name of presetNames) {
      const shape = getPresetShape(name)!
      const data = measure(shape, box)
      counts.adjustValues += shape.getAdjustValueNames().length
      counts.handles += shape._getAdjustHandles().length
      counts.sites += shape.getConnections().length
      counts.textRects += shape.getTextRect(data) ? 1 : 0
      counts.paths += shape.getPaths(data).length
      // Comparing the list of bad entries with an empty one, rather than a yes or no, makes a
      // failure show the guide's name and value. This catches NaN from a misspelt operand and
      // infinity from a division by zero.
      expect(Object.entries(data).filter(([, value]) => !Number.isFinite(value))).toEqual([])
    }
    expect(presetNames).toHaveLength(158)
    // There are two text rectangles fewer than shapes: `line` and `lineInv` leave that section
    // empty.
    expect(counts).toEqual({
      adjustValues: 275,
      handles: 220,
      sites: 723,
      textRects: 156,
      paths: 239,
    })
  })

  // "constructor" and "__proto__" would be found on a plain object through its prototype. The
  // texts are in a Map, which knows just the names put into it.
  it('answer to their exact names alone', () => {
    expect(getPresetShape('roundRect')?.name).toBe('roundRect')
    for (const name of ['RoundRect', 'gear6', 'constructor', '__proto__', ''])
      expect(getPresetShape(name)).toBeUndefined()
  })

  // Each row gives only the guides worth checking. In `roundRect` at 120 by 120, the default 16667
  // makes `x1` 120 * 16667 / 100000 = 20.0004. At 200 by 100, 80000 is held at 50000 and applied
  // to the shorter side, which gives 50. For `parallelogram`, `il` is first 60 * 0.25 = 15, and
  // then (1 + 5 * 0.25) / 12 * 120 = 22.5, which is what later formulas must see.
  it.each<[name: string, size: Size, adjust: Values, guides: Values]>([
    // Rectangles, frames and solids
    ['roundRect', [120, 120], {}, { x1: 20.0004 }],
    ['roundRect', [200, 100], { adj: 80000 }, { x1: 50 }],
    ['bevel', [120, 120], {}, { x1: 15 }],
    ['cube', [120, 120], {}, { y1: 30 }],
    ['can', [120, 120], {}, { y1: 15, y2: 30, y3: 105 }],
    ['can', [60, 120], { adj: 200000 }, { maxAdj: 100000, y1: 30 }],
    ['foldedCorner', [120, 120], {}, { dy2: 20.0004, dy1: 4.00008 }],

    // Round shapes, polygons and stars
    ['moon', [100, 100], {}, { stAng1: 213.69 * degree, swAng1: -427.38 * degree }],
    ['hexagon', [100, 100], { adj: 0 }, { q8: 2 }],
    ['hexagon', [100, 100], { adj: 25000 }, { q8: 4 }],
    ['hexagon', [100, 100], { adj: 90000 }, { q8: 7 }],
    // The text's place is worked out a second time, under the same name.
    ['parallelogram', [120, 120], {}, { il: 22.5 }],
    ['star5', [120, 120], {}, { svc: 66.3342 }],
    ['star8', [100, 100], {}, { iwd2: 37.5 }],

    // Arrows
    [
      'bentArrow',
      [120, 120],
      {},
      { th: 30, aw2: 30, dh2: 15, ah: 30, bd: 52.5, bd2: 22.5, x4: 90, y4: 60, y5: 67.5 },
    ],
    ['uturnArrow', [120, 120], {}, { bd: 52.5, bd2: 22.5, x3: 52.5, x4: 52.5 }],
    [
      'circularArrow',
      [120, 120],
      {},
      {
        rw1: 52.5,
        rw2: 37.5,
        maxAng: 56.443 * degree,
        swAng: 163.763 * degree,
        iswAng: -156.955 * degree,
        xGp: 117.538,
        yGp: 45.321,
        xBp: 87.538,
      },
    ],
    [
      'curvedRightArrow',
      [120, 120],
      {},
      { hR: 37.5, y5: 73.809, y8: 118.809, swAng: 50.435 * degree, ix: 10.018, iy: 52.5 },
    ],

    // Callouts
    ['wedgeRectCallout', [120, 120], {}, { dz: 50.0004, x1: 20, x2: 50, y1: 70, y2: 100 }],
    ['wedgeEllipseCallout', [120, 120], {}, { pang: 108.43 * degree, swAng: 338 * degree }],
    ['cloudCallout', [120, 120], {}, { g8: 19.057, g16: 36.306, g17: 131.082, g23: 39.721 }],
    ['upArrowCallout', [100, 100], {}, { y2: 35.023, y3: 67.5115 }],

    // Mathematical signs
    ['mathDivide', [120, 120], {}, { a2: 2930, a3: 11760, rad: 14.112, y1: 14.148, x1: 15.906 }],
    // So narrow that the dot's bounds cross: the lower one wins.
    ['mathDivide', [2, 100], {}, { maxAdj3: 734.9, a3: 1000, rad: 1, y1: 30.36 }],
    ['mathEqual', [120, 120], {}, { y1: 24.72, y2: 52.944, yC2: 81.168, x2: 104.094 }],
    ['mathMultiply', [120, 120], {}, { a: 45 * degree, xM: 28.821, xA: 18.842, yC: 40.043 }],
    ['mathNotEqual', [120, 120], {}, { bhw: 30.035, x7: 66.821, rx: 93.342, dly: 110.347 }],

    // Braces, ribbons
    ['leftBrace', [120, 120], {}, { y1: 9.9996, y4: 69.9996, il: 77.574, it: 2.929, ib: 117.071 }],
    ['leftBrace', [60, 240], { adj1: 100000 }, { maxAdj1: 100000, y1: 60, y3: 120 }],
    ['ribbon', [320, 160], {}, { hR: 6.6668, x2: 80, x9: 240, y2: 26.6672 }],
    ['ellipseRibbon', [120, 120], {}, { q1: 30 }],
    ['ellipseRibbon', [120, 120], { adj1: 100000 }, { minAdj3: 100000, a3: 100000, rh: 0 }],
  ])('measure %s at %s with %o', (name, size, adjust, guides) => {
    const data = measure(getPresetShape(name)!, size, adjust)
    for (const [guide, value] of Object.entries(guides)) {
      // Values above 100000 are taken for angles and may be off by 600 units, a hundredth of a
      // degree, since the table rounds its degrees. Lengths and ratios, including a limit of
      // exactly 100000, get the narrow tolerance.
      const tolerance = Math.abs(value) > 100000 ? degree / 100 : 0.0006
      // A guide that the shape doesn't have gives NaN here, which is not less than the tolerance,
      // so a wrong name in the table fails as well.
      expect(Math.abs(data[guide]! - value), `${guide} is ${data[guide]}`).toBeLessThan(tolerance)
    }
  })

  // The number before the drawn text picks one of the shape's paths, counted from 0. A sweep of
  // 270°, as in `pie`, stays a single arc with the large-arc flag set. A full turn has to be split
  // in two, because SVG draws nothing for an arc that ends where it starts.
  it.each<[name: string, size: Size, adjust: Values, path: number, drawn: string]>([
    ['pie', [120, 120], {}, 0, 'M 120 60 A 60 60 0 1 1 60 0 L 60 60 Z'],
    // Equal angles: the whole ellipse in two halves, and a line to the centre and back.
    [
      'arc',
      [120, 80],
      { adj1: 16200000, adj2: 16200000 },
      0,
      'M 60 0 A 60 40 0 0 1 60 80 A 60 40 0 0 1 60 0 L 60 40 Z',
    ],
    [
      'blockArc',
      [100, 100],
      { adj1: 0, adj2: 0 },
      0,
      'M 100 50 A 50 50 0 0 1 0 50 A 50 50 0 0 1 100 50 L 75 50 A 25 25 0 0 1 25 50 A 25 25 0 0 1 75 50 Z',
    ],
    // Nothing is left of its halves.
    [
      'noSmoking',
      [80, 80],
      { adj: 50000 },
      0,
      'M 0 40 A 40 40 0 0 1 40 0 A 40 40 0 0 1 80 40 A 40 40 0 0 1 40 80 A 40 40 0 0 1 0 40 Z',
    ],
    ['smileyFace', [80, 80], {}, 0, 'M 0 40 A 40 40 0 0 1 80 40 A 40 40 0 0 1 0 40 Z'],
    [
      'roundRect',
      [50, 40],
      { adj: 0 },
      0,
      'M 0 0 A 0 0 0 0 1 0 0 L 50 0 A 0 0 0 0 1 50 0 L 50 40 A 0 0 0 0 1 50 40 L 0 40 A 0 0 0 0 1 0 40 Z',
    ],
    [
      'bentArrow',
      [120, 120],
      {},
      0,
      'M 0 120 L 0 67.5 A 52.5 52.5 0 0 1 52.5 15 L 90 15 L 90 0 L 120 30 L 90 60 L 90 45 L 52.5 45 A 22.5 22.5 0 0 0 30 67.5 L 30 120 Z',
    ],
    ['callout1', [120, 120], {}, 1, 'M -10 22.5 L -46 135'],
    ['accentCallout1', [120, 120], {}, 1, 'M -10 0 Z L -10 120'],
    [
      'wedgeRectCallout',
      [120, 120],
      {},
      0,
      'M 0 0 L 20 0 L 20 0 L 50 0 L 120 0 L 120 70 L 120 70 L 120 100 L 120 120 L 50 120 L 35 135 L 20 120 L 0 120 L 0 100 L 0 70 L 0 70 Z',
    ],
    [
      'leftBracket',
      [120, 120],
      {},
      1,
      'M 120 120 A 120 10 0 0 1 0 110 L 0 10 A 120 10 0 0 1 120 0',
    ],
    [
      'flowChartDisplay',
      [120, 120],
      {},
      0,
      'M 0 60 L 20 0 L 100 0 A 20 60 0 0 1 100 120 L 20 120 Z',
    ],
    [
      'flowChartMagneticTape',
      [200, 100],
      {},
      0,
      'M 100 100 A 100 50 0 0 1 0 50 A 100 50 0 0 1 100 0 A 100 50 0 0 1 200 50 A 100 50 0 0 1 170.71 85.36 L 200 85.36 L 200 100 Z',
    ],
    [
      'wave',
      [300, 100],
      {},
      0,
      'M 0 12.5 C 100 -29.17 200 54.17 300 12.5 L 300 87.5 C 200 129.17 100 45.83 0 87.5 Z',
    ],
  ])('draw %s at %s with %o', (name, size, adjust, path, drawn) => {
    expect(draw(name, size, adjust)[path]).toBe(drawn)
  })

  // The sides of each box differ, so the factors for x and y can't be mixed up unnoticed.
  it('scale paths that have coordinates of their own', () => {
    expect(draw('cloud', [432, 216])[0]).toMatch(/^M 39 71.85 A 67.53 45.95 0 0 1 /)
    expect(draw('irregularSeal1', [216, 108])[0]).toMatch(/^M 108 29 /)
  })

  // A side of 0 must neither drop commands nor bring in NaN. The x values of `flowChartDisplay`
  // are the same 20 and 100 as in the box 120 high, and just the heights and vertical radii become
  // 0.
  it('shrink to a line with their box', () => {
    expect(draw('flowChartDisplay', [120, 0])[0]).toBe(
      'M 0 0 L 20 0 L 100 0 A 20 0 0 0 1 100 0 L 20 0 Z',
    )
    expect(draw('flowChartMagneticDisk', [0, 120])[0]).toBe(
      'M 0 20 A 0 20 0 0 1 0 20 L 0 100 A 0 20 0 0 1 0 100 Z',
    )
  })

  // The order of the sites counts too, since the lists are compared item by item.
  it.each([
    ['line', [30, 20], ['90° 0 0', '270° 30 20']],
    ['flowChartManualInput', [200, 100], ['270° 100 10', '180° 0 50', '90° 100 100', '0° 200 50']],
    ['flowChartPunchedTape', [200, 100], ['270° 100 10', '180° 0 50', '90° 100 90', '0° 200 50']],
    ['upArrowCallout', [100, 100], ['270° 50 0', '180° 0 67.51', '90° 50 100', '0° 100 67.51']],
  ] as const)('take connectors: %s at %s', (name, size, expected) => {
    expect(sites(name, size)).toEqual(expected)
  })

  // Only the third site's direction and its place on the left edge are fixed here; its height is
  // left open.
  it('let connectors leave curvedLeftArrow to the left', () => {
    expect(sites('curvedLeftArrow', [120, 120])[2]).toMatch(/^180° 0 /)
  })
})
