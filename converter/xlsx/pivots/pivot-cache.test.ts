import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import { readItem } from './pivot-cache.ts'

// Times of day and those beyond a day would be the same otherwise.
it.each([
  ['1899-12-30T12:00:00', 0.5],
  ['1899-12-31T12:00:00', 1.5],
  ['2024-02-01T12:00:00', 45_323.5],
])('reads %s as the number that its cell has', (v, value) => {
  expect(readItem(makeElement('s:d', { v }))).toEqual({ type: 'datetime', value })
})
