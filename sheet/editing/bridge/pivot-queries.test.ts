/*
 * Runs the pivot table queries of the bridge against an opened workbook whose source has four
 * records below a row of headers. A test asks through `bridge`, often turns the answer into a
 * command for `run`, and then compares the answer itself or the lines that `show` gives. The
 * queries for groups and for rereading only return content, so the helpers `group` and `refresh`
 * put it into effect as a caller would. Steps within a test build on each other, because what a
 * command changes stays in the workbook that the test opened.
 */
import { expect, it, vi } from 'vitest'
import { RichTextValue } from '../../model/style/rich-text-value.ts'
import { Message } from '../../model/workbook/message.ts'
import type { PivotValue } from '../../pivot/pivot-json.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { createMergeCommand, createValueCommand } from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  deletePivotTableCommand,
  groupPivotFieldItemsCommand,
  movePivotAxisFieldCommand,
  movePivotTableCommand,
  setPivotFieldDatetimeGroupCommand,
  setPivotFieldNumberGroupCommand,
  ungroupPivotFieldItemsCommand,
  updatePivotTableCommand,
} from '../commands/pivot-commands.ts'
import { createCreateRuleCommand } from '../commands/workbook-commands.ts'
import { dataSheetId, openPivotTable } from '../pivot/testing/open-pivot-table.ts'

const text = (value: string): PivotValue => ({ type: 'string', value })
/**
 * Rows and columns count from 0, and row 0 holds the headers: `setData(4, 3, 60)` sets the Sales
 * of the fourth record.
 */
const setData = (row: number, col: number, value: unknown) =>
  createValueCommand(dataSheetId, [[row, col, value]])

type Opened = Awaited<ReturnType<typeof openPivotTable>>

/**
 * Asks for the changes, runs them as one grouping record and returns the id of the field that
 * holds the groups, so that a test can group those groups again. The query names one child field,
 * while the command takes a list. A selection that can't be grouped gives null and makes the
 * helper throw.
 */
async function group({ bridge, run }: Opened, ...items: (readonly [string, string])[]) {
  const selected = items.map(([id, name]) => [id, text(name)] as const)
  const { childFieldId, ...group } = (await bridge.getManualGroupChanges('table', selected))!
  const record = { ...group, childFieldIds: [childFieldId] }
  await run(groupPivotFieldItemsCommand('table', [record]))
  return group.fieldId
}

/**
 * Reads the source again under the cache's own id, which lets the old fields and groups be carried
 * over. The table content is worked out from the new cache fields before the command runs, and
 * then laid over the table's present JSON, so that whatever the content doesn't name stays as it
 * was.
 */
async function refresh({ bridge, manager, run }: Opened) {
  const { id, source } = manager.getCacheById('cache')!
  const { cacheContent } = await bridge.calcPivotCacheContent(source.sheetId, source.range, id)
  const { from } = source.range
  const content = await bridge.calcPivotTableContent(cacheContent!.fields, from, 'table')
  const table = { ...(await bridge.getPivotTable('table'))!, ...content }
  await run(updatePivotTableCommand(table, { id, source, ...cacheContent }))
}

// The last two cases use the same range, whose fifth column has no header. With the merge in place
// the merged cells are reported, without it the missing header, which pins down the order of the
// two checks.
it.each<[string, string, CommandRecord | null, [number, number, number, number], Message]>([
  ['a sheet that is gone', 'sh_9', null, [0, 0, 4, 3], Message.PIVOT_TABLE_NO_SHEET],
  ['headers alone', dataSheetId, null, [0, 0, 0, 3], Message.PIVOT_TABLE_ROW_NOT_ENOUGH],
  [
    'merged cells, whatever the headers',
    dataSheetId,
    createMergeCommand(dataSheetId, true, new SheetRange(4, 3, 5, 4)),
    [0, 0, 4, 4],
    Message.PIVOT_TABLE_CONTAIN_MERGE_CELL,
  ],
  ['a missing header', dataSheetId, null, [0, 0, 4, 4], Message.PIVOT_TABLE_MISSING_ROW_HEADER],
])('makes no table of %s', async (_, sheetId, preparation, range, message) => {
  const { bridge, run } = await openPivotTable({})
  if (preparation) await run(preparation)
  expect(await bridge.calcPivotCacheContent(sheetId, SheetRange.fromArray(range))).toEqual({
    cacheContent: null,
    message,
  })
})

