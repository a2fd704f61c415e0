/*
 * Checks how a sheet's data model reads a snapshot and keeps cells, line attributes and counts in
 * step when rows or columns are added, moved or removed. Changes go in through the sheet or its
 * data model and are read back through either, as both work on the same data. Rows, columns and
 * cells count from 0, but column spans count from 1: a span that starts at 2 begins with column 1.
 */
import { describe, expect, it } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import type { SheetSnapshot } from '../workbook/snapshot.ts'
import { createSheet } from '../workbook/testing/create-workbook.ts'
import { writeColSpans } from '../workbook/write-col-spans.ts'
import { ColSpans } from './col-spans.ts'

/** The values in the first column, with null for rows without a cell. */
function listRows(sheet: ReturnType<typeof createSheet>, count: number) {
  // Only a missing value becomes null; a stored 0 stays 0, which the moving test relies on.
  return Array.from({ length: count }, (_, row) => sheet.getDataAtCell(row, 0) ?? null)
}

it('gives cells without a style the default one, and places without a cell that of their row', () => {
  const sheet = createSheet({ rows: { 2: { s: 3 } }, cells: { 2: { 0: { v: 5 } } } })
  // The stored cell has no `s`, so it gets style 0 and not the 3 of its row. A cell made later at
  // an empty place does take the 3.
  expect(sheet.getCellModel(2, 0)!.getXfId()).toBe(0)
  expect(sheet.getDataModel().getEmptyXf(2, 1)).toBe(3)
  expect(sheet.getOrCreateCell(2, 1).getXfId()).toBe(3)
})

it('takes the style of the row, the column or the sheet, 0 included', () => {
  const colSpans = [
    { start: 2, end: 2, s: 5 },
    { start: 4, end: 16384, s: 7 },
  ]
  const sheet = createSheet({ colSpans, rows: { 1: { s: 0 }, 2: { h: 0, hidden: false } } })
  const { rowInfos } = sheet.getDataModel()
  const styles = [0, 1, 2].map(row =>
    [0, 1, 3].map(col => sheet.getDataModel().getEmptyXf(row, col)),
  )
  // Row 1 has a style of its own, and its 0 beats the 5 and the 7 of the columns. Row 2 has none,
  // so the columns decide there as in row 0. Column 0 is in no span and gets 0, not the 7 of the
  // span that runs to the last column.
  expect(styles).toEqual([
    [0, 5, 7],
    [0, 0, 0],
    [0, 5, 7],
  ])
  // A height of 0 and `hidden: false` say nothing, so no entry is kept for the row.
  expect(rowInfos[2]).toBeUndefined()
})

it('passes over sizes below 0, and ends groups at the deepest level', () => {
  const sheet = createSheet({
    global: { w: -9 },
    cols: { 0: { w: -100 } },
    rows: { 0: { outlineLevel: 1e9 } },
  })
  // Both the column's -100 and the sheet's -9 are ignored, which leaves the width of an untouched
  // sheet.
  expect(sheet.getColWidth(0)).toBe(createSheet({}).getColWidth(0))
  expect(sheet.getDataModel().getMaxRowGroupLevel()).toBe(8)
})

describe('column spans', () => {
  it('leave the sheet its style and others their own', () => {
    const sheet = createSheet({
      colSpans: [
        { start: 1, end: 3, w: 120 },
        { start: 4, end: 16384, s: 7 },
      ],
    })
    const { colInfos, globalInfo } = sheet.getDataModel()
    // The span names no style, so its columns get an explicit 0. Without that they would take the
    // 7 that the last span gives to the sheet.
    expect(colInfos).toEqual(Array(3).fill({ w: 120, s: 0 }))
    expect(globalInfo).toEqual({ s: 7 })
  })

  it('overlap and may be given backwards', () => {
    const spans = new ColSpans()
    spans.set(0, 20000, { w: 50 })
    spans.set(5, 2, { w: 70 })
    // The later span wins where they overlap. Given as 5 to 2, it covers 2 to 5, which are indexes
    // 1 to 4.
    expect(spans.generateCols(6).map(col => col?.w)).toEqual([50, 70, 70, 70, 70, 50])
  })

  it('pass over one without numbers, and are found fast among many', () => {
    const fill = (count: number) => {
      const spans = new ColSpans()
      for (let col = 1; col <= count; col++) spans.set(col, col, { w: col })
      spans.set(undefined as never, 3, { w: 9 })
      // Column 1 is set over and over on top of many other spans. If each call went through all
      // earlier ones, the time would grow with the square of the count.
      for (let round = 0; round < count; round++) spans.set(1, 1, { w: 50 })
      expect(spans.generateCols(3)).toEqual([{ w: 50 }, { w: 2 }, { w: 3 }])
    }
    expect(timeAtOnce(5000, fill)).toBeLessThan(5)
  })

  it('join columns that are alike', () => {
    const cols = [undefined, { s: 5 }, { s: 0 }]
    // Column 0 has no entry and takes the sheet's 3. Column 2 has style 0 and is left as a gap
    // between the spans, since a column outside them reads as 0. The last span goes on past the 30
    // columns to 16384, so that it stands for the whole sheet.
    expect(writeColSpans(cols, 30, { s: 3 })).toEqual([
      { start: 1, end: 1, s: 3 },
      { start: 2, end: 2, s: 5 },
      { start: 4, end: 16384, s: 3 },
    ])
  })
})

