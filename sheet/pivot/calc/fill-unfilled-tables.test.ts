/*
 * Builds a workbook with a small source range and a pivot table whose cells are empty, runs
 * `fillUnfilledTables` on it and compares the texts of the cells from E1 on. The tests vary the
 * table through the options of `fill`, which also checks whether the table was reported as filled,
 * and read the result with `show`. They cover order, formats, comparisons and captions, and the
 * cases where the table has to stay empty.
 */
import { expect, it } from 'vitest'
import { SHEET_PLUGINS } from '../../features/sheet-plugins.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import type { DataFieldJson, PivotFieldJson } from '../pivot-json.ts'
import type { ShownPivotTables } from '../shown/shown-pivot-tables.ts'
import { fillUnfilledTables } from './fill-unfilled-tables.ts'

const rows = [
  ['Region', 'Product', 'Sales'],
  ['West', 'b', 8],
  ['East', 'a', 1],
  ['East', 'b', 2],
]

/** Fills a table from E1 on, as files bring it: the regions in it are listed, the products aren't. */
function fill(
  look: PivotFieldJson,
  {
    isClassic = false,
    inTheWay = '',
    rowFields = ['f0', 'f1'],
    isFilled = true,
    display = {} as Partial<DataFieldJson>,
    names = { a: 'a', b: 'b' } as Record<string, string>,
  } = {},
): Sheet {
  // `names` replaces the texts of products in the source, so that a test can turn "a" and "b" into
  // months while the sales stay the same.
  const cells = Object.fromEntries(
    rows.map((row, at) => [
      at,
      Object.fromEntries(row.map((v, col) => [col, { v: names[v] ?? v }])),
    ]),
  )
  // Column 4 of row 2 is E3, inside the area that the filled table would take.
  if (inTheWay) Object.assign(cells[2]!, { 4: { v: inTheWay } })
  const workbook = createWorkbook(
    { Sheet1: { rowCount: 20, colCount: 10, cells } },
    { plugins: SHEET_PLUGINS },
  )
  const manager = workbook.getPivotTableManager() as ShownPivotTables
  const source = { sheetId: 'sh_1', range: { from: { row: 0, col: 0 }, to: { row: 3, col: 2 } } }
  const regions = { items: ['East', 'West'].map(value => ({ type: 'string' as const, value })) }
  const fields = [
    { id: 'f0', name: 'Region', sharedItems: regions },
    { id: 'f1', name: 'Product' },
    { id: 'f2', name: 'Sales' },
  ]
  const table = {
    ...{
      id: 't',
      cacheId: 'c',
      isUnfilled: true,
      styles: { isClassic },
      font: { name: 'Calibri' },
    },
    location: { sheetId: 'sh_1', coord: { row: 0, col: 4 } },
    pivotFields: [
      { ...look, items: [{ sharedIndex: 0 }, { sharedIndex: 1 }] },
      look,
      { numFmt: '0.000' },
    ],
    fields: {
      row: rowFields.map(fieldId => ({ fieldId })),
      data: [{ id: 'd', fieldId: 'f2', name: 'Sum', numFmt: '0.0', ...display }],
    },
  }
  manager.init({ caches: [{ id: 'c', source, fields }], tables: [table] })
  // A table that can't be filled is left out of the returned places, without an error reaching the
  // caller.
  expect(fillUnfilledTables(workbook, manager)).toHaveLength(isFilled ? 1 : 0)
  return workbook.getSheetById('sh_1')!
}

const show = (sheet: Sheet) =>
  Array.from({ length: 8 }, (_, row) =>
    [4, 5, 6].map(col => sheet.getCellTextDesc(row, col)?.v || '_').join(' '),
  )

it('fills a table that its file left empty', () => {
  expect(show(fill({}))).toEqual([
    'Row Labels Sum _',
    'East 3.0 _',
    'a 1.0 _',
    'b 2.0 _',
    'West 8.0 _',
    'b 8.0 _',
    'Grand Total 11.0 _',
    '_ _ _',
  ])
})

// Sales has the format 0.000 as a field. The sum takes it over, while a count is no amount of
// sales and stays a plain 2.
it.each([
  ['sum', 'East 3.000 _'],
  ['countA', 'East 2 _'],
] as const)(
  'writes a %s without a format in that of its field, if it can: %s',
  (aggregation, line) => {
    const sheet = fill({}, { display: { numFmt: undefined, aggregation } })
    expect(show(sheet)[1]).toBe(line)
  },
)

// By the alphabet Feb would come before Jan. The product field lists no items, so the calendar may
// decide although its sorting is manual.
it('has months in the order of the calendar', () => {
  const sheet = fill({}, { names: { a: 'Feb', b: 'Jan' } })
  expect(show(sheet).slice(1, 4)).toEqual(['East 3.0 _', 'Jan 2.0 _', 'Feb 1.0 _'])
})

// Feb has sold 1 and Jan 2 in the East, so ascending sums give the reverse of the calendar. A
// sorting that names a data field is skipped by the calendar order.
it('leaves months in the order of their sums where a table has that', () => {
  const sorting = { type: 'asc', fieldId: 'd' } as const
  const sheet = fill({ sorting }, { names: { a: 'Feb', b: 'Jan' } })
  expect(show(sheet).slice(1, 4)).toEqual(['East 3.0 _', 'Feb 1.0 _', 'Jan 2.0 _'])
})

it.each([
  ['percent', ['East 100.00% _', 'a 100.00% _', 'b 100.00% _', 'West 266.67% _', 'b 400.00% _']],
  ['difference', ['East 0.0 _', 'a 0.0 _', 'b 0.0 _', 'West 5.0 _', 'b 6.0 _']],
])('compares values with those of an item by "%s"', (displayType, lines) => {
  // Base item 0 is East, the first region listed by the file. West has 8 against 3, which gives
  // 266.67% or 5, and its product b has 8 against 2, which gives 400% or 6.
  const sheet = fill({}, { display: { displayType, baseField: 'f0', baseItem: 0 } })
  // The total of all items has nothing to be compared with.
  expect(show(sheet).slice(1, 7)).toEqual([...lines, 'Grand Total _ _'])
  expect(sheet.getComputedCellStyle(2, 4).getFont().name).toBe('Calibri')
})

it('names the fields of a classic table above their columns', () => {
  // `compact: false` is what makes the names of the fields replace the general caption of the
  // rows.
  const sheet = fill({ compact: false, outline: false, subtotals: 'none' }, { isClassic: true })
  expect(show(sheet).slice(0, 5)).toEqual([
    'Sum _ _',
    'Region Product _',
    'East a 1.0',
    '_ b 2.0',
    'West b 8.0',
  ])
})

it('covers no value that stands where the table would', () => {
  expect(show(fill({}, { inTheWay: 'note', isFilled: false })).slice(0, 4)).toEqual([
    '_ _ _',
    '_ _ _',
    'note _ _',
    '_ _ _',
  ])
})

// A second mention of a field on one axis is enough for the table to be refused, before any data
// is read.
it('leaves a table empty that names a field again and again', () => {
  const sheet = fill({}, { rowFields: Array<string>(5).fill('f0'), isFilled: false })
  expect(show(sheet)[0]).toBe('_ _ _')
})
