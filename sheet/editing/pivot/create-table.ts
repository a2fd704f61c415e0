import { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import type { PivotCacheJson, PivotTableJson } from '../../pivot/pivot-json.ts'
import { PivotTable } from '../../pivot/table/pivot-table.ts'
import type { PivotLocale } from '../../pivot/values/pivot-locale.ts'

/** Null where the cache isn't the one that the table names */
export function createTable(
  table: PivotTableJson,
  cache: PivotCacheJson,
  locale: PivotLocale,
): PivotTable | null {
  if (!table.id || !cache.id || table.cacheId !== cache.id) return null
  return new PivotTable(new PivotCache(cache, locale), table, locale)
}
