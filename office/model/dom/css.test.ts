/*
 * Pins down how CSS values are read, mostly as tables of an input and its result. Colours not
 * written in six or eight hexadecimal digits may go through a 2D canvas, so the tests need an
 * environment that has one.
 */
import { expect, it } from 'vitest'
import { convertCssUnit, parseCssLength } from '#common/css-units.ts'
import { normalizeColor } from './color.ts'
import { normalizeBorderStyle } from './css-values.ts'
import { splitFontFamilies } from './font-families.ts'

// The fourth argument is what 100% stands for: 50% of 200 px are 100 px, and 30 px of 120 px are
// 25%. An empty unit marks a plain factor, so 0.25 becomes 25%.
it.each<[Parameters<typeof convertCssUnit>, number]>([
  [[12, 'pt', 'px'], 16],
  [[1, 'in', 'cm'], 2.54],
  [[5, 'PT', 'pt'], 5],
  [[50, '%', 'px', 200], 100],
  [[30, 'px', '%', 120], 25],
  [[0.25, '', '%'], 25],
])('converts %j to %d', (args, expected) => {
  expect(convertCssUnit(...args)).toBeCloseTo(expected, 10)
})

it('has no number for shares of nothing and for units that it does not know', () => {
  expect([convertCssUnit(10, '%', 'px'), convertCssUnit(3, 'em', 'px')]).toEqual([
    Number.NaN,
    Number.NaN,
  ])
})

it('reads lengths', () => {
  expect(parseCssLength('12pt', 'px')).toBe(16)
  expect(parseCssLength(' 1.5in ', 'pt')).toBe(108)
  expect(parseCssLength('10', 'px', 3)).toBe(30)
  expect(parseCssLength(10, 'px')).toBeNaN()
  expect(parseCssLength('auto', 'px')).toBeNaN()
  expect(parseCssLength(`1${'a'.repeat(200_000)}!`, 'px')).toBeNaN()
})

// "inherit" and "constructor" reach the canvas, which ignores them; "currentColor" and
// "WindowText" are turned away before it. An alpha of 0.5 × 255 = 127.5 rounds to 128, in digits
// 80.
it.each<[...Parameters<typeof normalizeColor>, string | null]>([
  ['ABC', {}, '#aabbcc'],
  ['#a1b2c300', {}, 'transparent'],
  ['#a1b2c300', { disableTransparent: true }, null],
  ['#A1B2C3', { simple: true, format: 'hexa' }, '#a1b2c3ff'],
  ['red', { simple: true }, null],
  ['rgba(255, 255, 255, 0.5)', { format: 'hexa' }, '#ffffff80'],
  ['hsl(120, 100%, 50%)', {}, '#00ff00'],
  ['RebeccaPurple', {}, '#663399'],
  ['rgba(9, 9, 9, 0)', {}, 'transparent'],
  ['currentColor', {}, null],
  ['WindowText', {}, null],
  ['inherit', {}, null],
  ['constructor', {}, null],
  ['', {}, null],
  [12, {}, null],
])('reads the colour %j with %j as %j', (value, options, color) => {
  expect(normalizeColor(value, options)).toBe(color)
})

it('reads font lists and border styles', () => {
  const families = `"Times New Roman", 'Noto Sans',, serif`
  // The empty piece between the two commas is dropped.
  expect(splitFontFamilies(families)).toEqual(['Times New Roman', 'Noto Sans', 'serif'])
  expect(splitFontFamilies(families, 1)).toEqual(['Times New Roman'])
  expect(['double', 'dotted', ''].map(normalizeBorderStyle)).toEqual(['solid', 'dotted', null])
})
