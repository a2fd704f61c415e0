/*
 * Checks the limits on large pivot tables and the conversion of tables that can't be changed as
 * they are. Large sizes are set directly on the records, source and row items of an open table, so
 * no sheet of that size has to be filled. A conversion takes two steps here: the manager or bridge
 * returns JSON, and an update command then applies it.
 */
import { expect, it } from 'vitest'
import { Message } from '../../model/workbook/message.ts'
import type { PivotTableJson } from '../../pivot/pivot-json.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  insertPivotDataFieldCommand,
  movePivotAxisFieldCommand,
  setPivotFieldItemAttrCommand,
  updatePivotTableCommand,
} from '../commands/pivot-commands.ts'
import { openPivotTable } from './testing/open-pivot-table.ts'

const columns = [
  ['A', 'B', 'C', 'D', 'E', 'F'],
  ['a', 'b', 'c', 'd', 'e', 1],
]

/** All records have the first value of each column. */
const repeatRecords = (count: number, width: number) => ({
  count,
  columns: Array.from({ length: width }, () => new Uint32Array(count)),
})

/**
 * The table below has four fields in its rows and columns already, so this one is the fifth.
 */
const fifthField = movePivotAxisFieldCommand('table', 'E', 'row', 0)
const secondSummary = insertPivotDataFieldCommand('table', 'F', 1)

// The limit depends on the records: at 10,000 there is none, while one record more allows just
// four fields, which leaves 0.
it.each<[string, number, CommandRecord, number, Message | undefined]>([
  ['a fifth field', 10_001, fifthField, 0, Message.PIVOT_TABLE_TOO_MANY_FIELD],
  ['a fifth field', 10_000, fifthField, Number.POSITIVE_INFINITY, undefined],
  // The field of the values doesn't count.
  ['a second summary', 10_001, secondSummary, 0, undefined],
])('%s over %d records', async (_, count, record, left, message) => {
  const { bridge, manager } = await openPivotTable(
    { row: ['A', 'B'], col: ['C', 'D'], data: ['F'] },
    columns,
  )
  // Only the cache's records are replaced. The sheet still has its single row of data.
  manager.getCacheById('cache')!.records = repeatRecords(count, 6)
  expect(await bridge.getPivotFieldRemainCount('table')).toBe(left)
  const result = await bridge.calcPivotTableNewResult('table', [record])
  expect(result?.message).toBe(message)
})

it('converts a table that has what changes of it could not keep up', async () => {
  const { bridge, manager, run, show, table } = await openPivotTable({
    row: ['Region'],
    data: ['Sales', { of: 'Sales', id: 'running', displayType: 'runTotal' }],
  })
  const json: PivotTableJson = table.json
  // A field by formula has no column in the source, so conversion drops it along with its data
  // entry "taxes".
  const formula = { id: 'tax', name: 'Tax', fromData: false, formula: 'Sales*0.2' }
  const incompatible = {
    ...json,
    incompatible: true,
    pivotFields: [
      { ...json.pivotFields![0], subtotals: ['sum', 'max'], compact: false, blankRow: true },
      ...json.pivotFields!.slice(1),
      { id: 'tax', dataField: true, axis: 'data' as const },
    ],
    fields: { ...json.fields, data: [...json.fields!.data!, { id: 'taxes', fieldId: 'tax' }] },
  }
  const cache = { ...table.cache, fields: [...table.cache.fields, formula] }
  await run(updatePivotTableCommand(incompatible, cache))
  expect(manager.isIncompatibleTable('table')).toBe(true)
  // The messages are about size alone, so the loss of the formula field isn't among them.
  expect(await bridge.checkPivotTableConvertMessages('table')).toEqual([])
  const east = { type: 'string', value: 'East' } as const
  const hidden = setPivotFieldItemAttrCommand('table', 'Region', 'hidden', [[east, true]])
  // Rows 10 to 15 are the header, two regions with their blank lines and the grand total; columns
  // 0 to 3 are the labels and three data fields. The table itself doesn't change, so East is there
  // again below.
  const smaller = await bridge.calcPivotTableNewResult('table', [hidden])
  // Each of the two that are left has a blank line after it.
  expect(smaller!.ranges.map(range => range.toArray())).toEqual([[10, 0, 15, 3]])

  const converted = await bridge.convertIncompatiblePivotTable('table')
  await run(updatePivotTableCommand(converted!.table, converted!.cache))
  expect(manager.isIncompatibleTable('table')).toBe(false)
  // The running total has become a plain sum: it would have read 17, 37, 84 down the regions, not
  // 17, 20, 47. The blank lines and the tax are gone.
  expect(show()).toEqual([
    'Row Labels Sum of Sales Sum of Sales2',
    ...['East 17 17', 'North 20 20', 'West 47 47', 'Grand Total 84 84'],
  ])
})

it('cuts a table down that is too large to be changed', async () => {
  const { manager, run, table } = await openPivotTable({
    row: ['Region', 'Product'],
    col: ['Sales', 'Day'],
    data: ['Sales', 'Day'],
  })
  await run(updatePivotTableCommand({ ...table.json, incompatible: true }, table.cache))
  const cache = manager.getCacheById('cache')!
  const { sheetId } = cache.source
  // The range has 500,000 rows with its header, so there is one record less.
  cache.source = { sheetId, range: { from: { row: 0, col: 0 }, to: { row: 499_999, col: 3 } } }
  cache.records = repeatRecords(499_999, 4)
  manager.getTableById('table')!.rowItems = Array(200_001).fill({ type: 'data', items: [0] })
  // Fields aren't reported: two in the rows and two in the columns are just allowed, as the entry
  // for the values doesn't count.
  expect(manager.checkConvertMessages('table')).toEqual([
    Message.PIVOT_TABLE_CONVERT_TOO_MANY_RECORD,
    Message.PIVOT_TABLE_CONVERT_TOO_MANY_ITEM,
  ])
  const converted = manager.convertIncompatibleTable('table')!
  expect(converted.cache.records).toHaveLength(249_999)
  // The header is row 0, so 249,999 records end in row 249,999.
  expect(converted.cache.source!.range.to).toEqual({ row: 249_999, col: 3 })
  // Cutting the source leaves the 200,001 row items as they were, so the fields still have to go.
  // The entry for the values stays because there are two data fields.
  expect(converted.table.fields).toMatchObject({ row: [], col: [{ fieldId: 'values_field' }] })
})

// Counted from 0, 1,048,575 is the last row of a sheet, and -1 means that the range has no end.
// Both are measured by the header and the few records, not by over a million rows.
it.each([1_048_575, -1])(
  'keeps all of a table over whole columns, which end in row %d',
  async row => {
    const { manager, run, table } = await openPivotTable({ row: ['Region'], data: ['Sales'] })
    await run(updatePivotTableCommand({ ...table.json, incompatible: true }, table.cache))
    const cache = manager.getCacheById('cache')!
    const { sheetId, range } = cache.source
    cache.source = { sheetId, range: { from: range.from, to: { row, col: range.to.col } } }
    expect(manager.checkConvertMessages('table')).toEqual([])
    const converted = manager.convertIncompatibleTable('table')!
    expect(converted.table.fields!.row).toMatchObject([{ fieldId: 'Region' }])
    // Nothing was cut, so the source still covers whole columns.
    expect(converted.cache.source).toEqual(cache.source)
  },
)
