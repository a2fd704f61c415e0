import { ShownPivotTable } from '../shown/shown-pivot-table.ts'
import type { PivotTable } from '../table/pivot-table.ts'

/** The table as it is now, for those who only draw it. Later changes don't reach it. */
export function showPivotTable(table: PivotTable): ShownPivotTable {
  const { id, fields } = table.cache
  return new ShownPivotTable(table.toJSON(), { id, fields: fields.map(field => field.toJSON()) })
}
