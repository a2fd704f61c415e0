/*
 * Puts stored tables into a workbook's pivot manager, has it mark a range in view, and reads the
 * marks back from the cells' `pivot` property. Most cases vary one base table, `byRegion`, over
 * one shared cache, and go through `showTable` and `read`.
 */
import { expect, it, vi } from 'vitest'
import type { Sheet } from '../../model/cells/sheet.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { PivotTableJson } from '../pivot-json.ts'
import { ShownPivotTable } from './shown-pivot-table.ts'

const texts = (...values: string[]) => ({
  items: values.map(value => ({ type: 'string' as const, value })),
})
/**
 * Lines name items by their place here: East and a are 0, West and b are 1.
 */
const cache = {
  id: 'c',
  fields: [
    { id: 'region', sharedItems: texts('East', 'West') },
    { id: 'product', sharedItems: texts('a', 'b') },
    { id: 'sales' },
  ],
}
/**
 * One index for each level, outermost first: data(1, 0) is product a in West, data(1) the line of
 * West itself.
 */
const data = (...items: number[]) => ({ type: 'data', items })
const grand = { type: 'grand', items: [] }

/** Products by region with their sales, from B2 on. */
const byRegion: PivotTableJson = {
  id: 't',
  cacheId: 'c',
  location: { sheetId: 'sh_1', range: { from: { row: 1, col: 1 }, to: { row: 8, col: 2 } } },
  fields: {
    row: [{ fieldId: 'region' }, { fieldId: 'product' }],
    data: [{ id: 'd', fieldId: 'sales' }],
  },
  rowItems: [data(0), data(0, 0), data(0, 1), data(1), data(1, 0), data(1, 1), grand],
  colItems: [data()],
}

function showTable(table: PivotTableJson): Sheet {
  const workbook = createWorkbook({ Sheet1: { rowCount: 20, colCount: 10 } })
  const manager = workbook.getPivotTableManager()
  manager.init({ caches: [cache], tables: [{ ...table }] })
  // The whole sheet is in view. Tables must be there by now, as only those that the manager holds
  // get marked.
  manager.calcRenderRanges('sh_1', [new SheetRange(0, 0, 19, 9)])
  return workbook.getSheetById('sh_1')!
}

/**
 * Gives the edit, indent, fold button and fill of a cell, with '' for a missing edit or fill, and
 * undefined for a cell without a mark.
 */
function read(sheet: Sheet, row: number, col: number) {
  const meta = sheet.getCellProperty(row, col, 'pivot')
  return meta && [meta.edit ?? '', meta.indent, meta.foldBtn, meta.style?.fill?.bg ?? '']
}

it('says what each cell of a stored table is', () => {
  const sheet = showTable(byRegion)
  // Row 1 is the header, so the seven lines fill rows 2 to 8. Fields are compact unless told
  // otherwise, so products share column 1 with their region and are indented by 1.
  expect([1, 2, 3, 5, 8].map(row => read(sheet, row, 1))).toEqual([
    ['RowHeaderCaption', 0, 'None', 'E3F3F6'],
    ['ItemName', 0, 'Fold', 'F2F2F2'],
    ['ItemName', 1, 'None', 'F2F2F2'],
    ['ItemName', 0, 'Fold', 'F2F2F2'],
    ['GrandTotalCaption', 0, 'None', 'DDDDDD'],
  ])
  expect(read(sheet, 1, 2)).toEqual(['DataFieldName', 0, 'None', 'E3F3F6'])
  expect(sheet.getCellProperty(3, 2, 'pivot')).toMatchObject({ axis: 'data', field: 'sales' })
  // The table ends at row 8.
  expect(read(sheet, 9, 1)).toBeUndefined()
})