it('reads what cells come to, down to the end of the sheet', async () => {
  const { bridge, run, workbook } = await openPivotTable({})
  const sheet = workbook.getSheetById(dataSheetId)!
  // Goes straight into the sheet as a value made of two runs of text; the field must hold their
  // joined text, `East`.
  sheet.setDataAtCell(1, 0, RichTextValue.fromJSON({ t: 'r', v: [{ tx: 'Ea' }, { tx: 'st' }] }))
  // `entries` counts from 0, so the three values land in rows 2, 3 and 4 of the Region column.
  for (const [at, value] of ['=1+1', '=1/0', true].entries()) await run(setData(at + 2, 0, value))
  // A last row of -1 stands for the end of the sheet, so the empty rows below the data are read as
  // well. They are where the `missing` item at the end of the list comes from.
  const range = { from: { row: 0, col: 0 }, to: { row: -1, col: 2 } }
  const { cacheContent } = await bridge.calcPivotCacheContent(dataSheetId, range)
  const [region, , day] = cacheContent!.fields
  expect(region!.sharedItems!.items).toEqual([
    { type: 'string', value: 'East' },
    { type: 'number', value: 2 },
    { type: 'error', value: '#DIV/0!' },
    { type: 'boolean', value: true },
    { type: 'missing', value: null },
  ])
  expect(day!.sharedItems!.items![0]).toEqual({ type: 'datetime', value: 43_835 })
  // Every row below the headers makes a record, the empty ones included.
  expect(cacheContent!.records).toHaveLength(59)
})

it('keeps groups by hand when the data is read again', async () => {
  const opened = await openPivotTable({ row: ['Region'], data: ['Sales'] })
  const { run, show } = opened
  const areas = await group(opened, ['Region', 'East'], ['Region', 'West'])
  // Groups the group itself, which puts a second level above the first: Group2 holds Group1, which
  // holds East and West.
  await group(opened, [areas, 'Group1'])
  // Header and item change in case only, so they must still be matched with the old field and the
  // old item, and the item must show its new spelling.
  await run(setData(0, 0, 'REGION'))
  await run(setData(1, 0, 'EAST'))
  // South takes the place of North and belongs to no group. It therefore stands for itself on all
  // three levels and shows up three times below.
  await run(setData(4, 0, 'South'))
  await refresh(opened)
  expect(show()).toEqual([
    'Row Labels Sum of Sales',
    ...['Group2 64', 'Group1 64', 'EAST 17', 'West 47'],
    ...['South 20', 'South 20', 'South 20'],
    'Grand Total 84',
  ])
})

it('sorts dates and numbers that are read again into the groups that there were', async () => {
  const opened = await openPivotTable({ row: ['Sales', 'Day'], data: ['Region'] })
  const { run, show } = opened
  // The groups start at the smallest value, 3, and are 50 wide: 3-52, then 53-102. The 60 that is
  // set below falls into the second.
  await run(setPivotFieldNumberGroupCommand('table', 'Sales', { interval: 50 }))
  const place = { default: { axis: 'row', position: 1 } } as const
  await run(setPivotFieldDatetimeGroupCommand('table', 'Day', { years: true, days: true }, place))
  await run(setData(4, 3, 60))
  // As a date this serial number is 15 March 2023, hence the lines `2023` and `3/15`.
  await run(setData(4, 2, 45_000))
  await refresh(opened)
  expect(show().slice(-4)).toEqual(['53-102 1', '2023 1', '3/15 1', 'Grand Total 4'])

  // One text among the Sales is enough to end the grouping by number: the first line is now the
  // plain value 3 instead of a span.
  await run(setData(4, 3, 'none'))
  await refresh(opened)
  expect(show().slice(0, 2)).toEqual(['Row Labels Count of Region', '3 1'])
})

