/*
 * Sends the same figure through `reduceFigure` again and again with one `PageBudget`, and looks at
 * when and how it comes back reduced. Calls use up the budget, so each test creates its own.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { PageBudget } from '#common/painting/page-budget.ts'
import { reduceFigure } from './affordable-figure.ts'
import { uprightBox } from './box.ts'
import type { Line, Outline, ShapeFigure } from './figure.ts'

const page = { width: 800, height: 1000 }
const noSides = { left: 0, right: 0, top: 0, bottom: 0 }
const red = { color: '#ff0000', opacity: 1 }
const stops = [{ at: 0, ...red }]
/**
 * It has `color` and `opacity` beside `blend`, so it equals `red` once the blend is gone, which
 * the last test expects.
 */
const gradient = { ...red, blend: { kind: 'gradient', stops, deg: 0, isScaled: false } } as const
const line: Line = { ...red, width: 2, start: 'none', end: 'none' }
const dotted: Line = { ...line, width: 1, dashes: [1, 1] }
const shadowOf = (blur: number) => ({ ...red, distance: 2, deg: 45, blur, turns: false })
const text = { content: { words: '', size: 1 }, anchor: 't', insets: noSides } as const
const small = { box: uprightBox(8, 8) }

/**
 * Steps 1 to the right per point while y alternates between 0 and `height`. 30,000 lines of height
 * 5 climb about 150,000 in all, 3000 of height 1000 about 3,000,000. The cost of a fill grows with
 * the square of the climb, so the fewer lines cost far more.
 */
const zigzag = (lineCount: number, height: number): Outline => {
  const points = Array.from({ length: lineCount }, (_, at) => ({ x: at, y: (at % 2) * height }))
  const paths = points.map(point => ({ action: 'L', point }))
  return { type: 'custom', definition: { pathList: [{ w: lineCount, h: 1000, paths }] } }
}
const turningBack = { type: 'curvedConnector3', adjustValues: { adj1: 2e7 } }

/**
 * `least` and `most` are inclusive bounds for the figures that come back whole; 0 and 0 mean that
 * even the first is reduced.
 */
type Case = [what: string, look: Partial<ShapeFigure>, least: number, most: number]
const cases: Case[] = [
  ['fills', { fill: red }, 2000, 6000],
  ['connectors across the page', { outline: { type: 'line' }, line }, 2000, 10_000],
  ['wide lines around little', { ...small, line: { ...line, width: 1000 } }, 2000, 6000],
  ['pictures', { fill: { name: 'a.png' } }, 100, 400],
  ['gradients', { fill: gradient }, 6, 20],
  ['small gradients', { ...small, fill: gradient }, 500, 1000],
  ['dotted frames', { outline: { type: 'rect' }, line: dotted }, 20, 100],
  ['dotted connectors that turn back far away', { outline: turningBack, line: dotted }, 0, 0],
  ['maps of 30,000 short lines', { outline: zigzag(30_000, 5), fill: red }, 40, 400],
  ['shapes that cross themselves 3000 times', { outline: zigzag(3000, 1000), fill: red }, 0, 0],
  ['shadows', { shadow: shadowOf(10) }, 3, 10],
  ['small shadows', { ...small, shadow: shadowOf(10) }, 200, 400],
  ['shadows that fade far', { shadow: shadowOf(200) }, 1, 5],
  ['shadows of boxes', { outline: { type: 'rect' }, fill: red, shadow: shadowOf(10) }, 20, 100],
  ['shadows of letters', { text: { ...text, shadow: shadowOf(4) } }, 3, 10],
  ['soft edges', { fill: red, softEdge: 10 }, 1, 5],
]

it.each(cases)('draws as many %s as a browser paints in time', (_, look, least, most) => {
  const budget = new PageBudget('Slide 3', page)
  const whole = uprightBox(page.width, page.height)
  // What a case doesn't set stays a star as large as the page, without a fill, so that cases about
  // lines or shadows pay for no fill.
  const star: ShapeFigure = {
    kind: 'shape',
    box: whole,
    outline: { type: 'star5' },
    fill: undefined,
  }
  const figure = { ...star, ...look }
  // One more than `most`, as otherwise a budget that lets everything through would still pass.
  const reduced = Array.from({ length: most + 1 }, () => reduceFigure(figure, budget))
  // A figure that loses nothing comes back as the same object, so identity tells whole ones from
  // reduced ones.
  const count = reduced.filter(one => one === figure).length
  expect(count).toBeGreaterThanOrEqual(least)
  expect(count).toBeLessThanOrEqual(most)
})

it('draws what shapes can do without in a plainer way, and leaves enough for the shapes', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Restores the console even if an expectation fails.
  onTestFinished(() => warn.mockRestore())
  const budget = new PageBudget('Slide 3', page)
  const figure: ShapeFigure = {
    kind: 'shape',
    box: uprightBox(page.width, page.height),
    outline: { type: 'star5' },
    fill: gradient,
    line: dotted,
    shadow: shadowOf(10),
  }
  const last = Array.from({ length: 300 }, () => reduceFigure(figure, budget)).at(-1)
  // `toEqual` treats a key that is undefined like one that is absent. The star outline must still
  // be there: shapes have to fit after their ornaments no longer do.
  expect(last).toEqual({
    ...figure,
    fill: red,
    line: { ...dotted, dashes: undefined },
    shadow: undefined,
  })
  // 300 figures may give only one warning per kind. Sorting makes the order in which the kinds run
  // out irrelevant.
  expect(warn.mock.calls.flat().sort()).toEqual(
    ['dashes', 'gradients and patterns', 'shadows'].map(
      what => `Slide 3 is shown without some ${what}: it would take too long to draw.`,
    ),
  )
})
