/*
 * Runs `placeNote` on boxes in percent of the page and compares the sides that it sets.
 */
import { expect, it } from 'vitest'
import { type PageBox, placeNote } from './note-place.ts'

it.each<[string, PageBox, object]>([
  ['to the right of its sign', [10, 20, 15, 22], { left: '16%', top: '20%' }],
  ['to its left at the right margin', [90, 20, 95, 22], { right: '11%', top: '20%' }],
  ['below words that fill the line', [10, 20, 90, 22], { left: '10%', top: '23%' }],
  ['up from a sign at the foot of the page', [10, 90, 15, 95], { left: '16%', bottom: '5%' }],
  ['above the last words of a page', [10, 90, 90, 95], { left: '10%', bottom: '11%' }],
])('opens a note %s', (_place, box, sides) => {
  // All sides start empty, so a case also fails if `placeNote` sets one that it doesn't list.
  const style = { left: '', top: '', right: '', bottom: '' }
  placeNote(style, box)
  expect(style).toEqual({ left: '', top: '', right: '', bottom: '', ...sides })
})
