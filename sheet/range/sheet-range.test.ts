/*
 * Checks how ranges follow inserted, removed and moved lines. Hand-worked cases come first, along
 * with comparison, direction and the active cell. The second part runs every span of nine lines,
 * on both axes, against arrays in which a line keeps its old number while its index is its new
 * place. Reading a changed range through such an array tells which old lines it holds.
 */
import { describe, expect, it } from 'vitest'
import type { Axis } from './coord.ts'
import { HighlightRange } from './highlight-range.ts'
import { createMoveSections, type MoveSections } from './move-sections.ts'
import { RangeType } from './range-place.ts'
import { SheetRange } from './sheet-range.ts'

const rows = (from: number, to: number) => new SheetRange(from, 0, to, 4)
const rowsOf = (range: SheetRange | null) => range && [range.from.row, range.to.row]

it('follows removed rows', () => {
  // Rows 3 to 7 go. Of 5 to 10 three rows are lost and two more vanish before it, which gives 3 to
  // 5. Of 2 to 5 only row 2 stays, and 3 to 3 has nothing left.
  const removed = [rows(5, 10), rows(2, 5), rows(3, 3)].map(range => {
    return range.removeRowCol('row', 3, 5) && rowsOf(range)
  })
  expect(removed).toEqual([[3, 5], [2, 2], false])
  expect(
    [rows(5, 10).diffRow(8, 13), rows(5, 10).diffRow(1, 2), rows(5, 10).diffRow(0, 21)].map(rowsOf),
  ).toEqual([[5, 7], [3, 8], null])
})

it('grows whole columns by new rows, wherever these are', () => {
  const columns = new SheetRange(0, 1, 99, 2, RangeType.col)
  // A plain range ending at row 99 would stay as it is, since row 500 lies beyond it.
  columns.createRowCol('row', 500, 3)
  expect(columns.toArray()).toEqual([0, 1, 102, 2])
})

it('tells where a moved range went', () => {
  // Rows 2 to 3 and 4 to 8 trade places. Forward, the first block counts as moved: 2 to 3 land at
  // 7 to 8, and 1, 4 and 5 close up to 1 to 3. Backward, it is the second: 4 to 5 land at 2 to 3,
  // which cuts the rest into 1 and 7 to 8.
  const forward = rows(1, 5).moveAndSplit('row', createMoveSections(2, 2, 5, false))
  const backward = rows(1, 5).moveAndSplit('row', createMoveSections(2, 2, 5, true))
  const read = (parts: typeof forward) => [parts.remain, parts.bottom, parts.splited].map(rowsOf)
  expect(read(forward)).toEqual([[1, 3], null, [7, 8]])
  expect(read(backward)).toEqual([
    [1, 1],
    [7, 8],
    [2, 3],
  ])
})

it('compares whole rows and columns by what they span', () => {
  const all = (row: number) => new SheetRange(0, 0, row, 5, RangeType.all)
  const wholeRows = new SheetRange(0, 0, 5, 9, RangeType.row)
  const cells = new SheetRange(5, 9, 0, 0)
  expect(all(3).isEqual(all(8))).toBe(true)
  expect(wholeRows.isEqual(cells)).toBe(false)
  expect(wholeRows.includesRange(cells)).toBe(true)
  expect(cells.includesRange(wholeRows)).toBe(false)
  expect(cells.includes({ row: -1, col: 4 })).toBe(true)
  expect(cells.includes({ row: -1, col: 4 }, false)).toBe(false)
  expect(cells.getBordersSharedWith(cells)).toEqual(['top', 'right', 'bottom', 'left'])
})

it('keeps the side from which it was drawn', () => {
  const range = new SheetRange(5, 2, 3, 8)
  // Growing sets the corners to top left and bottom right first, so the direction has to be read
  // before and restored after.
  range.expandByRange(new SheetRange(9, 9, 9, 9))
  expect([range.getDirection(), range.from, range.to]).toEqual([
    'SW-NE',
    { row: 9, col: 2 },
    { row: 3, col: 9 },
  ])
})

