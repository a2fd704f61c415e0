/*
 * Checks the actions that handle a pivot table as a whole: creating, cloning, moving, deleting,
 * copying, converting and opening the records behind a value. Each test opens its own workbook,
 * acts through `action`, and compares the printed lines of a sheet with expected ones, often
 * followed by an undo. Refusals come in two kinds: those with a message in the rejection, and
 * empty ones, where the person has already answered a question or seen an alert. Tests that need a
 * new sheet share a fake transport, which answers in place of a server.
 */
import { expect, it, vi } from 'vitest'
import { Message } from '../../../model/workbook/message.ts'
import { SheetRange } from '../../../range/sheet-range.ts'
import type { CommandRecord } from '../../commands/command-map.ts'
import { createPivotTableCommand } from '../../commands/pivot-commands.ts'
import type { AppPivotTable } from '../../pivot/app-pivot-table.ts'
import { dataSheetId } from '../../pivot/testing/open-pivot-table.ts'
import { save } from '../../testing/editable-workbook.ts'
import type { Transport } from '../action-options.ts'
import { editPivotTable } from './testing/edit-pivot-table.ts'

/**
 * The total is the sum of the regions: 17 + 20 + 47 = 84.
 */
const regions = ['Row Labels Sum of Sales', 'East 17', 'North 20', 'West 47', 'Grand Total 84']

/**
 * A1:D5 of the data sheet: a line of headers and four lines below it.
 */
const source = {
  sheetId: dataSheetId,
  range: { from: { row: 0, col: 0 }, to: { row: 4, col: 3 } },
}

it('takes the place of cells, if the person agrees', async () => {
  const onConfirm = vi.fn(async () => false)
  const { action, show, workbook, doneActions, bridge } = await editPivotTable({
    answers: { onConfirm },
  })
  await action.setValues('sh_2', [
    [12, 1, 'mine'],
    [20, 0, 'below'],
  ])
  // Columns 4 to 6, so the merged cells only touch the new table's area with their first column.
  // That is enough for them to be split.
  await action.mergeCells('sh_2', new SheetRange(14, 4, 15, 6))
  const countMerged = () =>
    [...workbook.getSheetById('sh_2')!.getPlugin('orliMergeCell')!.traverseMergedRange()].length
  const create = () => action.createPivotTable(source, 'sh_2', { row: 10, col: 0 })
  // An empty object, because the person said no and needs no further message. `toEqual` would also
  // accept a `message` that is undefined.
  await expect(create()).rejects.toEqual({})
  expect(onConfirm).toHaveBeenLastCalledWith(Message.PIVOT_TABLE_OVERWRITE_CELL)
  // Nothing may have been written before the question was answered.
  expect(show('sh_2')).toEqual(['mine', 'below'])

  onConfirm.mockResolvedValue(true)
  doneActions.length = 0
  await create()
  // The value at row 12 and the merged cells are gone, while the one at row 20 lies just outside
  // the area and stays.
  expect([show('sh_2'), countMerged()]).toEqual([['below'], 0])
  await bridge.execCommand(doneActions[0]!.getUndoCommand())
  expect([show('sh_2'), countMerged()]).toEqual([['mine', 'below'], 1])
})

it('makes the sheet larger where it needs to', async () => {
  const { action, workbook, doneActions, bridge } = await editPivotTable()
  const readSize = () => workbook.getSheetDimension('sh_2')
  const before = readSize()
  await action.createPivotTable(source, 'sh_2', { row: 55, col: 9 })
  // The new table takes ten rows and five columns from its corner on: 55 + 10 = 65 and 9 + 5 = 14.
  expect(readSize()).toEqual({ rowCount: 65, colCount: 14 })
  await bridge.execCommand(doneActions[0]!.getUndoCommand())
  expect(readSize()).toEqual(before)
})

it('is cloned, moved and deleted with what stands above it', async () => {
  const table = { row: ['Region'], page: ['Product'], data: ['Sales'] }
  const { action, show, doneActions, bridge, manager } = await editPivotTable({ table })
  // The page field stands above the table, so its line comes first wherever the table goes.
  const whole = ['Product (No selected item)', ...regions]
  await action.clonePivotTable('table', 'sh_2', { row: 0, col: 0 })
  expect([show(), show('sh_2')]).toEqual([whole, whole])
  // The clone comes second in the list, behind the table it was made from.
  await action.deletePivotTable(manager.listTables()[1]!.id)
  expect(show('sh_2')).toEqual([])
  await action.movePivotTable('table', 'sh_2', { row: 8, col: 3 })
  expect([show(), show('sh_2')]).toEqual([[], whole])
  // Undone from the last to the first, since each undo expects the state that its own action left.
  for (const one of doneActions.toReversed()) await bridge.execCommand(one.getUndoCommand())
  expect([show(), show('sh_2')]).toEqual([whole, []])
})

