/*
 * Sets up a workbook for tests, with a pivot table made by the same command that the editor runs.
 * The rows are used twice, to fill the data sheet and to build the table with its cache, so that
 * the two agree. Tests then change the workbook with `run` and read the outcome as text with
 * `show`.
 */
import { toOfficeDay } from '#common/days.ts'
import { SHEET_PLUGINS } from '../../../features/sheet-plugins.ts'
import type { SheetSnapshot } from '../../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../../model/workbook/testing/create-workbook.ts'
import {
  createPivotTable,
  type TestTable,
  type TestValue,
} from '../../../pivot/testing/create-pivot-table.ts'
import { isEmptyValue } from '../../../shared/empty-value.ts'
import { EditingDataBridge } from '../../bridge/editing-data-bridge.ts'
import type { CommandRecord } from '../../commands/command-record.ts'
import { createPivotTableCommand } from '../../commands/pivot-commands.ts'
import { editingPlugins } from '../../plugins/editing-plugins.ts'
import { PivotTableManager } from '../pivot-table-manager.ts'

/**
 * The first row names the fields. Sales come to 17 for East, 47 for West and 20 for North, 84 in
 * all; the dates span two years, which gives date groups something to split.
 */
export const sales: readonly (readonly TestValue[])[] = [
  ['Region', 'Product', 'Day', 'Sales'],
  ['East', 'a', new Date('2020-01-05'), 3],
  ['East', 'b', new Date('2020-02-05'), 14],
  ['West', 'a', new Date('2021-02-05'), 47],
  ['North', 'b', new Date('2021-03-05'), 20],
]

/**
 * Also the area that `show` reads, so cells beyond it don't appear in its lines.
 */
const size = { rowCount: 60, colCount: 12 }
const sheet: SheetSnapshot = size

/** The sheet with the data of the table, from A1 on */
export const dataSheetId = 'sh_3'

/** A workbook with a table from A11 of its first sheet on, and how to change it */
export async function openPivotTable(settings: TestTable, rows = sales) {
  const workbook = createWorkbook(
    { One: sheet, Two: sheet, Data: sheet },
    {
      plugins: [...SHEET_PLUGINS, ...editingPlugins],
      maxCellCount: 100_000,
      // The cast of the manager below relies on this.
      createPivotTables: one => new PivotTableManager(one),
    },
  )
  workbook.setCurrent('sh_1')
  fillData(workbook.getSheetById(dataSheetId)!, rows)
  const bridge = new EditingDataBridge(workbook)
  const manager = workbook.getPivotTableManager() as PivotTableManager
  const run = (record: CommandRecord) => bridge.execCommand(record)
  const table = createPivotTable(rows, settings)
  // Points the cache at the filled sheet, so that its content can be calculated again after the
  // data is edited.
  table.cache.source = { ...table.cache.source, sheetId: dataSheetId }
  // Plain copies, as a command holds them; tests get the same two back as `table`.
  const json = JSON.parse(JSON.stringify(table))
  const cache = JSON.parse(JSON.stringify(table.cache))
  await run(createPivotTableCommand(json, cache))
  /** The filled cells, row by row */
  const show = (sheetId = 'sh_1') => {
    const one = workbook.getSheetById(sheetId)!
    const lines = Array.from({ length: size.rowCount }, (_, row) =>
      Array.from({ length: size.colCount }, (_, col) => one.getDataAtCell(row, col)),
    )
    // Empty cells and rows are dropped, so the lines tell the content and its order but not its
    // place: a table moved down a row reads the same.
    return lines.map(line => line.filter(value => !isEmptyValue(value)).join(' ')).filter(Boolean)
  }
  return { workbook, bridge, manager, run, show, table: { json, cache } }
}

function fillData(
  one: NonNullable<ReturnType<ReturnType<typeof createWorkbook>['getSheetById']>>,
  rows: readonly (readonly TestValue[])[],
): void {
  for (const [row, values] of rows.entries()) {
    for (const [col, value] of values.entries()) {
      const isDate = value instanceof Date
      // Dates are stored as day numbers, so the cell needs a date format as well to count as a
      // date.
      one.setDataAtCell(row, col, isDate ? toOfficeDay(value.getTime()) : value)
      if (isDate) one.controller.setFormat([[row, col, 'yyyy/mm/dd']], true)
    }
  }
}
