/*
 * Runs pivot table records on a workbook with four sales and compares the cell texts, formats or
 * fields before and after. `run` resolves to an action whose undo record is run in the same way.
 * That undo yields an action too, and undoing it makes the change again. Later steps of a test
 * build on the state that earlier ones leave, so their order matters.
 */
import { expect, it } from 'vitest'
import type { TestTable } from '../../pivot/testing/create-pivot-table.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createPivotCompoundCommand,
  createPivotTableCommand,
  deletePivotTableCommand,
  groupPivotFieldItemsCommand,
  insertPivotDataFieldCommand,
  movePivotAxisFieldCommand,
  movePivotTableCommand,
  setPivotDataFieldAttrCommand,
  setPivotFieldAttrCommand,
  setPivotFieldDatetimeGroupCommand,
  setPivotFieldItemAttrCommand,
  setPivotFieldNumberGroupCommand,
  setPivotTableCaptionCommand,
} from '../commands/pivot-commands.ts'
import { openPivotTable } from './testing/open-pivot-table.ts'

const text = (value: string) => ({ type: 'string' as const, value })

const byRegion = { row: ['Region'], data: ['Sales'] }
/**
 * One string for each shown row, with the cell texts joined by blanks. The table starts at row 10,
 * column 0, so these lines fill rows 10 to 14 of columns 0 and 1, which the cell numbers below
 * rely on.
 */
const regions = ['Row Labels Sum of Sales', 'East 17', 'North 20', 'West 47', 'Grand Total 84']

