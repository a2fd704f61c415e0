import { expect, it } from 'vitest'
import { sheetPlugins } from '../../features/sheet-plugins.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { createPivotTable, type TestTable } from '../../pivot/testing/create-pivot-table.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createPivotCompoundCommand,
  createPivotTableCommand,
  deletePivotTableCommand,
  groupPivotFieldItemsCommand,
  insertPivotDataFieldCommand,
  movePivotAxisFieldCommand,
  movePivotTableCommand,
  setPivotFieldDatetimeGroupCommand,
  setPivotFieldItemAttrCommand,
  setPivotFieldNumberGroupCommand,
  setPivotTableCaptionCommand,
} from '../commands/pivot-commands.ts'
import { editingPlugins } from '../plugins/editing-plugins.ts'
import { PivotTableManager } from './pivot-table-manager.ts'

const sales = [
  ['Region', 'Product', 'Day', 'Sales'],
  ['East', 'a', new Date('2020-01-05'), 3],
  ['East', 'b', new Date('2020-02-05'), 14],
  ['West', 'a', new Date('2021-02-05'), 47],
  ['North', 'b', new Date('2021-03-05'), 20],
]

const text = (value: string) => ({ type: 'string' as const, value })

/** A workbook with a table from A11 on, and how to change it. */
async function openTable(settings: TestTable) {
  const sheet: SheetSnapshot = { rowCount: 60, colCount: 12 }
  const workbook = createWorkbook(
    { One: sheet, Two: sheet },
    {
      plugins: [...sheetPlugins, ...editingPlugins],
      maxCellCount: 100_000,
      createPivotTables: one => new PivotTableManager(one),
    },
  )
  workbook.setCurrent('sh_1')
  const bridge = new EditingDataBridge(workbook)
  const run = (record: CommandRecord) => bridge.execCommand(record)
  const table = createPivotTable(sales, settings)
  const json = JSON.parse(JSON.stringify(table))
  const cache = JSON.parse(JSON.stringify(table.cache))
  await run(createPivotTableCommand(json, cache))
  /** The filled cells, row by row */
  const show = (sheetId = 'sh_1') => {
    const one = workbook.getSheetById(sheetId)!
    const rows = Array.from({ length: 60 }, (_, row) =>
      Array.from({ length: 12 }, (_, col) => one.getDataAtCell(row, col)),
    )
    return rows.map(row => row.filter(value => !isEmptyValue(value)).join(' ')).filter(Boolean)
  }
  return { workbook, run, show, table: { json, cache } }
}

const byRegion = { row: ['Region'], data: ['Sales'] }
const regions = ['Row Labels Sum of Sales', 'East 17', 'North 20', 'West 47', 'Grand Total 84']

it('writes a new table into its cells, and takes it out again', async () => {
  const { workbook, run, show } = await openTable(byRegion)
  expect(show()).toEqual(regions)
  const sheet = workbook.getSheetById('sh_1')!
  workbook.getPivotTableManager().calcRenderRanges('sh_1', [new SheetRange(10, 0, 12, 1)])
  expect(sheet.getCellProperty(11, 0, 'pivot')).toMatchObject({
    tableId: 'table',
    edit: 'ItemName',
  })
  const action = await run(deletePivotTableCommand('table'))
  expect(show()).toEqual([])
  expect(sheet.getCellProperty(11, 0, 'pivot')).toBeUndefined()
  await run(action!.getUndoCommand())
  expect(show()).toEqual(regions)
})