it('comes along with copied cells, even beyond the end of a sheet', async () => {
  const { action, show, workbook, doneActions, bridge, manager } = await editPivotTable()
  const { from, to } = new SheetRange(9, 0, 15, 2)
  const cells = [from, to, ['data', 'format'], undefined, false, 'copy'] as const
  // The copied block is larger than the table by a line above and below it and a column beside it.
  const copied = await bridge.getAutofillObject('sh_1', ...cells)
  const jsons = {
    tableJson: manager.listTables()[0]!.toJSON(),
    cacheJson: manager.getCacheById('cache')!.toJSON(),
  }
  // The coordinate is a distance, not a place: rows 9 to 15 are pasted at 54 to 60, which is 45
  // further down, so the corner goes from 10 to 55.
  const copy = action.createCopiedPivotTableJsons(jsons, 'sh_2', { row: 45, col: 0 })
  // Taken after the copy is prepared and before it is pasted, so the undo is measured against the
  // paste alone.
  const before = save(workbook)
  await action.pasteRange('sh_2', new SheetRange(54, 0, 60, 2), copied!, [copy])
  expect([show('sh_2'), manager.listPivotTableLocations('sh_2')[0]?.location.coord]).toEqual([
    regions,
    { row: 55, col: 0 },
  ])
  const after = save(workbook)
  await bridge.execCommand(doneActions[0]!.getUndoCommand())
  expect([save(workbook), manager.listTables().length]).toEqual([before, 1])
  await bridge.execCommand(doneActions[0]!.getRedoCommand())
  expect(save(workbook)).toEqual(after)
})

it('tells only of the first thing that stands in its way', async () => {
  const { action, uiBridge } = await editPivotTable()
  const onAlert = vi.mocked(uiBridge.onAlert)
  await action.movePivotTable('table', 'sh_1', { row: 8200, col: 0 })
  const create = (row: number) => action.createPivotTable(source, 'sh_1', { row, col: 0 })
  // The moved table fills rows 8200 to 8204, so row 8204 still hits its last line.
  await expect(create(8204)).rejects.toEqual({})
  // Comparing the full list of calls proves that a single alert was shown.
  expect(onAlert.mock.calls).toEqual([[Message.PIVOT_TABLE_BLOCK_BY_OTHER]])
  // Row 8205 is free of the other table, and now the size of the sheet is what stops it.
  await expect(create(8205)).rejects.toEqual({})
  expect(onAlert).toHaveBeenLastCalledWith(Message.EXCEED_CELL_QUOTA)
})

it('can be changed after its settings from another program are dropped, if the person agrees', async () => {
  const onConfirm = vi.fn(async () => false)
  const { action, manager, run, show, table, bridge, doneActions } = await editPivotTable({
    answers: { onConfirm },
  })
  // Far more rows than hold data, which is what brings up the question about too many records.
  const range = { from: { row: 0, col: 0 }, to: { row: 500_000, col: 3 } }
  const cache = { ...table.cache, id: 'foreign', source: { sheetId: dataSheetId, range } }
  const location = { ...table.json.location, sheetId: 'sh_2' }
  const json = { ...table.json, id: 'foreign', cacheId: 'foreign', location, incompatible: true }
  // Run directly and not through `action`, so it isn't recorded and `doneActions[0]` is the
  // conversion.
  await run(createPivotTableCommand(json, cache))
  const convert = () => action.convertPivotTableToCompatible('foreign')
  await expect(convert()).rejects.toEqual({})
  expect(onConfirm.mock.calls).toEqual([[Message.PIVOT_TABLE_CONVERT_TOO_MANY_RECORD]])
  onConfirm.mockResolvedValue(true)
  await convert()
  // The rows without data add nothing: the converted table shows the same sums as the first one.
  expect([manager.isIncompatibleTable('foreign'), show('sh_2')]).toEqual([false, regions])
  await bridge.execCommand(doneActions[0]!.getUndoCommand())
  expect(manager.isIncompatibleTable('foreign')).toBe(true)
})

