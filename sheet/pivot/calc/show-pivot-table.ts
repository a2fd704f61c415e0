import type { CacheFieldJson, PivotFieldJson } from '../pivot-json.ts'
import { ShownPivotTable } from '../shown/shown-pivot-table.ts'
import type { PivotTable } from '../table/pivot-table.ts'

/** The table as it is now, for those who only draw it. Later changes don't reach it. */
export function showPivotTable(table: PivotTable): ShownPivotTable {
  const { id, cache, location, rowItems, colItems, styles, captions, incompatible } = table
  const [row, col, page] = [
    table.getAxisFields('row'),
    table.getAxisFields('col'),
    table.getAxisFields('page'),
  ]
  // Labels come from the placed fields alone; the others may have a value for each record.
  const placed = new Set([...row, ...col, ...page].map(({ fieldId }) => fieldId))
  const pivotFields = table.pivotFields.map((field): PivotFieldJson => {
    return placed.has(field.id) ? field.toJSON() : { id: field.id }
  })
  const cacheFields = cache.fields.map((field): CacheFieldJson => {
    return placed.has(field.id) ? field.toJSON() : { id: field.id }
  })
  return new ShownPivotTable(
    {
      id,
      cacheId: cache.id,
      location: location.toJSON(),
      pivotFields,
      fields: { row, col, page, data: table.dataFields },
      rowItems,
      colItems,
      styles,
      captions,
      incompatible,
    },
    { id: cache.id, fields: cacheFields },
  )
}
