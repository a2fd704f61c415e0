import { expect, it } from 'vitest'
import { RoomBeside } from './room-beside.ts'

it.each([
  ['below a drawing that leaves a hair of the line free', 599.99, 100],
  ['beside one that leaves room', 500, 0],
])('has an empty line stand %s', (_where, right, above) => {
  const stretch = { firstLine: 0, obstacles: [{ left: 0, top: 0, right, bottom: 100 }] }
  const needs = { height: 20, firstHeight: 20, width: 0, direction: 'ltr' } as const
  const rooms = new RoomBeside([stretch], needs)
  expect(rooms.next({ width: 600 }, 0, 0).above ?? 0).toBe(above)
})
