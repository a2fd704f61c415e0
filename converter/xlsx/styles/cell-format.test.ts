/*
 * Checks when a table's letter colour replaces the black stored in a cell.
 */
import { expect, it } from 'vitest'
import { layUnder } from './cell-format.ts'

// White is only 38 of 255 steps above d9d9d9, too close to read, so black stays there.
it.each([
  [undefined, 'ffffff'],
  ['1f4e78', 'ffffff'],
  ['d9d9d9', '000000'],
])('has letters over a fill of #%s that can be read, in a table with white ones', (fill, color) => {
  const cell = { font: { c: '000000' }, fill, alignment: {}, numberFormat: '' }
  expect(layUnder(cell, { font: { c: 'ffffff', b: true } }).font).toEqual({ c: color, b: true })
})
