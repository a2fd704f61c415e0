/*
 * Checks the size in points that a shape gets from its element and the picture's own pixels.
 */
import { expect, it } from 'vitest'
import { descendant } from '../../xml/xml-element.ts'
import { pictureRun } from './html-picture.ts'

it('keeps the shape of a picture that fills its line, whatever share of the height it asks for', () => {
  const size = { width: '100%', height: '100%' }
  // The width is 9360 / 20 = 468 pt. The share of the height is ignored, so it follows as 468 *
  // 100 / 200 = 234.
  const run = pictureRun({ id: 'a', width: 200, height: 100 }, size, new Map())
  const shape = descendant(run, 'w:pict', 'v:shape')
  expect(shape?.attributes.style).toBe('width:468pt;height:234pt')
})

it('gives a picture that names no width of its own one beside the height that the page says', () => {
  // Sides of 0 count as 96 px each, a square: 40 px high is 30 pt, and the width follows.
  const run = pictureRun({ id: 'a', width: 0, height: 0 }, { height: '40' }, new Map())
  const shape = descendant(run, 'w:pict', 'v:shape')
  expect(shape?.attributes.style).toBe('width:30pt;height:30pt')
})
