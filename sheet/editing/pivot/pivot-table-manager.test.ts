/*
 * Checks what the manager tells listeners, what its methods answer when called by name, and which
 * cells it marks as part of a table. Most tests use a table of sales that fills rows 10 to 15 of
 * columns 0 and 1: a header, four values and the grand total.
 */
import { expect, it, vi } from 'vitest'
import { Notifier } from '../../model/workbook/notifier.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { createInsertRowColCommand } from '../commands/line-commands.ts'
import {
  setPivotFieldItemAttrCommand,
  setPivotFieldNumberGroupCommand,
} from '../commands/pivot-commands.ts'
import {
  createDeleteWorksheetCommand,
  createDupWorksheetCommand,
} from '../commands/worksheet-commands.ts'
import { dataSheetId, openPivotTable } from './testing/open-pivot-table.ts'

const bySales = { row: ['Sales'], data: ['Region'] }

it('tells which tables have changed, and which have other data or groups', async () => {
  const { workbook, manager, run } = await openPivotTable(bySales)
  const heard: unknown[] = []
  class Listener extends Notifier {
    override onPivotTableChange = (ids: readonly string[]) => void heard.push(['table', ...ids])
    override onPivotCacheChange = (ids: readonly string[]) => void heard.push(['cache', ...ids])
  }
  workbook.setNotifier(new Listener())
  const listen = async (change: () => unknown) => {
    // The list is shared by all calls, so it is emptied first and handed out as a copy.
    heard.length = 0
    await change()
    return [...heard]
  }
  expect(await listen(() => manager.movePivotAxisField('table', 'Day', 'col', 0))).toEqual([
    ['table', 'table'],
  ])
  const group = setPivotFieldNumberGroupCommand('table', 'Sales', { interval: 10 })
  expect(await listen(() => run(group))).toEqual([
    ['cache', 'cache'],
    ['table', 'table'],
  ])
  // The row pushes the table down, but its source is on another sheet, so no cache is reported.
  // The next insertion is the reverse: the source shifts and the table stays.
  expect(await listen(() => run(createInsertRowColCommand('sh_1', 'row', 0, 1)))).toEqual([
    ['table', 'table'],
  ])
  expect(await listen(() => run(createInsertRowColCommand(dataSheetId, 'row', 0, 1)))).toEqual([
    ['cache', 'cache'],
  ])
  expect(await listen(() => manager.deletePivotTable('gone'))).toEqual([])
})

it('changes a table without an undo for it when asked by name', async () => {
  const { manager, show } = await openPivotTable(bySales)
  const hear = vi.fn()
  manager.events.on('afterPivotCommand', hear)
  expect(manager.setPivotTableCaption('table', 'rowHeader', 'Sold')).toBe(true)
  // The caption is already set, so there is nothing to change and the answer is false.
  expect(manager.setPivotTableCaption('table', 'rowHeader', 'Sold')).toBe(false)
  expect(show()[0]).toBe('Sold Count of Region')
  expect(manager.deletePivotTable('table')).toBe(true)
  expect(show()).toEqual([])
  // The named methods run their record silently. `execCommand` is what emits this event.
  expect(hear).not.toHaveBeenCalled()
})

it('names the items of a field, in its order or sorted', async () => {
  const { manager } = await openPivotTable({ row: ['Region'], data: ['Sales'] })
  // The index of each name becomes its place in the field's own order, which differs from the
  // alphabet so that the sorted results can be told apart.
  const order = ['West', 'East', 'North'].map(
    (value, at) => [{ type: 'string', value }, at] as const,
  )
  manager.execCommand(setPivotFieldItemAttrCommand('table', 'Region', 'order', order))
  const namesOf = (sorting?: boolean | 'desc') =>
    manager.getPivotFieldItemNames('table', 'Region', sorting).map(({ name }) => name)
  expect([namesOf(), namesOf(true), namesOf('desc')]).toEqual([
    ['West', 'East', 'North'],
    ['East', 'North', 'West'],
    ['West', 'North', 'East'],
  ])
})

it('knows all cells of a table once one of them was in view', async () => {
  const { workbook, manager } = await openPivotTable(bySales)
  const sheet = workbook.getSheetById('sh_1')!
  const last = () => sheet.getCellProperty(15, 1, 'pivot')?.tableId
  manager.calcRenderRanges('sh_1', [new SheetRange(0, 0, 5, 5)])
  expect(last()).toBeUndefined()
  // This range touches just the first row of the table, yet the last cell at row 15 is marked too.
  manager.calcRenderRanges('sh_1', [new SheetRange(9, 0, 10, 5)])
  expect(last()).toBe('table')
  const has = [
    [10, 0],
    [15, 1],
    [16, 0],
    [10, 2],
  ].map(([row, col]) => manager.hasPivotTable('sh_1', row!, col!))
  expect(has).toEqual([true, true, false, false])
  // Row 10 is skipped, so the two results belong to row 9, above the table, and row 11, its first
  // item.
  const looks = manager.collectRangeStyle('sh_1', new SheetRange(9, 0, 11, 0), row => row === 10)
  expect(looks).toEqual([[null], [{ fill: { bg: 'F2F2F2' } }]])
})

it('marks the cells of a sheet that comes back with its table', async () => {
  const { workbook, run } = await openPivotTable(bySales)
  await run(createDupWorksheetCommand('sh_1', 1, 'Copy', 'sh_9', []))
  const action = await run(createDeleteWorksheetCommand('sh_1'))
  await run(action!.getUndoCommand())
  // Nothing here asks for cells to be rendered, so the mark must come back with the sheet.
  expect(workbook.getSheetById('sh_1')!.getCellProperty(12, 0, 'pivot')?.tableId).toBe('table')
})
