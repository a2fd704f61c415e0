/*
 * Measures parsed shapes with `outlineOf` and whole drawings with `paintingCost`, without drawing
 * anything. Boxes may be larger than a shape but must hold all of it.
 */
import { expect, it } from 'vitest'
import { outlineOf } from './outline.ts'
import { paintingCost } from './painting-cost.ts'
import { parseSvg } from './parse-svg.ts'

const read = (markup: string) =>
  parseSvg(`<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100">${markup}</svg>`)!.root

// Boxes hold control points, not just curves: in the first path, (10, 20) mirrored at (10, 0)
// gives (10, -20), hence top -20.
it.each([
  ['M0 0C0 0 10 20 10 0S20 5 20 0', { left: 0, top: -20, right: 20, bottom: 20 }],
  ['M0 0q5 10 10 0t10 0t10 0', { left: 0, top: -10, right: 30, bottom: 10 }],
  ['M0 0C0 0 10 20 10 0L20 0S25 5 30 0', { left: 0, top: 0, right: 30, bottom: 20 }],
  ['M0 0L10 10z5L20 20', { left: 0, top: 0, right: 20, bottom: 20 }],
])('holds all of the curves in %s', (d, box) => {
  const [path] = read(`<path d="${d}"/>`).children
  expect(typeof path === 'object' && outlineOf(path)?.box).toEqual(box)
})

it('holds the shorter arc of a narrow ellipse', () => {
  const [path] = read('<path d="M-10 0A10 100 0 0 1 10 0"/>').children
  expect(typeof path === 'object' && outlineOf(path)?.box.top).toBeLessThanOrEqual(-100)
})

it('can tell what a dashed line as wide as the view costs', () => {
  const line = read('<line x2="100%" stroke="red" stroke-dasharray="2"/>')
  expect(paintingCost(line)).toBeLessThan(10)
})

it.each(['-1000000', '', '0x0'])(
  'goes by the real length of a line that says it is "%s" long',
  length => {
    // `statedLength` turns down all three values, so the dashes go by the path's own 90 units.
    // `Number` alone would take "0x0" for 0.
    const line = (more: string) =>
      paintingCost(read(`<path d="M0 0H90" stroke="red" stroke-dasharray="2" ${more}/>`))
    expect(line(`pathLength="${length}"`)).toBe(line(''))
  },
)
