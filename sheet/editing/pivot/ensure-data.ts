import type { Workbook } from '../../model/workbook/workbook.ts'
import type { PivotTable } from '../../pivot/table/pivot-table.ts'
import { carryOverGroups } from './carry-over-groups.ts'
import { hasRecords } from './pivot-command-runner.ts'

/**
 * Reads the source of a table where the file leaves that to whoever opens it. False if the table has no records then
 * either. Changes the table and its cache.
 */
export function ensureData(table: PivotTable, workbook: Workbook): boolean {
  const { cache } = table
  if (hasRecords(cache)) return true
  const unlisted = table.listEmptyFields()
  const stored = cache.clone()
  if (!cache.update(workbook)) return false
  cache.fields = [...cache.fields, ...carryOverGroups(cache.fields, stored)]
  table.updatePivotFieldsByCache()
  for (const id of unlisted) table.getPivotFieldById(id)?.sortItems()
  return true
}
