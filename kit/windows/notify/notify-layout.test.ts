/*
 * Checks the list and stack layouts on plain sizes, without a page; the middle card is higher, so
 * mixed-up heights would show.
 */
import { expect, it } from 'vitest'
import { layOutAsList, layOutAsStack } from './notify-layout.ts'

const cards = [
  { width: 360, height: 60 },
  { width: 360, height: 90 },
  { width: 360, height: 60 },
]

it.each([
  {
    corner: 'tr',
    places: [
      [-360, 0],
      [-360, 66],
      [-360, 162],
    ],
  },
  {
    corner: 'bl',
    places: [
      [0, -60],
      [0, -156],
      [0, -222],
    ],
  },
])('lists notices from the corner $corner on', ({ corner, places }) => {
  // From the top, the third lies at 60 + 6 + 90 + 6 = 162; from the bottom, its own height is
  // added: -162 - 60 = -222.
  expect(layOutAsList(cards, corner, 6).map(({ x, y }) => [x, y])).toEqual(places)
})

it('stacks notices, each as high as the newest and narrower than the one before it', () => {
  const stack = layOutAsStack(cards, 'tr', 8, 2)
  expect(stack.map(({ y, isVisible }) => [y, isVisible])).toEqual([
    [0, true],
    [8, true],
    [16, false],
  ])
  // Each card loses 8 px per side: 360 - 16 = 344, then 328.
  expect(stack.map(({ scaleX }) => Math.round(scaleX * 360))).toEqual([360, 344, 328])
  expect(stack[1]!.scaleY * 90).toBe(60)
})

// Scaling must not divide by a size of 0.
it('stacks notices of a hidden page, which have no size', () => {
  const hidden = { width: 0, height: 0 }
  const [, behind] = layOutAsStack([hidden, hidden], 'tr', 8)
  expect([behind!.scaleX, behind!.scaleY]).toEqual([1, 1])
})
