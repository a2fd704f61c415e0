import { deepClone } from '../../../shared/deep-clone.ts'
import type { PivotTables } from '../../workbook/features.ts'
import type { FeatureJson } from '../../workbook/snapshot.ts'

/** Where a copied pivot table goes, by the id of the original. */
type PivotTableCopy = readonly [
  oldTableId: string,
  ids: { readonly tableId: string; readonly cacheId: string },
]

export type PivotTableCopies = readonly PivotTableCopy[]

/** Brings a table along with the copy of its sheet. One that is made from cells of that sheet is made from the copied ones. */
export function copyPivotTable(
  tables: PivotTables,
  [oldId, { tableId, cacheId }]: PivotTableCopy,
  { from, to }: { readonly from: string; readonly to: string },
): void {
  const table = tables.getTableById?.(oldId)
  if (!table) return
  const json = table.toJSON() as FeatureJson
  const cache = table.cache.toJSON() as FeatureJson
  const source = cache.source as { readonly sheetId?: string } | null | undefined
  const location = { ...(json.location as object), sheetId: to }
  const isOwnSource = source?.sheetId === from
  tables.createPivotTable?.(
    deepClone({ ...json, id: tableId, cacheId, location }),
    deepClone({
      ...cache,
      id: cacheId,
      source: isOwnSource ? { ...source, sheetId: to } : source,
    }),
  )
}
