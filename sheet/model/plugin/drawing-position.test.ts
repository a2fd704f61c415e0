/*
 * Checks that incomplete or odd positions come out whole, in one of the known types.
 */
import { expect, it } from 'vitest'
import { normalizeDrawingPosition } from './drawing-position.ts'

const anchor = { row: 1, col: 2, rowOffset: 3, colOffset: 4 }

it.each([
  [
    { top: 10.6, left: 'x', width: 100, height: 50 },
    { type: 0, top: 11, left: 0, width: 100, height: 50 },
  ],
  [
    { type: 2, from: { ...anchor, rowOffset: 2.5 }, to: anchor, width: 5, height: 5 },
    { type: 2, from: anchor, to: anchor },
  ],
  [
    { type: 7, from: anchor },
    { type: 2, from: anchor, to: { row: 0, col: 0, rowOffset: 0, colOffset: 0 } },
  ],
])('places a drawing given as %j', (given, expected) => {
  // toEqual fails on surplus members, so the second case also proves that width and height are
  // dropped.
  expect(normalizeDrawingPosition(given)).toEqual(expected)
})