it('groups what is selected, and takes apart what it finds in groups', async () => {
  const opened = await openPivotTable({ row: ['Region'], data: ['Sales'] })
  const { bridge, run, show } = opened
  const areas = await group(opened, ['Region', 'East'], ['Region', 'West'])
  expect(areas).toMatch(/^Region-group-./)
  expect(show().slice(1, -1)).toEqual([
    'Group1 64',
    'East 17',
    'West 47',
    'Unnamed group 20',
    'North 20',
  ])
  // The level above exists by now, and the others stay where they are.
  const more = await bridge.getManualGroupChanges('table', [['Region', text('East')]])
  // East is to move into a group of its own within the same field. The name is Group2 because
  // Group1 is taken. Nothing runs this answer, so East is still in Group1 further down.
  expect(more).toEqual({
    fieldId: areas,
    childFieldId: 'Region',
    changes: [[text('East'), text('Group2')]],
  })
  const ungroup = (...items: [string, string][]) =>
    bridge.getManualUngroupChanges(
      'table',
      items.map(([id, name]) => [id, text(name)]),
    )
  // No record has South as its region, so there is nothing to group.
  expect(await bridge.getManualGroupChanges('table', [['Region', text('South')]])).toBeNull()
  // North is in no group and adds nothing. Group1 is resolved into its members, and null takes
  // each of them out of its group.
  expect(await ungroup(['Region', 'North'], [areas, 'Group1'])).toEqual([
    {
      fieldId: areas,
      changes: [
        [text('East'), null],
        [text('West'), null],
      ],
    },
  ])
  await run(ungroupPivotFieldItemsCommand('table', (await ungroup([areas, 'Group1']))!))
  // With Group1 dissolved, East is no group on the upper level that could be taken apart.
  expect(await ungroup([areas, 'East'])).toBeNull()
  const all = await ungroup(['Region', 'East'])
  await run(ungroupPivotFieldItemsCommand('table', all!))
  // Five lines are the headers, the three regions and the grand total, so no line of a group is
  // left.
  expect(show()).toHaveLength(5)
})

/**
 * The rule further down is created by user 2, so this user meets it as someone else's.
 */
const user = { uid: 1, gids: [], canOrganize: false }

it('says what stands against a change before it is made', async () => {
  const { bridge, run } = await openPivotTable({ row: ['Region'], data: ['Sales'] })
  const check = (...records: CommandRecord[]) => bridge.checkPivotTableCommands(records, user)
  const widen = movePivotAxisFieldCommand('table', 'Product', 'col', 0)
  expect(await check(widen)).toEqual([])
  // C13 is free of the table as it stands, but in the way once Product spreads it over more
  // columns. The cell on `sh_2` is in the way of the later move.
  await run(createValueCommand('sh_1', [[12, 2, 'mine']]))
  await run(createValueCommand('sh_2', [[2, 0, 'mine']]))
  const common = { type: 'range', creator: 2, acl: null, description: '' }
  const rule = { ...common, ruleId: 'r', sheetId: 'sh_1', range: 'A11:B12' }
  await run(createCreateRuleCommand(rule))
  expect(await check(widen)).toEqual([
    Message.PIVOT_TABLE_OVERWRITE_CELL,
    Message.PROTECTION_WARNING,
  ])
  // The two messages come from different sheets: the filled cell is on `sh_2`, where the table
  // would go, and the rule is on `sh_1`, which it would leave.
  const away = movePivotTableCommand('table', 'sh_2', { row: 0, col: 0 })
  expect(await check(away)).toEqual([
    Message.PIVOT_TABLE_OVERWRITE_CELL,
    Message.PROTECTION_WARNING,
  ])
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  // Two table ids in one call switch the check off, so even the objections found above for `widen`
  // are not reported.
  expect(await check(widen, deletePivotTableCommand('other'))).toEqual([])
  expect(warn).toHaveBeenCalledWith('Compound action on multiple pivot tables is not checked.')
})
