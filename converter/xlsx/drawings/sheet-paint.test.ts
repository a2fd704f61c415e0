import { expect, it } from 'vitest'
import { uprightBox } from '../../drawing/box.ts'
import type { ChartConfigJson } from '../../drawing/chart/chart-json.ts'
import type { ShapeFigure } from '../../drawing/figure.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { Position } from './position.ts'
import { SheetPaint } from './sheet-paint.ts'

const figure: ShapeFigure = {
  kind: 'shape',
  box: uprightBox(1000, 800),
  outline: { type: 'star5' },
  fill: undefined,
}

const corner = (row: number) => ({ row, col: 0, rowOffset: 0, colOffset: 0 })
const between = (top: number, bottom: number): Position => ({
  type: 2,
  from: corner(top),
  to: corner(bottom),
})

const chart = {} as ChartConfigJson

/** How many of so many things are drawn. */
const count = (all: number, draw: () => unknown): number =>
  Array.from({ length: all }, draw).filter(Boolean).length

/** How many of a hundred charts are drawn, each a thousand rows below the one before. */
function countDrawn(height: number, rows: Record<number, object> = {}): number {
  const paint = new SheetPaint('one', { rows })
  let row = 0
  return count(100, () => {
    row += 1000
    return paint.admit(chart, figure.box, between(row, row + height))
  })
}

it('leaves out texts that would take a browser too long', () => {
  const paint = new SheetPaint('one', {})
  const content = makeElement('xdr:txBody', {}, ['x'.repeat(900)])
  const text = { content, anchor: 't', insets: { left: 0, top: 0, right: 0, bottom: 0 } } as const
  const written = { ...figure, box: uprightBox(10, 10), text }
  const drawn = count(1000, () => paint.reduce(written, between(0, 2)).text)
  expect(drawn).toBeGreaterThan(200)
  expect(drawn).toBeLessThan(800)
  expect(paint.reduce(written, between(1000, 1002)).text).toBe(text)
})

it('counts controls among the texts that are seen together', () => {
  const paint = new SheetPaint('one', {})
  const control = makeElement('v:shape', {}, ['x'.repeat(900)])
  const drawn = count(1000, () => paint.addControl(control, between(0, 2)))
  expect(drawn).toBeGreaterThan(200)
  expect(drawn).toBeLessThan(800)
  expect(paint.addControl(control, between(1000, 1002))).toBe(true)
})

it('leaves out charts that lie on too many others', () => {
  const paint = new SheetPaint('one', {})
  const drawn = count(100, () => paint.admit(chart, uprightBox(1000, 800), between(0, 40)))
  expect(drawn).toBeGreaterThan(10)
  expect(drawn).toBeLessThan(50)
  expect(paint.admit(chart, uprightBox(1000, 800), between(1000, 1040))).toBeDefined()
  const small = count(1000, () => paint.admit(chart, uprightBox(10, 800), between(2000, 2040)))
  expect(small).toBeGreaterThan(50)
  expect(small).toBeLessThan(400)
})

it('counts together what is seen together', () => {
  const hidden = Object.fromEntries(
    Array.from({ length: 102_000 }, (_, row) => [row, { hidden: true }]),
  )
  const low = Object.fromEntries(Array.from({ length: 102_000 }, (_, row) => [row, { h: 0.01 }]))
  expect(countDrawn(40)).toBe(100)
  for (const drawn of [countDrawn(40, hidden), countDrawn(40, low), countDrawn(200_000)]) {
    expect(drawn).toBeLessThan(50)
  }
})
