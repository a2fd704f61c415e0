/*
 * Expects keepDirection to change the angle of a linear gradient so that its colours look the same
 * on a mirrored or turned shape.
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../../xml/make-element.ts'
import { childElement } from '../../../xml/xml-element.ts'
import { keepDirection } from './fill.ts'

const box = { x: 0, y: 0, width: 4, height: 2, turn: 0 }

// From 30°, mirroring gives 180 - 30 = 150, and a quarter turn gives 30 - 90, which is 300.
it.each([
  ['mirrored', { flipH: true }, 150],
  ['put upside down', { flipV: true }, 330],
  ['turned', { turn: Math.PI / 2 }, 300],
  ['mirrored, then turned', { flipH: true, turn: Math.PI / 2 }, 240],
])('lets colours run in the same direction over a shape that is %s', (_, change, degrees) => {
  const fill = makeElement('a:gradFill', {}, [makeElement('a:lin', { ang: 30 * 60_000 })])
  const line = childElement(keepDirection(fill, { ...box, ...change }), 'a:lin')
  expect(Number(line?.attributes.ang) / 60_000).toBe(degrees)
})
