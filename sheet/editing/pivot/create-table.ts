import { PivotCache } from '../../pivot/cache/pivot-cache.ts'
import type { PivotCacheJson, PivotTableJson } from '../../pivot/pivot-json.ts'
import type { PivotLocale } from '../../pivot/values/pivot-locale.ts'
import { AppPivotTable } from './app-pivot-table.ts'

/** Null where the cache isn't the one that the table names */
export function createTable(
  table: PivotTableJson,
  cache: PivotCacheJson,
  locale: PivotLocale,
): AppPivotTable | null {
  if (!table.id || !cache.id || table.cacheId !== cache.id) return null
  return new AppPivotTable(new PivotCache(cache, locale), table, locale)
}
