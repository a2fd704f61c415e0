import { expect, it } from 'vitest'
import type { Position } from './position.ts'
import { SheetGrid } from './sheet-grid.ts'
import { ShownPlaces } from './shown-places.ts'

type Cell = readonly [row: number, rowOffset: number, col?: number]

const corner = ([row, rowOffset, col = 1]: Cell) => ({ row, rowOffset, col, colOffset: 0 })
const between = (from: Cell, [row, rowOffset, col = 2]: Cell): Position => ({
  type: 2,
  from: corner(from),
  to: corner([row, rowOffset, col]),
})
// Rows of 14 px become 21 px high.
const openPlaces = (...pictures: Position[]) =>
  new ShownPlaces(new SheetGrid({ global: { h: 14 } }), pictures)

it('leaves pictures as high as they were in rows that are shown higher, and others where they lie on them', () => {
  const picture = between([2, 0], [4, 0])
  const other = between([3, 0], [5, 0])
  const places = openPlaces(other, picture)
  expect(places.place(picture)).toEqual(between([2, 0], [3, 7]))
  expect(places.place(other)).toEqual(between([2, 14], [3, 21]))
  // From the first picture to a text
  const [from, to] = [
    [3, 7],
    [9, 7],
  ] as const
  expect(places.placeLines(between(from, to))).toEqual(between([2, 21], [9, 10.5]))
  expect(places.place(between(from, to))).toEqual(between([2, 21], [8, 21]))
})

it('leaves a picture at its row where it only touches the one above', () => {
  const [upper, lower] = [between([2, 0], [4, 0]), between([4, 0], [6, 0])]
  expect(openPlaces(upper, lower).place(lower)).toEqual(between([4, 0], [5, 7]))
})

it('moves what lies on a picture with one side as a whole', () => {
  const places = openPlaces(between([0, 0], [12, 0]))
  expect(places.place(between([6, 0, 0], [9, 0]))).toEqual(between([3, 21, 0], [5, 21]))
})
