/*
 * Checks `placeAround` on a very long list.
 */
import { expect, it } from 'vitest'
import { type Place, placeAround } from './place.ts'

it('finds the box around more shapes than a function can be called with', () => {
  // Turned about (5, 15), the first spans -5 to 15 across; the last ends at 200009.
  const places = Array.from(
    { length: 200_000 },
    (_, x): Place => ({ x, y: 5, width: 10, height: 20, turn: x === 0 ? Math.PI / 2 : 0 }),
  )
  const { x, y, width, height } = placeAround(places)
  expect([x, y, width, height]).toEqual([-5, 5, 200_014, 20])
})
