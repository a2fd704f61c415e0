/*
 * Checks that `within` reads the font's size from either property, and not its weight.
 */
import { expect, it } from 'vitest'
import { within, withinRoot } from './surroundings.ts'

const element = { name: 'g', attributes: new Map(), style: new Map(), children: [], pictureCost: 0 }

it.each([
  ['font', '700 12px Arial', 12],
  ['font', 'italic 700 2em/1.5 Arial', 32],
  ['font-size', '14', 14],
])('finds the size in %s: %s', (property, value, expected) => {
  // The size around it is 16, so 2em gives 32.
  const styled = { ...element, style: new Map([[property, value]]) }
  expect(within(styled, withinRoot(element)).fontSize).toBeCloseTo(expected)
})
