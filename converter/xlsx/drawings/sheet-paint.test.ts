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

/** How many of a hundred figures are drawn, each a thousand rows below the one before. */
function countDrawn(height: number, rows: Record<number, object> = {}): number {
  const paint = new SheetPaint({ rows })
  const places = Array.from({ length: 100 }, (_, index) =>
    between(index * 1000, index * 1000 + height),
  )
  return places.filter(place => paint.reduce(figure, place) === figure).length
}

it('leaves out texts that would take a browser too long', () => {
  const paint = new SheetPaint({})
  const content = makeElement('xdr:txBody', {}, ['x'.repeat(900)])
  const text = { content, anchor: 't', insets: { left: 0, top: 0, right: 0, bottom: 0 } } as const
  const written = { ...figure, box: uprightBox(10, 10), text }
  const texts = Array.from({ length: 300 }, () => paint.reduce(written, between(0, 2)).text)
  expect(texts.filter(Boolean).length).toBe(199)
  expect(paint.reduce(written, between(1000, 1002)).text).toBe(text)
})

it('counts controls among the texts that are seen together', () => {
  const paint = new SheetPaint({})
  const control = makeElement('v:shape', {}, ['x'.repeat(900)])
  const drawn = Array.from({ length: 300 }, () => paint.addControl(control, between(0, 2)))
  expect(drawn.filter(Boolean)).toHaveLength(200)
  expect(paint.addControl(control, between(1000, 1002))).toBe(true)
})

it('leaves out charts that lie on too many others', () => {
  const paint = new SheetPaint({})
  const chart = {} as ChartConfigJson
  const admit = (width: number, top: number) =>
    paint.admit(chart, uprightBox(width, 800), between(top, top + 40))
  expect(Array.from({ length: 50 }, () => admit(1000, 0)).filter(Boolean)).toHaveLength(20)
  expect(admit(1000, 1000)).toBeDefined()
  expect(Array.from({ length: 300 }, () => admit(10, 2000)).filter(Boolean)).toHaveLength(200)
})

it('counts together what is seen together', () => {
  const hidden = Object.fromEntries(
    Array.from({ length: 100_000 }, (_, row) => [row, { hidden: true }]),
  )
  const low = Object.fromEntries(Array.from({ length: 100_000 }, (_, row) => [row, { h: 0.01 }]))
  expect(countDrawn(40)).toBe(100)
  expect(countDrawn(40, hidden)).toBe(40)
  expect(countDrawn(40, low)).toBe(40)
  expect(countDrawn(100_000)).toBe(40)
})
