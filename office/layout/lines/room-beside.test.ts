import { expect, it } from 'vitest'
import type { LineNeeds } from './line-needs.ts'
import { RoomBeside } from './room-beside.ts'

const needsOf = (width: number): LineNeeds => ({
  height: 20,
  firstHeight: 20,
  width,
  clearLines: new Set(),
  direction: 'ltr',
})

it.each([
  ['below a drawing that leaves a hair of the line free', 599.99, 100],
  ['beside one that leaves room', 500, 0],
])('has an empty line stand %s', (_where, right, above) => {
  const stretch = { firstLine: 0, obstacles: [{ left: 0, top: 0, right, bottom: 100 }] }
  const rooms = new RoomBeside([stretch], needsOf(0))
  expect(rooms.next({ width: 600 }, 0, 0).above ?? 0).toBe(above)
})

it.each([
  ['above a drawing that leaves it just enough room', 20, 0],
  ['below one that leaves it a fifth of a px too little', 19.8, 100],
])('has a line stand %s', (_where, top, above) => {
  // The line counts as reaching to 20 - 0.1 = 19.9 px, so a drawing at 20 is clear of it, while
  // one at 19.8 sends it down to 100.
  const stretch = { firstLine: 0, obstacles: [{ left: 0, top, right: 600, bottom: 100 }] }
  const rooms = new RoomBeside([stretch], needsOf(30))
  expect(rooms.next({ width: 600 }, 0, 0).above ?? 0).toBe(above)
})

it('has a line stand below all drawings where its author wanted nothing beside it', () => {
  const obstacles = [
    { left: 250, top: 0, right: 350, bottom: 100 },
    { left: 0, top: 90, right: 50, bottom: 150 },
  ]
  const rooms = new RoomBeside([{ firstLine: 0, obstacles }], needsOf(30))
  expect(rooms.next({ width: 600 }, 0, 0).margin).toEqual([0, 350])
  // The free part right of the first drawing is dropped. From 20 the line goes to 100, meets the
  // second drawing there and ends up at 150, which is 130 below 20.
  expect(rooms.nextBelow({ width: 600 }, 20, 1)).toEqual({ width: 600, above: 130 })
})
