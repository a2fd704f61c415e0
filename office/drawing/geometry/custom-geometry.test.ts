/*
 * Checks how a geometry definition from a file becomes SVG path strings. Small builders make the
 * commands, `draw` sizes the resulting geometry to a box, and the expected strings show the
 * guides' values, the scaling and the arcs. The later tests feed in definitions that are partly or
 * wholly unusable, where either single pieces are dropped or the whole shape falls back to a
 * rectangle.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { customGeometryOf } from './shape-geometries.ts'
import type { CommandDefinition, GeometryDefinition } from './stored-outline.ts'

const moveTo = (x: number | string, y: number | string): CommandDefinition => ({
  action: 'moveTo',
  point: { x, y },
})

const lineTo = (x: number | string, y: number | string): CommandDefinition => ({
  action: 'lnTo',
  point: { x, y },
})

/**
 * Angles are in 1/60000 of a degree, so 5400000 is a quarter turn and 21600000 a full one.
 */
const arcTo = (radius: number, stAng: number, swAng: number): CommandDefinition => ({
  action: 'arcTo',
  arcAttrs: { wR: radius, hR: radius, stAng, swAng },
})

const draw = (definition: GeometryDefinition, w: number, h: number) =>
  customGeometryOf(definition)
    .getPathsFromSize(w, h)
    .map(path => path.define)

/** Turns by a quarter at most leave rounding errors of this size. */
const rounded = (text: string) => text.replace(/-?\d[\d.e-]*/g, n => String(+Number(n).toFixed(6)))

afterEach(() => vi.restoreAllMocks())

describe('an outline from a file', () => {
  it('works out guides in order and scales its own coordinates to the box', () => {
    const definition: GeometryDefinition = {
      adjustValueList: [{ name: 'adj', fmla: 'val 50000' }],
      shapeGuideList: [
        { name: 'x', fmla: '*/ w adj 100000' },
        { name: 'x', fmla: '+- x 10 0' },
      ],
      rect: { l: 'x', t: 't', r: 'r', b: 'vc' },
      pathList: [
        { paths: [moveTo('l', 't'), lineTo('x', 'b'), { action: 'close' }] },
        { w: 100, h: 50, paths: [moveTo(50, 25), arcTo(10, 0, 5400000)] },
      ],
    }
    // The second `x` builds on the first: 200 · 50000 / 100000 = 100, then 110. The second path
    // has its own 100 × 50 space, so x grows by 2 and y by 4: the radius 10 becomes 20 by 40, and
    // the arc's end (40, 35) becomes (80, 140).
    expect(draw(definition, 200, 200).map(rounded)).toEqual([
      'M 0 0 L 110 200 Z',
      'M 100 100 A 20 40 0 0 1 80 140',
    ])
    // With `adj` at 0 the guide `x` is only the added 10, which moves the left edge of the text.
    const geometry = customGeometryOf(definition)
    const data = geometry.createGeometryData({ w: 200, h: 200 }, { adj: 0 })
    expect(geometry.getTextRect(data)).toEqual({ l: 10, t: 0, r: 200, b: 100, w: 190, h: 100 })
  })

  // An SVG arc that ends where it starts draws nothing, so a full turn is split into two halves.
  // Three quarters forward and one quarter back both end at (5, -5) and differ only in the flags.
  it.each([
    [21600000, 'A 5 5 0 0 1 0 0 A 5 5 0 0 1 10 0'],
    [-21600000, 'A 5 5 0 0 1 0 0 A 5 5 0 0 1 10 0'],
    [16200000, 'A 5 5 0 1 1 5 -5'],
    [-5400000, 'A 5 5 0 0 0 5 -5'],
    [0, 'A 5 5 0 0 1 10 0'],
  ])('sweeps an arc by %d', (sweep, arcs) => {
    const definition = { pathList: [{ paths: [moveTo(10, 0), arcTo(5, 0, sweep)] }] }
    expect(draw(definition, 10, 10).map(rounded)).toEqual([`M 10 0 ${arcs}`])
  })

  it('goes on where an outline began once that is closed', () => {
    const closed = [moveTo(10, 0), lineTo(50, 50), { action: 'close' }]
    // The arc starts from (10, 0), with its centre at (5, 0), and not from (50, 50), the last
    // point before the close.
    expect(draw({ pathList: [{ paths: [...closed, arcTo(5, 0, 5400000)] }] }, 100, 100)).toEqual([
      'M 10 0 L 50 50 Z A 5 5 0 0 1 5 5',
    ])
  })

  it('cannot change its box or what built-in guides mean', () => {
    const definition: GeometryDefinition = {
      adjustValueList: [{ name: 'h', fmla: 'val 7' }],
      shapeGuideList: [
        { name: 'w', fmla: 'val 1' },
        { name: 'hc', fmla: 'val 2' },
        { name: '__proto__', fmla: 'val 3' },
      ],
      pathList: [
        { paths: [moveTo('w', 'h'), lineTo('hc', '__proto__'), lineTo('21600', 'toString')] },
      ],
    }
    // The box stays 40 by 20 and `hc` stays 20, while `__proto__` is a guide name like others.
    // Names that no guide has, even `toString`, count as 0.
    expect(draw(definition, 40, 20)).toEqual(['M 40 20 L 20 3 L 0 0'])
  })

  it('leaves out unknown commands, curves with too few points and outlines without a finite place', () => {
    const point = { x: 1, y: 1 }
    const definition: GeometryDefinition = {
      shapeGuideList: [{ name: 'far', fmla: '*/ w 1 0' }],
      pathList: [
        { paths: [moveTo(1, 2), { action: 'quadBezTo', points: [point] }, { action: 'spin' }] },
        { paths: [moveTo('far', 0)] },
        { paths: [moveTo(3, 4), moveTo(5, 6), lineTo('far', 0), moveTo(7, 8)] },
      ],
    }
    // Dividing by 0 puts `far` at no finite place. That costs the third path only the part begun
    // at (5, 6); the parts before and after it stay. A path with nothing left still keeps its
    // entry, as an empty string.
    expect(draw(definition, 10, 10)).toEqual(['M 1 2', '', 'M 3 4 M 7 8'])
  })

  it.each<[string, unknown]>([
    ['a formula that cannot be read', { shapeGuideList: [{ name: 'x', fmla: 'nonsense 1' }] }],
    ['a command without its point', { pathList: [{ paths: [{ action: 'lnTo' }] }] }],
    ['a path without commands', { pathList: [{}] }],
    ['a list that is none', { pathList: { length: 1 } }],
  ])('is a rectangle when it has %s', (_fault, definition) => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    const geometry = customGeometryOf(definition as GeometryDefinition)
    expect(geometry.getPresetType()).toBe('rect')
    expect(customGeometryOf(definition as GeometryDefinition)).toBe(geometry)
    // Asking twice with the same definition object gives the same geometry, so the fault is logged
    // once and not at each call.
    expect(log).toHaveBeenCalledOnce()
  })
})
