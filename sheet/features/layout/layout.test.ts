/*
 * Tests the layout plugins together on small sheets built from snapshots. Most tests edit a sheet
 * or call a plugin and then compare what the sheet or plugin reports. They cover frozen rows,
 * hidden rows and their arrows, line sizes, merged cells, and the way of Enter through a
 * selection.
 */
import { describe, expect, it } from 'vitest'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createSheet } from '../../model/workbook/testing/create-workbook.ts'
import { createMoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { FreezeBarPlugin } from './freeze-bar.ts'
import { HiddenRangePlugin } from './hidden-lines.ts'
import { ColumnResizePlugin, RowResizePlugin } from './manual-size.ts'
import { MergeCellPlugin } from './merged-cells.ts'
import { nextHighlight } from './next-highlight.ts'
import { RenderCachePlugin } from './render-cache.ts'

/**
 * The plugin for groups isn't needed even for the folded group below, as the arrows read outline
 * levels from the data model.
 */
const plugins = [
  FreezeBarPlugin,
  HiddenRangePlugin,
  ColumnResizePlugin,
  RowResizePlugin,
  MergeCellPlugin,
  RenderCachePlugin,
]
const open = (snapshot: SheetSnapshot = {}) => createSheet(snapshot, plugins)
/**
 * Goes through the controller, so that the plugins learn of the change by their hooks as in use.
 */
const insertRows = (sheet: Sheet, index: number, amount: number) =>
  sheet.controller.alterGrid('insert_row', index, amount)
const removeRows = (sheet: Sheet, index: number, amount: number) =>
  sheet.controller.alterGrid('remove_row', index, amount)

describe('frozen rows', () => {
  const frozen = (sheet: Sheet) => sheet.getFreezePlugin()!.fixedRowsTop

  // Each case starts with rows 0 to 2 frozen. The last one runs the hook by hand, with no recorded
  // move and an empty record to write to, so only the count changes and no row moves.
  it.each([
    ['rows inserted among them', (sheet: Sheet) => insertRows(sheet, 1, 2), 5],
    ['rows inserted below them', (sheet: Sheet) => insertRows(sheet, 3, 2), 3],
    ['rows removed', (sheet: Sheet) => removeRows(sheet, 1, 4), 1],
    [
      'a row moved among them',
      (sheet: Sheet) =>
        sheet.runHooks('beforeMoveRow', createMoveSections(1, 4, 1, true), null, {}),
      4,
    ],
  ])('follow %s', (_, change, count) => {
    const sheet = open({ fixedRowTop: 3 })
    change(sheet)
    expect(frozen(sheet)).toBe(count)
  })
})

describe('hidden rows', () => {
  it('have arrows at the headers beside them', () => {
    const sheet = open({ rows: { 5: { hidden: true }, 6: { hidden: true }, 7: { hidden: true } } })
    const hidden = sheet.getPlugin('orliHideRowCol')!
    // Rows 5 to 7 are hidden. Row 7 has visible row 8 after it and row 5 has visible row 4 before
    // it, hence the two false answers.
    expect([4, 5, 7].map(row => hidden.hasUpArrow(row))).toEqual([true, true, false])
    expect([5, 8].map(row => hidden.hasDownArrow(row))).toEqual([false, true])
  })

  it('have none where they are a folded group', () => {
    const folded = { hidden: true, outlineLevel: 1 }
    // From row 4 the search passes the whole group, 5 to 7, and ends at row 8, which is visible.
    const sheet = open({ rows: { 5: folded, 6: folded, 7: folded } })
    expect(sheet.getPlugin('orliHideRowCol')!.hasUpArrow(4)).toBe(false)
  })
})

describe('sizes', () => {
  it('are whole pixels within limits, taken in turns', () => {
    const sheet = open()
    const widths = sheet.getColResizePlugin()!
    // Four sizes for five columns: 0 is raised to 20, 100.5 rounded to 101, and 5000 cut to 2000.
    // Null leaves the usual width, which happens to be 101 too, and the fifth column takes the
    // first size again.
    widths.applyResizeChange(0, 4, [0, 100.5, null, 5000])
    expect([0, 1, 2, 3, 4].map(col => sheet.getColWidth(col))).toEqual([20, 101, 101, 2000, 20])
  })

  it('follow the tallest text of a row unless somebody chose them', () => {
    const sheet = open({ rows: { 3: { h: 30 } } })
    sheet.setRenderHeights([
      { row: 0, col: 2, height: 20 },
      { row: 1, col: 2, height: 20.5 },
      { row: 2, col: 2, height: 40 },
      { row: 2, col: 4, height: 25 },
      { row: 3, col: 2, height: 60 },
    ])
    // A measured row is 1 higher than its tallest text. Row 3 keeps the 30 chosen for it although
    // its text needs 60.
    expect([0, 1, 2, 3].map(row => sheet.getRowHeight(row))).toEqual([21, 21.5, 41, 30])
    sheet.renderCache!.clearCellCache(2, 4)
    expect(sheet.getRowHeight(2)).toBe(41)
    // The 40 in column 2 was the last height measured in this row, so nothing holds it at 41 any
    // more.
    sheet.renderCache!.clearCellCache(2, 2)
    expect(sheet.getRowHeight(2)).toBe(21)
  })
})

describe('merged cells', () => {
  const merged = (sheet: Sheet) => sheet.getMergePlugin()!.serialize()

  // Ranges are first row, first column, last row, last column. Rows inserted at 3 fall inside and
  // stretch the range, while those at 2, its first row, push it down.
  it.each([
    [3, [[2, 0, 6, 1]]],
    [2, [[4, 0, 6, 1]]],
  ])('follow two rows inserted at %d', (index, ranges) => {
    const sheet = open({ mergeCells: [[2, 0, 4, 1]] })
    insertRows(sheet, index, 2)
    expect(merged(sheet)).toEqual(ranges)
  })

  it('end where a single cell is left', () => {
    const sheet = open({
      mergeCells: [
        [2, 0, 4, 0],
        [2, 2, 4, 3],
      ],
    })
    // Both ranges shrink to row 2. The first is then one cell and goes, but the second still spans
    // two columns.
    removeRows(sheet, 3, 2)
    expect(merged(sheet)).toEqual([[2, 2, 2, 3]])
  })

  it('grow a selection until none is cut', () => {
    const sheet = open({
      mergeCells: [
        [1, 1, 2, 2],
        [2, 3, 3, 4],
      ],
    })
    // The second range isn't touched at first. It is cut only once the first has stretched the
    // selection to row 2, so a single pass over the ranges in another order would miss it.
    expect(
      sheet
        .getMergePlugin()!
        .expandSelection(new SheetRange(1, 1, 1, 3))
        .toArray(),
    ).toEqual([1, 1, 3, 4])
  })

  it('count as one when Enter goes through a selection', () => {
    const sheet = open({ mergeCells: [[1, 0, 2, 0]], rows: { 3: { hidden: true } } })
    const selection = new SheetRange(0, 0, 4, 1)
    const path = [{ row: 0, col: 0 }]
    // The walk ends when there is no next cell. Row 3 is hidden, and 2,0 is left out because it
    // belongs to the merged cell at 1,0.
    for (let cell = path[0]; cell; cell = nextHighlight(sheet, selection, cell, 'down')) {
      if (cell !== path[0]) path.push(cell)
    }
    expect(path.map(({ row, col }) => `${row},${col}`)).toEqual([
      '0,0',
      '1,0',
      '4,0',
      '0,1',
      '1,1',
      '2,1',
      '4,1',
    ])
  })
  it('end the way of Enter where all columns that follow are hidden', () => {
    const [rowCount, colCount] = [1_000_000, 16_000]
    // Every column but the first is hidden. Trying the cells one by one would mean about 16
    // billion steps, so this also fails, by its duration, if the search doesn't skip whole
    // columns.
    const hidden = Array.from({ length: colCount - 1 }, (_, at) => [at + 1, { hidden: true }])
    const sheet = open({ rowCount, colCount, cols: Object.fromEntries(hidden) })
    const selection = new SheetRange(0, 0, rowCount - 1, colCount - 1)
    const last = { row: rowCount - 1, col: 0 }
    expect(nextHighlight(sheet, selection, last, 'down')).toBeUndefined()
  })
})