it('stays as it is where its cells are protected', async () => {
  // Neither the creator of the rule below, nor on its list, nor an organizer.
  const getUserInfo = () => ({ uid: 2, gids: [], canOrganize: false })
  const { action, show, uiBridge, workbook } = await editPivotTable({ answers: { getUserInfo } })
  const acl = { uids: [1], gids: [] }
  // B12 is one cell inside the table, and protecting it is enough to block changes to the whole
  // table.
  const rule = { type: 'range', range: 'B12', sheetId: 'sh_1', creator: 1, acl, description: '' }
  workbook.getController().ruleController.create({ ...rule, ruleId: 'rule' })
  // Kept as functions, so each attempt starts only after the one before was refused.
  const attempts = [
    () => action.deletePivotTable('table'),
    () => action.movePivotTable('table', 'sh_2', { row: 0, col: 0 }),
    () => action.setPivotCellAsGrandTotalCaption('table', 'All'),
    () => action.unusePivotField('table', 'Region'),
  ]
  for (const attempt of attempts) await expect(attempt()).rejects.toEqual({})
  expect(show()).toEqual(regions)
  // One alert for each attempt, and none besides.
  const alerts = attempts.map(() => [Message.PROTECTION_REJECT])
  expect(vi.mocked(uiBridge.onAlert).mock.calls).toEqual(alerts)
})

it('says why a source can’t be read', async () => {
  const { action } = await editPivotTable()
  // Empties the header of the second column. Without it both refreshing and creating are refused,
  // this time with the reason in the rejection.
  await action.setValues(dataSheetId, [[0, 1, null]])
  const reason = { message: Message.PIVOT_TABLE_MISSING_ROW_HEADER }
  await expect(action.refreshPivotTableData('table')).rejects.toEqual(reason)
  const create = action.createPivotTable(source, 'sh_2', { row: 0, col: 0 })
  await expect(create).rejects.toEqual(reason)
})

/**
 * Shared by the tests of this module, so a test looks at the last entry only.
 */
const titles: string[] = []
/**
 * Stands in for the server: it runs the task, then reports success at once with a fixed id and the
 * position that the command asked for. The title template is noted before the callback runs.
 */
const transport: Transport = {
  async reserveLocalCommand(task) {
    const { action, callback } = await task()
    const { pos, titleTpl } = (action?.toData() ?? {}) as CommandRecord<'worksheet.create'>
    if (callback) titles.push(String(titleTpl))
    callback?.(null, true, { id: 'new', pos, title: 'New' })
    return action
  },
}

it('comes with a sheet of its own, and goes with it', async () => {
  const { action, workbook, manager, doneActions, bridge } = await editPivotTable({ transport })
  expect(await action.createPivotTableSheet(source, 'Pivot')).toBe('new')
  expect(workbook.getOrder()).toEqual(['sh_1', 'sh_2', 'sh_3', 'new'])
  // The list also has the table that was there from the start, so the new one is second.
  const [, { location }] = manager.listTables() as [AppPivotTable, AppPivotTable]
  expect([location.sheetId, location.coord]).toEqual(['new', { row: 2, col: 0 }])
  // Sheet and table count as one action, so a single undo takes both away.
  expect(doneActions).toHaveLength(1)
  const undone = await bridge.execCommand(doneActions[0]!.getUndoCommand())
  expect(workbook.getOrder()).toEqual(['sh_1', 'sh_2', 'sh_3'])
  // Running an undo gives back an action of its own, and undoing that one brings the sheet back.
  await bridge.execCommand(undone!.getUndoCommand())
  expect(workbook.getOrder()).toEqual(['sh_1', 'sh_2', 'sh_3', 'new'])
})

it('comes with a sheet that others have made for it, and is counted', async () => {
  const { workbook, manager, bridge } = await editPivotTable()
  const [table] = manager.listTables() as [AppPivotTable]
  const location = { sheetId: 'new', coord: { row: 2, col: 0 } }
  // Arrives as a command from elsewhere, without passing through `action`, and has to register the
  // table as well as the sheet.
  await bridge.execRemoteCommand({
    cmd: 'worksheet.create_pivot_table',
    id: 'new',
    pos: 1,
    title: 'New',
    tableJson: { ...table.toJSON(), id: 'other', cacheId: 'other', location },
    cacheJson: { ...table.cache.toJSON(), id: 'other' },
  })
  expect(manager.listPivotTableLocations('new')).toHaveLength(1)
  expect(workbook.getMaxPivotTableIndex()).toBe(1)
})

it('shows the records behind a value on a sheet of their own', async () => {
  const { action, show, workbook } = await editPivotTable({ transport })
  // Row 11, column 1 is B12, the sum for East. Its two records add up to it: 3 + 14 = 17.
  expect(await action.createPivotDetailSheet('table', 11, 1)).toBe('new')
  // The new sheet goes right behind the one with the table, not to the end.
  expect(workbook.getOrder()).toEqual(['sh_1', 'new', 'sh_2', 'sh_3'])
  expect(titles.at(-1)).toBe('pivot_table.show_detail_title_prefix-East')
  expect(show('new')).toEqual(['Region Product Day Sales', 'East a 43835 3', 'East b 43866 14'])
})
