import { expect, it, vi } from 'vitest'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { createInsertRowColCommand } from '../commands/line-commands.ts'
import { movePivotAxisFieldCommand, movePivotTableCommand } from '../commands/pivot-commands.ts'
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
  vi.spyOn(console, 'warn').mockReturnValue()
  const { manager, run, show, table } = await openPivotTable({ row: ['Region'], data: ['Sales'] })
  const location = { sheetId: 'sh_1', coord: corner }
  const damaged = damage && { ...table.json, location, ...damage, id: 'damaged', cacheId: 'c' }
  const cache = { ...table.cache, ...cacheDamage, id: 'c' }
  manager.init({ caches: [cache], tables: [damaged as FeatureJson] })

  await run(createInsertRowColCommand('sh_1', 'row', 0, 1))
  await run(movePivotAxisFieldCommand('damaged', 'Product', 'row', 0))
  await run(movePivotTableCommand('table', 'sh_2', { row: 0, col: 0 }))
  expect(show('sh_2')).toHaveLength(5)
})

it('leaves a table as it is whose records were not stored', async () => {
  const { workbook, manager, run, table } = await openPivotTable({ row: ['Region'] })
  const location = { sheetId: 'sh_1', coord: corner, range: { from: corner, to: corner } }
  const { records: _, ...cache } = table.cache
  const stored = { ...table.json, location, id: 'stored', cacheId: 'c' }
  manager.init({ caches: [{ ...cache, id: 'c' }], tables: [stored] })
  const sheet = workbook.getSheetById('sh_1')!
  sheet.setDataAtCell(corner.row, corner.col, 'East')

  expect(await run(movePivotAxisFieldCommand('stored', 'Product', 'row', 0))).toBeUndefined()
  expect(manager.convertIncompatibleTable('stored')).toBeNull()
  expect(sheet.getDataAtCell(corner.row, corner.col)).toBe('East')
})

it('fills the tables that a file left empty, but for those whose sheet is missing', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const { manager, show, table } = await openPivotTable({ row: ['Region'], data: ['Sales'] })
  const unfilled = (id: string, sheetId: string) => ({
    ...{ ...table.json, id, cacheId: 'c', isUnfilled: true },
    location: { ...table.json.location, sheetId },
  })
  const tables = [unfilled('lost', 'sh_gone'), unfilled('empty', 'sh_2')]
  manager.init({ caches: [{ ...table.cache, id: 'c' }], tables })

  expect(manager.fillTables()).toBe(true)
  expect(show('sh_2')).toEqual(show('sh_1'))
})