it('writes a new table into its cells, and takes it out again', async () => {
  const { workbook, run, show } = await openPivotTable(byRegion)
  expect(show()).toEqual(regions)
  const sheet = workbook.getSheetById('sh_1')!
  // Cells get their marks when a range is rendered, so this comes before reading them. Row 11,
  // column 0 is the label East, hence `ItemName`.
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

it('comes back with the formats that people gave its cells, and leaves those below it', async () => {
  const { workbook, run, table } = await openPivotTable(byRegion)
  const sheet = workbook.getSheetById('sh_1')!
  const look = () => {
    const style = sheet.getComputedCellStyle(11, 1)
    const { bold } = style.getFont()
    return [bold, style.getFill().bg, style.getNumberFormat().fc, style.getBorder().b?.[0]]
  }
  const dress = () => {
    sheet.controller.setFont([[11, 1, { bold: true }]])
    sheet.controller.setFill([[11, 1, { bg: 'FF0000' }]])
    sheet.controller.setFormat([[11, 1, '0.00']])
    sheet.controller.setBorder([[11, 1, { top: '00FF00' }]])
  }
  const [plain, dressed] = [look(), [true, 'FF0000', '0.00', '00FF00']]
  dress()
  expect(look()).toEqual(dressed)
  const removal = await run(deletePivotTableCommand('table'))
  expect(look()).toEqual(plain)
  const undone = await run(removal!.getUndoCommand())
  expect(look()).toEqual(dressed)
  // Undoing the undo deletes the table again, which leaves its id free for the creation below.
  await run(undone!.getUndoCommand())
  expect(look()).toEqual(plain)

  // No table is there now, so these formats belong to the bare cell. The new table must replace
  // them, and undoing its creation must bring them back.
  dress()
  const creation = await run(createPivotTableCommand(table.json, table.cache))
  expect(look()).toEqual(plain)
  await run(creation!.getUndoCommand())
  expect(look()).toEqual(dressed)
})

// The last member holds the first lines expected after the record. The sales are 3 and 14 for
// East, 20 for North and 47 for West. Groups of 10 start at the smallest value, so 14 and 20 share
// 13-22, while 23-32 and 33-42 are empty and not shown. Hiding East lowers the total from 84 to
// 67. Group1 adds East and West, 17 + 47 = 64. A position of -1 stands for the end.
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
    'groups of dates at the end, the longest first',
    { row: ['Day'], data: ['Sales'] },
    setPivotFieldDatetimeGroupCommand(
      'table',
      'Day',
      { years: true, months: true },
      { default: { axis: 'row', position: -1 } },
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
  const { run, show } = await openPivotTable(settings)
  const before = show()
  const action = await run(record)
  const after = show()
  // The expected lines may stop early, so only that many are compared. The undo and redo below are
  // held against the full `before` and `after`.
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
  const { run, show } = await openPivotTable({ ...byRegion, page: ['Product'] })
  await run(movePivotTableCommand('table', 'sh_2', { row: 0, col: 1 }))
  expect([show('sh_1'), show('sh_2')]).toEqual([[], ['Product (No selected item)', ...regions]])
})

it('leaves everything as it was when one step of several fails, or another table is in the way', async () => {
  // `Day` is barred from the rows, so the third step throws. The two before it would succeed by
  // themselves, and the unchanged cells show that their work is dropped as well.
  const axisCapacity = { row: false, col: true, page: true, data: true, off: true }
  const looks = { Day: { axisCapacity } }
  const { manager, run, show, table } = await openPivotTable({ ...byRegion, looks })
  const steps = [
    movePivotAxisFieldCommand('table', 'Product', 'col', 0),
    setPivotTableCaptionCommand('table', 'rowHeader', 'Where'),
    movePivotAxisFieldCommand('table', 'Day', 'row', 0),
  ]
  await expect(run(createPivotCompoundCommand(steps))).rejects.toThrow(
    "This field cannot be placed in the axis 'row'",
  )
  expect(show()).toEqual(regions)

  // Row 13, column 1 lies inside the first table, which ends at row 14. This creation is refused
  // without an error: `run` resolves to undefined.
  const location = { ...table.json.location, coord: { row: 13, col: 1 } }
  const other = { ...table.json, id: 'other', cacheId: 'c2', location }
  expect(await run(createPivotTableCommand(other, { ...table.cache, id: 'c2' }))).toBeUndefined()
  expect(manager.listTables()).toHaveLength(1)
})

it('lets tables that move together pass over each other', async () => {
  const { run, show, table } = await openPivotTable(byRegion)
  const location = { ...table.json.location, coord: { row: 16, col: 0 } }
  const below = { ...table.json, id: 'below', cacheId: 'c2', location }
  await run(createPivotTableCommand(below, { ...table.cache, id: 'c2' }))
  // The tables fill rows 10 to 14 and 16 to 20. At row 13 the first reaches row 17, which the
  // second holds until its own step takes it to row 19. So the places must be judged after all
  // moves, not after each.
  const moves = [
    movePivotTableCommand('table', 'sh_1', { row: 13, col: 0 }),
    movePivotTableCommand('below', 'sh_1', { row: 19, col: 0 }),
  ]
  const action = await run(createPivotCompoundCommand(moves))
  expect(show()).toEqual([...regions, ...regions])
  await run(action!.getUndoCommand())
  expect(show()).toEqual([...regions, ...regions])
})

it('gives columns that a table needs beyond the end of its sheet the formats of the table', async () => {
  const { workbook, run } = await openPivotTable({ ...byRegion, col: ['Day'] })
  await run(movePivotTableCommand('table', 'sh_1', { row: 10, col: 8 }))
  const sheet = workbook.getSheetById('sh_1')!
  // From column 8 on, row 11 holds the row header, the four days in columns 9 to 12 and the grand
  // total in 13. That last one is no date, so it has no number format.
  const formats = [11, 12, 13].map(col => {
    return sheet.getComputedCellStyle(11, col).getNumberFormat().fc
  })
  expect(formats).toEqual(['yyyy/mm/dd', 'yyyy/mm/dd', null])
})

const day = { row: ['Day'], data: ['Sales'] }
const byMonths = (axis: 'row' | 'col') =>
  setPivotFieldDatetimeGroupCommand(
    'table',
    'Day',
    { years: true, months: true },
    { default: { axis, position: 0 } },
  )

it.each<[string, TestTable, CommandRecord[], CommandRecord]>([
  ['the place of a column before its groups', day, [], byMonths('col')],
  [
    'the looks of a group field, and what counts it',
    day,
    [
      byMonths('row'),
      setPivotFieldAttrCommand('table', 'Day-group-years', [['name', 'When']]),
      insertPivotDataFieldCommand('table', 'Day-group-years', 0),
    ],
    setPivotFieldDatetimeGroupCommand('table', 'Day', null, null),
  ],
  [
    'a name that was given to a summary',
    { row: ['Region'], data: [{ of: 'Sales', id: 'd', name: 'Money' }] },
    [],
    setPivotDataFieldAttrCommand('table', 'd', [['aggregation', 'max']]),
  ],
  [
    'the first name of the values',
    { row: ['Region'], data: ['Sales', 'Sales'] },
    [],
    setPivotTableCaptionCommand('table', 'values', 'Figures'),
  ],
])('an undo brings back %s', async (_, settings, preparation, record) => {
  const { manager, run } = await openPivotTable(settings)
  // These records are part of the state that the undo must come back to, so they run before it is
  // noted.
  for (const one of preparation) await run(one)
  const describe = () => {
    const table = manager.getTableById('table')!
    const { row, col, data } = table.toJSON().fields!
    return [table.getAllFieldNames(), table.valuesField.name, row, col, data]
  }
  const before = describe()
  const action = await run(record)
  // Without a real change here, the comparison after the undo would hold even if the undo did
  // nothing.
  expect(describe()).not.toEqual(before)
  // As it comes from elsewhere
  await run(JSON.parse(JSON.stringify(action!.getUndoCommand())))
  expect(describe()).toEqual(before)
})

it('gives tables that share their data in a file each its own', async () => {
  const { manager, table } = await openPivotTable(byRegion)
  // Both tables name the same cache. The first keeps the id `shared`, and the second gets its own
  // table id added, which makes `shared-two`. The table opened at the start stays in the list, so
  // its `cache` comes first.
  const tables = ['one', 'two'].map(id => ({ ...table.json, id, cacheId: 'shared' }))
  manager.init({ caches: [{ ...table.cache, id: 'shared' }], tables })
  const ids = manager.serializeCaches().map(({ id }) => id)
  expect(ids).toEqual(['cache', 'shared', 'shared-two'])
  expect(manager.serializeTables().map(({ cacheId }) => cacheId)).toEqual(ids)
})