it.each<{ name: string; snapshot: SheetSnapshot; rows: number; cols: number }>([
  { name: 'no size', snapshot: {}, rows: 100, cols: 30 },
  {
    name: 'a cell in row 149',
    snapshot: { cells: { 149: { 40: { v: 1 } } } },
    rows: 150,
    cols: 30,
  },
  {
    name: 'more rows than cells',
    snapshot: { rowCount: 200, cells: { 19: {} } },
    rows: 200,
    cols: 30,
  },
  { name: 'damaged sizes', snapshot: { rowCount: 7.5, colCount: -3 }, rows: 7, cols: 0 },
])('makes a sheet with $name $rows rows long', ({ snapshot, rows, cols }) => {
  // A cell beyond the default 100 rows lengthens the sheet, index 149 making 150 rows, but its
  // column 40 doesn't widen it. A fraction is cut off, and a negative count becomes 0 instead of
  // the default.
  expect(createSheet(snapshot).getDimensionStateJSON()).toEqual({ rowCount: rows, colCount: cols })
})

it('gives new rows the look of the reference row, which counts as before', () => {
  const sheet = createSheet({
    rows: { 5: { s: 2, h: 40, hidden: true, outlineLevel: 1 } },
    cells: { 5: { 0: { s: 4, v: 'x' }, 1: { s: 2, v: 'y' } } },
  })
  // Two rows go in before row 3. The reference 5 is an index from before the insertion; that row
  // ends up as row 7.
  sheet.createRow(3, 2, 5)
  const { rowInfos, rowCount } = sheet.getDataModel()
  expect(rowCount).toBe(102)
  // Style, height and outline level are copied, but not `hidden`: new rows are visible.
  expect([rowInfos[3], rowInfos[4]]).toEqual(Array(2).fill({ s: 2, h: 40, outlineLevel: 1 }))
  // Style 4 differs from the row's 2, so an empty cell has to hold it. In the next column the
  // cell's style equals the row's, and no cell is made.
  expect(sheet.getCellModel(4, 0)).toMatchObject({ value: null, xfId: 4 })
  expect(sheet.getCellModel(4, 1)).toBeUndefined()
  expect(sheet.getDataAtCell(7, 0)).toBe('x')
})

it('gives new columns the look of the reference column', () => {
  const sheet = createSheet({
    cols: { 1: { s: 2, w: 40 } },
    cells: { 0: { 1: { s: 4, v: 'x' } }, 3: { 1: { s: 2, v: 'y' } } },
  })
  // The reference column is also the place of insertion, so it moves to index 2 and its copy takes
  // index 1.
  sheet.createCol(1, 1, 1)
  const { colInfos, colCount } = sheet.getDataModel()
  expect(colCount).toBe(31)
  expect([colInfos[1], colInfos[2]]).toEqual(Array(2).fill({ s: 2, w: 40 }))
  expect(sheet.getCellModel(0, 1)).toMatchObject({ value: null, xfId: 4 })
  expect(sheet.getCellModel(3, 1)).toBeUndefined()
  expect(sheet.getDataAtCell(3, 2)).toBe('y')
})

it('removes and moves rows with all that they have', () => {
  const cells = Object.fromEntries([0, 1, 2, 3, 5].map(row => [row, { 0: { v: row } }]))
  const sheet = createSheet({ cells, rows: { 1: { h: 30 } } })
  // Row 1 changes places with the three rows after it and lands at 4, its height with it. The
  // empty row 4 moves up like the others and shows as null.
  sheet.getDataModel().moveRow(1, 1, 3)
  expect(listRows(sheet, 6)).toEqual([0, 2, 3, null, 1, 5])
  expect(sheet.getDataModel().rowInfos[4]).toEqual({ h: 30 })
  sheet.removeRow(1, 3)
  expect(listRows(sheet, 3)).toEqual([0, 1, 5])
})

it('finds texts without making cells of the others', () => {
  const sheet = createSheet({
    cells: { 3: { 0: { v: 7 }, 4: { s: 2, v: '=A1' }, 99999: { v: 'x' } } },
  })
  const texts: unknown[] = []
  const collect = (...text: unknown[]) => texts.push(text)
  sheet.getDataModel().forEachText(collect)
  sheet.getOrCreateCell(3, 5).setValue('new')
  sheet.getDataModel().forEachText(collect)
  // The number 7 and the cell in column 99999 aren't reported. The second pass finds the stored
  // formula again and also the text set since then, each with row, column and style.
  expect(texts).toEqual([
    ['=A1', 3, 4, 2],
    ['=A1', 3, 4, 2],
    ['new', 3, 5, 0],
  ])
})
