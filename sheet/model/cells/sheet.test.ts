/*
 * Builds small sheets from JSON snapshots and asks them for data blocks, line sizes, visible
 * lines, colours and state. The sheet learns of hidden lines only through its `hidden` field, so
 * the tests that need them pass a plugin that puts itself there. Without it, a `hidden: true` in
 * the snapshot would not change a size or a search.
 */
import { expect, it } from 'vitest'
import { SheetRange } from '../../range/sheet-range.ts'
import { SheetPlugin } from '../plugin/sheet-plugin.ts'
import type { HiddenLines } from '../plugin/sheet-plugins.ts'
import type { CellsJson } from '../workbook/snapshot.ts'
import { createSheet } from '../workbook/testing/create-workbook.ts'
import type { Sheet } from './sheet.ts'

class HidingPlugin extends SheetPlugin implements HiddenLines {
  constructor(sheet: Sheet) {
    super(sheet, 'orliHideRowCol')
  }
  override enablePlugin() {
    this.sheet.hidden = this
  }
  isHiddenRow(row: number) {
    return this.sheet.getDataModel().getRowInfo(row)?.hidden ?? false
  }
  isHiddenCol(col: number) {
    return this.sheet.getDataModel().getColInfo(col)?.hidden ?? false
  }
}

/** A letter is a value, a point an empty cell. */
function createCells(lines: string[]): CellsJson {
  // Positions become keys, so ".a" as the first line gives { 0: { 0: null, 1: { v: 'a' } } }.
  return Object.fromEntries(
    lines.map((line, row) => [
      row,
      Object.fromEntries([...line].map((v, col) => [col, v === '.' ? null : { v }])),
    ]),
  )
}

// A diagonal touch alone doesn't count, but each step looks along the whole new edge. In the last
// case (1, 1) meets the start only at a corner; once the block has grown down to row 1, column 1
// borders on it and joins.
it.each([
  {
    name: 'a block',
    lines: ['......', '.aaa..', '.aaa..', '.aaa..'],
    from: [2, 2],
    to: [1, 1, 3, 3],
  },
  {
    name: 'but not its corner',
    lines: ['a.....', '.aa...', '.aa...', '...a..'],
    from: [1, 1],
    to: [1, 1, 2, 2],
  },
  {
    name: 'what touches a grown edge',
    lines: ['a.....', 'aa....'],
    from: [0, 0],
    to: [0, 0, 1, 1],
  },
])('grows a selection over $name', ({ lines, from: [row, col], to }) => {
  const sheet = createSheet({ cells: createCells(lines) })
  expect(sheet.getNonEmptyNeighborRange([row!, col!, row!, col!])).toEqual(to)
})

it('cuts off what the header row leaves empty', () => {
  const sheet = createSheet({ cells: createCells(['......', '..aa..', 'aaaaa.', '......']) })
  // The first row with data is row 1, filled in columns 2 and 3 only. Columns 0, 1 and 4 are cut
  // although row 2 has values there.
  const find = (range: SheetRange) => sheet.findSuggestionDataRange(range)?.toArray()
  expect(find(new SheetRange(0, 0, 9, 9))).toEqual([1, 2, 2, 3])
  expect(find(new SheetRange(5, 5, 9, 9))).toBeUndefined()
})

it('measures rows and columns', () => {
  const sheet = createSheet(
    {
      rows: { 0: { h: 10 }, 1: { h: 50 }, 2: { h: 50, hidden: true } },
      cols: { 0: { w: 0 }, 1: { w: 40 }, 2: { hidden: true } },
      global: { w: 64 },
    },
    [HidingPlugin],
  )
  // A height of 10 is raised to the minimum of 21, and hiding wins over the 50 of row 2. A width
  // of 0 counts as none, so column 0 falls back to the 64 of the sheet.
  expect([0, 1, 2, 3].map(row => sheet.getRowHeight(row))).toEqual([21, 50, 0, 21])
  expect([0, 1, 2, 3].map(col => sheet.getColWidth(col))).toEqual([64, 40, 0, 64])
})

it('keeps a row visible and finds it', () => {
  const rows = Object.fromEntries([5, 6, 7, 8, 9].map(row => [row, { hidden: true }]))
  const sheet = createSheet({ rowCount: 10, rows }, [HidingPlugin])
  // From row 7 down all is hidden, so the search turns back and stops at row 4.
  expect(sheet.findClosestCell(7, 1)).toEqual({ row: 4, col: 1 })
  expect(sheet.findClosestCell(2, 1)).toEqual({ row: 2, col: 1 })
  // Rows 5 to 9 are hidden already: hiding 0 to 4 as well would leave none, while 1 to 4 leaves
  // row 0.
  expect([sheet.isRowHidable(1, 4), sheet.isRowHidable(0, 4)]).toEqual([true, false])
  const first = { from: 0, to: 2 }
  // Row 3 is visible and in neither run. The hidden rows 5 to 9 needn't be covered.
  expect(sheet.containsAllVisibleRanges([first, { from: 4, to: 4 }], 'row')).toBe(false)
  expect(sheet.containsAllVisibleRanges([first, { from: 3, to: 4 }], 'row')).toBe(true)
})

it('lists the colours of a text in its order', () => {
  const runs = [{ tx: 'a', s: { c: 'FF0000' } }, { tx: 'b' }, { tx: 'c', s: { c: 'FF0000' } }]
  const sheet = createSheet({
    cells: { 0: { 0: { v: { t: 'r', v: runs } }, 1: { v: 0 }, 2: { v: 5 } } },
  })
  // The run without a colour counts as black, and the second red adds nothing. The value 0 gives
  // an empty list, as does the place without a cell.
  expect([0, 1, 2, 3].map(col => sheet.getComputedTextColors(0, col))).toEqual([
    ['FF0000', '000000'],
    [],
    ['000000'],
    [],
  ])
  expect(sheet.getComputedBackgroundColor(0, 0)).toBe('FFFFFF')
})

it('describes rows, columns and cells', () => {
  const sheet = createSheet({
    rowCount: 2,
    colCount: 1,
    rows: { 1: { h: 30, s: 2 } },
    cells: { 0: { 0: { v: 1, s: 3 } } },
  })
  const { worksheet } = sheet.getStateJSON()
  // The round trip through JSON leaves what a receiver would get, without undefined members. A
  // column without a width still reports one, a row without a height doesn't.
  expect(JSON.parse(JSON.stringify(worksheet))).toEqual({
    rowCount: 2,
    colCount: 1,
    rows: [{ hidden: false }, { hidden: false, h: 30, s: 2 }],
    cols: [{ hidden: false, w: 101 }],
    global: {},
    cells: { 0: { 0: { v: 1, s: 3, cellFormulaValue: null } } },
    formulaDimensions: [],
    rtl: false,
  })
})