it.each<[string, TestTable, CommandRecord, string[]]>([
  [
    'a moved field',
    byRegion,
    movePivotAxisFieldCommand('table', 'Product', 'col', 0),
    ['Sum of Sales Column Labels', 'Row Labels a b Grand Total', 'East 3 14 17'],
  ],
  [
    'a second data field',
    byRegion,
    insertPivotDataFieldCommand('table', 'Sales', -1, { aggregation: 'max' }),
    ['Row Labels Sum of Sales Max of Sales', 'East 17 14'],
  ],
  [
    'a hidden item',
    byRegion,
    setPivotFieldItemAttrCommand('table', 'Region', 'hidden', [[text('East'), true]]),
    ['Row Labels Sum of Sales', 'North 20', 'West 47', 'Grand Total 67'],
  ],
  [
    'another order of the items',
    byRegion,
    setPivotFieldItemAttrCommand('table', 'Region', 'order', [[text('West'), 0]]),
    ['Row Labels Sum of Sales', 'West 47', 'East 17', 'North 20'],
  ],
  [
    'a caption',
    byRegion,
    setPivotTableCaptionCommand('table', 'rowHeader', 'Where'),
    ['Where Sum of Sales', 'East 17'],
  ],
  [
    'groups of numbers',
    { row: ['Sales'], data: ['Region'] },
    setPivotFieldNumberGroupCommand('table', 'Sales', { interval: 10 }),
    ['Row Labels Count of Region', '3-12 1', '13-22 2', '43-52 1', 'Grand Total 4'],
  ],
  [
    'groups of dates',
    { row: ['Day'], data: ['Sales'] },
    setPivotFieldDatetimeGroupCommand(
      'table',
      'Day',
      { years: true, months: true },
      { default: { axis: 'row', position: 0 } },
    ),
    ['Row Labels Sum of Sales', '2020 17', 'January 3', 'February 14', '2021 67', 'February 47'],
  ],
  [
    'groups by hand',
    byRegion,
    groupPivotFieldItemsCommand('table', [
      {
        fieldId: 'areas',
        childFieldIds: ['Region'],
        changes: [
          [text('East'), text('Group1')],
          [text('North'), text('Rest')],
          [text('West'), text('Group1')],
        ],
      },
    ]),
    ['Row Labels Sum of Sales', 'Group1 64', 'East 17', 'West 47', 'Rest 20', 'North 20'],
  ],
])('shows %s, undoes it and does it again', async (_, settings, record, lines) => {
  const { run, show } = await openTable(settings)
  const before = show()
  const action = await run(record)
  const after = show()
  expect(after.slice(0, lines.length)).toEqual(lines)
  const undone = await run(action!.getUndoCommand())
  expect(show()).toEqual(before)
  await run(undone!.getUndoCommand())
  expect(show()).toEqual(after)
  await run(action!.getUndoCommand())
  await run(action!.getRedoCommand())
  expect(show()).toEqual(after)
})

it('moves a table to another sheet with what stands above it', async () => {
  const { run, show } = await openTable({ ...byRegion, page: ['Product'] })
  await run(movePivotTableCommand('table', 'sh_2', { row: 0, col: 1 }))
  expect([show('sh_1'), show('sh_2')]).toEqual([[], ['Product (No selected item)', ...regions]])
})

it('leaves everything as it was when one step of several fails, or another table is in the way', async () => {
  const axisCapacity = { row: false, col: true, page: true, data: true, off: true }
  const looks = { Day: { axisCapacity } }
  const { workbook, run, show, table } = await openTable({ ...byRegion, looks })
  const steps = [
    movePivotAxisFieldCommand('table', 'Product', 'col', 0),
    setPivotTableCaptionCommand('table', 'rowHeader', 'Where'),
    movePivotAxisFieldCommand('table', 'Day', 'row', 0),
  ]
  await expect(run(createPivotCompoundCommand(steps))).rejects.toThrow(
    "This field cannot be placed in the axis 'row'",
  )
  expect(show()).toEqual(regions)

  const location = { ...table.json.location, coord: { row: 13, col: 1 } }
  const other = { ...table.json, id: 'other', cacheId: 'c2', location }
  expect(await run(createPivotTableCommand(other, { ...table.cache, id: 'c2' }))).toBeUndefined()
  expect(workbook.getPivotTableManager().listPivotTableLocations('sh_1')).toHaveLength(1)
})
