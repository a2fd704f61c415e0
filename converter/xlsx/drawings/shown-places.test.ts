import { expect, it } from 'vitest'
import type { Position } from './position.ts'
import { SheetGrid } from './sheet-grid.ts'
import { ShownPlaces } from './shown-places.ts'

const corner = (row: number, rowOffset: number) => ({ row, rowOffset, col: 1, colOffset: 0 })
const between = (from: readonly [number, number], to: readonly [number, number]): Position => ({
  type: 2,
  from: corner(...from),
  to: corner(...to),
})

it('leaves pictures as high as they were in rows that are shown higher, and others where they lie on them', () => {
  const picture = between([2, 0], [4, 0])
  const other = between([3, 0], [5, 0])
  // Rows of 14 px become 21 px high.
  const places = new ShownPlaces(new SheetGrid({ global: { h: 14 } }), [other, picture])
  expect(places.place(picture)).toEqual(between([2, 0], [3, 7]))
  expect(places.place(other)).toEqual(between([2, 14], [3, 21]))
  // An arrow from the first picture to a text
  expect(places.place(between([2, 7], [9, 7]))).toEqual(between([2, 7], [9, 10.5]))
})