it('gives fields that stand beside each other their own columns, and shows a label once', () => {
  const subtotal = { type: 'default', items: [0] }
  const sheet = showTable({
    ...byRegion,
    location: { sheetId: 'sh_1', range: { from: { row: 0, col: 0 }, to: { row: 4, col: 2 } } },
    pivotFields: [{ compact: false, items: [{ sharedIndex: 0, folded: true }] }],
    rowItems: [data(0, 0), data(0, 1), subtotal, grand],
  })
  // Region isn't compact, so product moves on to column 1. Row 2 has the same region as row 1 and
  // leaves its label empty, while the subtotal's fill runs over both label columns.
  expect([1, 2, 3].map(row => [read(sheet, row, 0), read(sheet, row, 1)])).toEqual([
    [
      ['ItemName', 0, 'Unfold', 'F2F2F2'],
      ['ItemName', 0, 'None', 'F2F2F2'],
    ],
    [
      ['', 0, 'None', 'F2F2F2'],
      ['ItemName', 0, 'None', 'F2F2F2'],
    ],
    [
      ['SubtotalCaption', 0, 'None', 'DDDDDD'],
      ['', 0, 'None', 'DDDDDD'],
    ],
  ])
})

it('has a row of its own for the names of columns, and marks only cells in view', () => {
  const workbook = createWorkbook({ Sheet1: { rowCount: 20, colCount: 10 } })
  const manager = workbook.getPivotTableManager()
  // The range has billions of cells, far more than could be marked one by one, and reaches beyond
  // the sheet.
  const table = {
    ...byRegion,
    location: {
      sheetId: 'sh_1',
      range: { from: { row: 3, col: 0 }, to: { row: 1_000_000, col: 9000 } },
      pageRanges: [{ from: { row: 1, col: 0 }, to: { row: 1, col: 1 } }],
    },
    fields: {
      row: [{ fieldId: 'region' }],
      col: [{ fieldId: 'product' }],
      page: [{ fieldId: 'product' }],
      data: [{ id: 'd', fieldId: 'sales' }],
    },
    colItems: [data(0), data(1), grand],
  }
  // The second table has the id of the first, and of several with one id the first counts.
  manager.init({ caches: [cache], tables: [table, { ...table, cacheId: 'gone' }] })
  manager.calcRenderRanges('sh_1', [new SheetRange(0, 0, 5, 5)])
  const sheet = workbook.getSheetById('sh_1')!
  // Row 3 names the data field and the column field; row 4 has the row caption and one product for
  // each column.
  const edits = [3, 4].map(row => [0, 1, 2].map(col => read(sheet, row, col)?.[0]))
  expect(edits).toEqual([
    ['DataFieldName', 'ColumnHeaderCaption', ''],
    ['RowHeaderCaption', 'ItemName', 'ItemName'],
  ])
  expect([0, 1].map(col => read(sheet, 1, col)?.[0])).toEqual(['FieldName', 'FilterItem'])
  // Still within the table, but below the view, which ends at row 5.
  expect(read(sheet, 6, 0)).toBeUndefined()
})

it('shows a sheet whose pivot table makes no sense', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  // A line without items passes `init`, which only stores the lines, and fails when cells are
  // marked. The error is caught there, so the sheet stays usable and one warning is left.
  const lines = [{ type: 'data' }] as unknown as PivotTableJson['rowItems']
  const sheet = showTable({ ...byRegion, rowItems: lines! })
  expect(read(sheet, 2, 1)).toBeUndefined()
  expect(warn).toHaveBeenCalledOnce()
})

it('gives cells that no line of the table fills the look of other cells', () => {
  // One line for a range with seven rows below its header: rows 3 to 8 have no line, and row 8
  // doesn't pass for a grand total.
  const sheet = showTable({ ...byRegion, rowItems: [data(0)] })
  expect([1, 2, 3, 8].map(row => read(sheet, row, 2)?.[3])).toEqual(['E3F3F6', '', '', ''])
  expect(read(sheet, 3, 1)).toEqual(['', 0, 'None', ''])
})

it('reads the items of a field once, however often a table names it', () => {
  const page = [{ fieldId: 'region' }, { fieldId: 'region' }]
  const [first, second] = new ShownPivotTable({ ...byRegion, fields: { page } }, cache).pageFields
  // The same object, not just an equal one: fields are kept by id while the table is built.
  expect(first).toBe(second)
})
