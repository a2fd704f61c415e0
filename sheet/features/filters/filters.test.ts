import { describe, expect, it, vi } from 'vitest'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { RemovedInfo } from '../../model/plugin/restore-data.ts'
import type { CellsJson, SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createSheet, createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { SHEET_PLUGINS } from '../sheet-plugins.ts'
import type { FilterPlugin } from './filter-plugin.ts'

type Rows = readonly (readonly (number | string | null)[])[]

/** The first row has the headers. */
function open(rows: Rows, conditions: readonly (object | null)[] = [], rest: SheetSnapshot = {}) {
  const cells: CellsJson = Object.fromEntries(
    rows.map((row, at) => [
      at,
      Object.fromEntries(row.flatMap((v, col) => (v === null ? [] : [[col, { v }]]))),
    ]),
  )
  const range = [0, 0, rows.length - 1, rows[0]!.length - 1]
  const filter = { id: 'f', range, enabled: true, filters: conditions }
  const sheet = createSheet({ rowCount: 20, cells, filter, ...rest }, SHEET_PLUGINS)
  return { sheet, filters: sheet.getFilterPlugin() as unknown as FilterPlugin }
}

const rowsWhere = (test: (row: number) => boolean, count = 10) =>
  Array.from({ length: count }, (_, row) => row).filter(test)
const hiddenRows = (sheet: Sheet) => rowsWhere(row => sheet.isHiddenRow(row))

describe('a condition hides', () => {
  const column: Rows = [['head'], ['a'], [' a '], ['b'], [5], ['5'], [0], [12], [null]]
  it.each<[string, object, number[]]>([
    ['texts that are not in a list', { type: 'value', value: ['a'] }, [3, 4, 5, 6, 7, 8]],
    [
      'numbers out of bounds, and texts',
      { type: 'custom', operator: ['greaterThan', 'lessThan'], value: [1, 10], and: true },
      [1, 2, 3, 5, 6, 7, 8],
    ],
    [
      'what meets none of two comparisons',
      { type: 'custom', operator: ['greaterThan', 'lessThan'], value: [1, 10] },
      [1, 2, 3, 5, 8],
    ],
    [
      'everything without a comparison to meet',
      { type: 'custom', value: [] },
      [1, 2, 3, 4, 5, 6, 7, 8],
    ],
    [
      'texts without a part',
      { type: 'text', operator: ['containsText'], value: ['A'] },
      [3, 4, 5, 6, 7, 8],
    ],
    ['other fills', { type: 'color', color: 'ff0000', cellColor: true }, [1, 2, 3, 5, 6, 8]],
    ['nothing when nobody knows it', { type: 'later' }, []],
  ])('%s', (_, condition, hidden) => {
    const red = { type: 'cellIs', op: 'greaterThan', f1: 4, style: { bgColor: 'FF0000' } }
    const cfs = [{ cfId: 'c', ...red, ranges: ['A5', 'A8'] }]
    const { filters } = open(column, [condition], { cfs })
    expect(rowsWhere(row => filters.isFilteredRow(row, false))).toEqual(hidden)
  })
})

it('filters by the colours that number formats give, by name or in digits', () => {
  const workbook = createWorkbook({}, { plugins: SHEET_PLUGINS })
  workbook.getStyleManager().init({
    numberFormats: [{ fc: '[Red]0' }, { fc: '[#008000]0' }],
    styles: [
      [0, 0, 0, 0, 0, 1, 0],
      [0, 0, 0, 0, 0, 2, 0],
    ],
  })
  const sheet = workbook.createSheet(
    { sheetId: 'sh_1', snapshot: { cells: { 0: { 0: { v: 5, s: 1 }, 1: { v: 5, s: 2 } } } } },
    0,
    { title: 'One' },
  )!
  expect([0, 1].map(col => sheet.getComputedTextColors(0, col))).toEqual([['ff0000'], ['008000']])
})

describe('a new condition', () => {
  const table: Rows = [
    ['one', 'two'],
    ['a', 'x'],
    ['b', 'x'],
    ['a', 'y'],
    ['c', 'x'],
  ]
  const only = (...value: string[]) => ({ type: 'value', value })

  it('shows what nothing else hides, and says what it did', () => {
    const { sheet, filters } = open(table)
    const done: unknown[] = []
    sheet.addHook('afterSetFilter', (_, _id, _col, _now, _old, info: unknown) => done.push(info))
    filters.setFilter('f', 1, only('x'))
    filters.setFilter('f', 0, only('b'))
    expect(hiddenRows(sheet)).toEqual([1, 3, 4])
    filters.setFilter('f', 0, only('a'))
    expect(hiddenRows(sheet)).toEqual([2, 3, 4])
    // The fifth row was hidden already: an undo leaves it so.
    expect(done.at(-1)).toEqual({ show: [{ from: 1, to: 1 }], hide: [{ from: 2, to: 2 }] })
  })

  it('tells which rows it has changed, so that an undo turns round no others', () => {
    const { sheet, filters } = open(table)
    sheet.getPlugin('orliHideRowCol')!.hideRows(2, 2)
    const told: unknown[] = []
    sheet.addHook('afterDisableFilter', (_, _id, info: unknown) => told.push(info))
    filters.setFilter('f', 0, only('a'))
    sheet.getPlugin('orliHideRowCol')!.showRows(4, 4)
    filters.disableFilter('f')
    expect(told).toEqual([{ show: [{ from: 2, to: 2 }], hide: [] }])
  })

  it('leaves rows that somebody hid when the filter ends', () => {
    const { sheet, filters } = open(table)
    filters.setFilter('f', 0, only('a'))
    sheet.getPlugin('orliHideRowCol')!.hideRows(1, 1)
    filters.disableFilter('f')
    expect(hiddenRows(sheet)).toEqual([1])
  })

  it('keeps apart the values that other columns hide', () => {
    const { filters } = open(table)
    filters.setFilter('f', 0, only('a'))
    filters.setFilter('f', 1, only('x'))
    expect(filters.getColValues(0)).toEqual({
      value: new Set(['a', 'b', 'c']),
      filtered: new Set(['a']),
    })
  })
})

describe('a view', () => {
  const column: Rows = [['head'], ['a'], ['b'], ['a'], ['b']]

  it('hides rows only for whoever looks through it', () => {
    const { sheet, filters } = open(column)
    filters.createFilterView('v', new SheetRange(0, 0, 4, 0), 'Mine', true)
    filters.setFilterViewCondition('v', 0, { type: 'value', value: ['a'] })
    expect(hiddenRows(sheet)).toEqual([])
    filters.setActiveFilterView('v')
    expect(hiddenRows(sheet)).toEqual([2, 4])
    sheet.controller.alterGrid('insert_row', 2, 2)
    expect(hiddenRows(sheet)).toEqual([4, 6])
    filters.disableFilterView('v')
    expect([hiddenRows(sheet), filters.getActiveId()]).toEqual([[], 'f'])
  })

  it('ends with its rows', () => {
    const { sheet, filters } = open(column)
    filters.createFilterView('v', new SheetRange(6, 0, 8, 0), '', false)
    filters.setActiveFilterView('v')
    sheet.controller.alterGrid('remove_row', 6, 3)
    expect(filters.isInViewState()).toBe(false)
  })

  it('ends with its cells', () => {
    const { sheet, filters } = open(column)
    const range = new SheetRange(6, 0, 8, 0)
    filters.createFilterView('v', range, '', false)
    filters.setActiveFilterView('v')
    sheet.controller.removeFormulaRange(range)
    expect(filters.isInViewState()).toBe(false)
  })
})

it('tells whoever shows it that its rows or columns have changed', () => {
  const { sheet } = open([['head'], ['a'], ['b']])
  const told = vi.spyOn(sheet, 'notifyPluginChanges')
  sheet.controller.alterGrid('insert_row', 1, 1)
  sheet.controller.alterGrid('insert_row', 9, 1)
  expect(told.mock.calls.filter(([keys]) => keys.includes('filter'))).toHaveLength(1)
})

it('takes in data that comes right below, and keeps it in view', () => {
  const { sheet, filters } = open([['head'], ['a'], ['b']], [{ type: 'value', value: ['a'] }])
  filters.expandRangeByData(new SheetRange(3, 0, 4, 0))
  sheet.controller.setDataAtCell([[3, 0, 'c']])
  expect(filters.getActiveRange()!.toArray()).toEqual([0, 0, 4, 0])
  expect(rowsWhere(row => filters.isFilteredRow(row, false))).toEqual([2])
})

it('comes back with removed columns and their conditions', () => {
  const condition = { type: 'value', value: ['a'] }
  const { sheet, filters } = open(
    [
      ['one', 'two'],
      ['a', 'b'],
    ],
    [null, condition],
  )
  const removed: RemovedInfo[] = []
  sheet.runHooks('collectRemovedColInfo', removed, 1, 1)
  sheet.controller.alterGrid('remove_col', 1, 1)
  expect(filters.getFilterJSON()).toMatchObject({ range: [0, 0, 1, 0], filters: [null] })
  sheet.controller.alterGrid('insert_col', 1, 1)
  const { colInfo } = removed.find(({ pluginName }) => pluginName === 'orliFilter')!
  filters.repairCol(colInfo as never, 1)
  expect(filters.getFilterJSON()).toMatchObject({ range: [0, 0, 1, 1], filters: [null, condition] })
})

it('finds the data that a selected row belongs to', () => {
  const { filters } = open([
    ['a', 'b'],
    ['c', null],
    [null, 'd'],
    [null, null],
    ['e', 'f'],
  ])
  expect(filters.getAutoFilterRange([0, 0, 0, 1])).toEqual([0, 0, 2, 1])
})
