import type { PivotCacheJson, PivotTableJson } from '#sheet/pivot/pivot-json.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import type { WorkbookSheet } from '../read-workbook.ts'
import { readPivotCache } from './pivot-cache.ts'
import { readPivotTable } from './pivot-table.ts'

interface Pivots {
  readonly pivotCaches: readonly PivotCacheJson[]
  readonly pivotTables: readonly PivotTableJson[]
}

/**
 * What pivot tables say of their cells. The values are in the cells, so the records that they were made
 * from stay in the file.
 */
export function readPivots(file: OfficePackage, sheets: readonly WorkbookSheet[]): Pivots {
  const tables = sheets.flatMap(sheet => readSheetPivots(file, sheet))
  const pivotCaches = [...new Set(tables.map(({ cacheId }) => cacheId))].map(part => {
    const readers = tables.filter(({ cacheId }) => cacheId === part)
    return readPivotCache(part, file.readXml(part), new Set(readers.flatMap(listPlacedFields)))
  })
  return { pivotCaches, pivotTables: tables }
}

function readSheetPivots(file: OfficePackage, { id: sheetId, part }: WorkbookSheet) {
  return [...file.relationshipsOf(part).values()].flatMap(({ type, target, external }) => {
    if (type !== 'pivotTable' || external) return []
    const cacheId = [...file.relationshipsOf(target).values()].find(
      one => one.type === 'pivotCacheDefinition' && !one.external,
    )?.target
    const root = cacheId === undefined ? undefined : file.readXml(target)
    if (cacheId === undefined || !root) return []
    return readPivotTable(root, { id: target, sheetId, cacheId }) ?? []
  })
}

function listPlacedFields({ fields = {} }: PivotTableJson): string[] {
  const { row = [], col = [], page = [] } = fields
  return [...row, ...col, ...page].map(({ fieldId }) => fieldId)
}
