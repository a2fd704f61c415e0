/*
 * Loads pivot tables as files may hold them, with damaged, missing or unfilled parts, and checks
 * what the manager makes of them. The tests open a sound table, derive a second one from its JSON
 * under another id and cache, and hand that to `manager.init`. What follows must neither throw nor
 * harm the sound table, and where the data can be read again, the second table must show the same
 * as the first.
 */
import { expect, it, vi } from 'vitest'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { createInsertRowColCommand } from '../commands/line-commands.ts'
import {
  movePivotAxisFieldCommand,
  movePivotTableCommand,
  setPivotFieldNumberGroupCommand,
  updatePivotTableCommand,
} from '../commands/pivot-commands.ts'
import { openPivotTable } from './testing/open-pivot-table.ts'

const corner = { row: 30, col: 0 }
const page = { page: [{ fieldId: 'Product' }] }

it.each<[string, table: FeatureJson | null, cache: FeatureJson]>([
  ['nothing in it', null, {}],
  ['page ranges that are no list', { location: { sheetId: 'sh_1', pageRanges: 'A1' } }, {}],
  ['no end of groups of page fields', { location: { pageRowCount: 1e-9 }, fields: page }, {}],
  ['a place beyond all sheets', { location: { sheetId: 'sh_1', coord: { row: 1e300 } } }, {}],
  ['half a source', {}, { source: { sheetId: 'sh_1', range: { from: corner } } }],
])('a workbook works whose pivot table has %s', async (_, damage, cacheDamage) => {
  // Keeps expected warnings out of the test output.
  vi.spyOn(console, 'warn').mockReturnValue()
  const { manager, run, show, table } = await openPivotTable({ row: ['Region'], data: ['Sales'] })
  const location = { sheetId: 'sh_1', coord: corner }
  // A null damage stays null, so the list then holds no table at all. The ids come last, so that
  // the commands below find the table whatever the damage is.
  const damaged = damage && { ...table.json, location, ...damage, id: 'damaged', cacheId: 'c' }
  const cache = { ...table.cache, ...cacheDamage, id: 'c' }
  manager.init({ caches: [cache], tables: [damaged as FeatureJson] })

  await run(createInsertRowColCommand('sh_1', 'row', 0, 1))
  // The outcome for the damaged table is left open: the command only has to end without an error.
  await run(movePivotAxisFieldCommand('damaged', 'Product', 'row', 0))
  await run(movePivotTableCommand('table', 'sh_2', { row: 0, col: 0 }))
  // The sound table still moves whole: a header, three regions and the grand total.
  expect(show('sh_2')).toHaveLength(5)
})

it('leaves a table as it is whose records were not stored', async () => {
  const { workbook, manager, run, table } = await openPivotTable({ row: ['Region'] })
  const location = { sheetId: 'sh_1', coord: corner, range: { from: corner, to: corner } }
  // Without records the table can't be worked out anew, and a change would empty the cells it
  // shows.
  const { records: _, ...cache } = table.cache
  const stored = { ...table.json, location, id: 'stored', cacheId: 'c' }
  manager.init({ caches: [{ ...cache, id: 'c' }], tables: [stored] })
  const sheet = workbook.getSheetById('sh_1')!
  // Stands for what the file shows of the table. It must outlast the refused change.
  sheet.setDataAtCell(corner.row, corner.col, 'East')

  expect(await run(movePivotAxisFieldCommand('stored', 'Product', 'row', 0))).toBeUndefined()
  expect(manager.convertIncompatibleTable('stored')).toBeNull()
  expect(sheet.getDataAtCell(corner.row, corner.col)).toBe('East')
})

it('reads the data of a table again that another program kept without it, to convert it', async () => {
  const opened = await openPivotTable({ row: ['Sales'], data: ['Region'] })
  const { manager, run, show } = opened
  // The groups of ten are kept in the cache's fields, not in its records, so reading the source
  // again must carry them over.
  await run(setPivotFieldNumberGroupCommand('table', 'Sales', { interval: 10 }))
  // The round trip through JSON gives plain data, as a file would hold it.
  const { tables, caches } = JSON.parse(JSON.stringify(manager.serialize()))
  const { records: _, ...cache } = caches[0]
  const location = { ...tables[0].location, sheetId: 'sh_2' }
  const foreign = { ...tables[0], id: 'foreign', cacheId: 'c', location, incompatible: true }
  manager.init({ caches: [{ ...cache, id: 'c' }], tables: [foreign] })

  const converted = manager.convertIncompatibleTable('foreign')!
  // Converting only returns JSON. The table stays incompatible until the update below puts the
  // result in its place.
  expect(manager.isIncompatibleTable('foreign')).toBe(true)
  await run(updatePivotTableCommand(converted.table, converted.cache))
  expect(manager.isIncompatibleTable('foreign')).toBe(false)
  expect(show('sh_2')).toEqual(show('sh_1'))
  // Two empty sheets would be equal as well, so the number of lines is checked too.
  expect(show('sh_2')).toHaveLength(5)
})

it('fills the tables that a file left empty, but for those whose sheet is missing', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const { manager, show, table } = await openPivotTable({ row: ['Region'], data: ['Sales'] })
  const unfilled = (id: string, sheetId: string) => ({
    ...{ ...table.json, id, cacheId: 'c', isUnfilled: true },
    location: { ...table.json.location, sheetId },
  })
  // The table without a sheet comes first, so this also shows that filling goes on after it.
  const tables = [unfilled('lost', 'sh_gone'), unfilled('empty', 'sh_2')]
  manager.init({ caches: [{ ...table.cache, id: 'c' }], tables })

  expect(manager.fillTables()).toBe(true)
  expect(show('sh_2')).toEqual(show('sh_1'))
})

it('has months in the order of the calendar in a table that its file left empty', async () => {
  // The sales are the positions in the list, so each number tells which month it belongs to: Mar
  // 0, Apr 1, Jan 2, Feb 3.
  const rows = [['Month', 'Sales'], ...['Mar', 'Apr', 'Jan', 'Feb'].map((month, at) => [month, at])]
  const { manager, show, table } = await openPivotTable({ row: ['Month'], data: ['Sales'] }, rows)
  // Only ids and names are left, and `pivotFields` is empty below, so no stored order of items can
  // help: it has to come from reading the source.
  const unread = table.cache.fields.map(({ id, name }: { id: string; name: string }) => ({
    id,
    name,
  }))
  manager.init({
    caches: [{ id: 'c', source: table.cache.source, fields: unread }],
    tables: [
      {
        ...{ ...table.json, id: 'empty', cacheId: 'c', isUnfilled: true, pivotFields: [] },
        location: { ...table.json.location, sheetId: 'sh_2' },
      },
    ],
  })
  expect(manager.fillTables()).toBe(true)
  // The slice takes off the header and the grand total. The order of the source would begin with
  // Mar, that of the alphabet with Apr.
  expect(show('sh_2').slice(1, -1)).toEqual(['Jan 2', 'Feb 3', 'Mar 0', 'Apr 1'])
})