it('selects the first cell when the active one is removed', () => {
  const range = new HighlightRange(2, 2, 6, 6, RangeType.cell, new SheetRange(4, 4, 4, 4))
  expect(range.removeRowCol('row', 4, 1)).toBe(true)
  expect(range.highlight.toArray()).toEqual([2, 2, 2, 2])
})

describe('against a plain set of cells', () => {
  const size = 9
  /** Each line as its number before the change; null for a new one. */
  type Lines = (number | null)[]
  const start: Lines = Array.from({ length: size }, (_, line) => line)

  const insert = (lines: Lines, at: number, count: number): Lines => [
    ...lines.slice(0, at),
    ...Array.from({ length: count }, () => null),
    ...lines.slice(at),
  ]
  // Works only for blocks that touch and end within the array: lines between them would be lost.
  const swap = (lines: Lines, { sec: [first, second] }: MoveSections): Lines => [
    ...lines.slice(0, first.start),
    ...lines.slice(second.start, second.end + 1),
    ...lines.slice(first.start, first.end + 1),
    ...lines.slice(second.end + 1),
  ]
  /** The lines that the ranges hold, as they were called before. */
  const listHeld = (axis: Axis, lines: Lines, ranges: (SheetRange | null)[]) =>
    ranges
      .flatMap(range => (range ? (axis === 'row' ? range.listRows() : range.listCols()) : []))
      .map(line => lines[line])
      .sort((a, b) => Number(a) - Number(b))

  // Hands over a function instead of a range because the operations change ranges in place, so
  // each check needs a fresh one. Row ranges are drawn from the bottom up and column ranges from
  // left to right, which covers both directions.
  function forEveryRange(visit: (range: () => SheetRange, held: number[], axis: Axis) => void) {
    for (const axis of ['row', 'col'] as const) {
      for (let from = 0; from < size; from++) {
        for (let to = from; to < size; to++) {
          const held = Array.from({ length: to - from + 1 }, (_, at) => from + at)
          visit(
            () => (axis === 'row' ? rows(to, from) : new SheetRange(0, from, 3, to)),
            held,
            axis,
          )
        }
      }
    }
  }

  it('holds the same lines after insertions and removals', () => {
    forEveryRange((create, held, axis) => {
      for (let at = 0; at < size; at++) {
        const grown = create()
        grown.createRowCol(axis, at, 2)
        const inserted = insert(start, at, 2)
        // New lines inside the range join it and read as null: 2 to 4 with two lines inserted at 3
        // becomes 2 to 6.
        expect(listHeld(axis, inserted, [grown]).filter(line => line !== null)).toEqual(held)

        const kept = create()
        // Here new lines must stay out, so nothing is filtered: 2 to 4 splits into 2 and 5 to 6.
        const rest = kept.insertAndSplit(axis, at, 2)
        expect(listHeld(axis, inserted, [kept, rest])).toEqual(held)

        const shrunk = create()
        const isLeft = shrunk.removeRowCol(axis, at, 2)
        const expected = held.filter(line => line < at || line >= at + 2)
        const removed = [...start.slice(0, at), ...start.slice(at + 2)]
        // After a false answer the range still has its old lines, so it must not be read.
        expect(listHeld(axis, removed, isLeft ? [shrunk] : [])).toEqual(expected)
      }
    })
  })

  it('holds the same lines after moves', () => {
    forEveryRange((create, held, axis) => {
      for (const [at, amount1, amount2] of [
        [0, 1, 1],
        [2, 2, 3],
        [1, 4, 1],
        [3, 1, 5],
      ] as const) {
        for (const isBackward of [false, true]) {
          const sections = createMoveSections(at, amount1, amount2, isBackward)
          const lines = swap(start, sections)
          const { remain, bottom, splited } = create().moveAndSplit(axis, sections)
          expect(listHeld(axis, lines, [remain, bottom, splited])).toEqual(held)

          // As one rectangle it loses or wins the lines that it answers.
          const moved = create()
          const changed = new Set(listHeld(axis, start, [moved.move(axis, sections)]))
          const expected = start.filter(line => held.includes(line!) !== changed.has(line!))
          expect(listHeld(axis, lines, [moved])).toEqual(expected)
        }
      }
    })
  })
})
