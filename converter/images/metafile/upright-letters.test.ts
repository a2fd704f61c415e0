import { expect, it } from 'vitest'
import { placeUpright } from './upright-letters.ts'

it('gives a letter of two units the room of one, and turns it like others', () => {
  const { x, turns } = placeUpright('𠮷中', [], 100, 0)
  expect([x[0], x[2]]).toEqual([88, 188])
  expect([turns[0], turns[2]]).toEqual([-90, -90])
})
