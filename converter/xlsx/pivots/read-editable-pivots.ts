/*
 * Reads pivot tables together with their caches, fully enough to work them out anew. The parts are
 * listed first, then each distinct cache is read, and the tables come last, since their settings
 * need the finished cache. A table without a readable location is left out, while its cache stays
 * in the result.
 */
import type { PivotCacheJson } from '#sheet/pivot/pivot-json.ts'
import { findRelated } from '../../container/find-related.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { childElement, childrenNamed } from '../../xml/xml-element.ts'
import type { WorkbookSheet } from '../read-workbook.ts'
import { addEditableSettings } from './editable-settings.ts'
import { fieldId, readPivotCache } from './pivot-cache.ts'
import { readFieldGroups } from './pivot-groups.ts'
import { readPivotRecords } from './pivot-records.ts'
import { findPivotSource } from './pivot-source.ts'
import { readPivotTable } from './pivot-table.ts'
import { isUnfilled, listPivotParts, type PivotSurroundings, type Pivots } from './read-pivots.ts'

/** Pivot tables with all that it takes to change them: their data, its groups, and every setting. */
export function readEditablePivots(
  file: OfficePackage,
  sheets: readonly WorkbookSheet[],
  surroundings: PivotSurroundings,
): Pivots {
  const { cells, codeOf } = surroundings
  const parts = listPivotParts(file, sheets)
  // Several tables may share a cache, and the set has it read once. All parts are covered, so the
  // lookup by `cacheId` below finds an entry for every table.
  const caches = new Map(
    [...new Set(parts.map(({ cacheId }) => cacheId))].map(id => [
      id,
      readCache(id, file, sheets, surroundings),
    ]),
  )
  return {
    pivotCaches: [...caches.values()],
    pivotTables: parts.flatMap(part => {
      const stored = readPivotTable(part.root, part)
      if (!stored) return []
      const table = addEditableSettings(stored, caches.get(part.cacheId)!, part.root, codeOf)
      // Without a `font`: filling it is a change of the table, and these write its cells in the usual look.
      return isUnfilled(stored, cells.get(part.sheetId) ?? {})
        ? { ...table, isUnfilled: true }
        : table
    }),
  }
}

function readCache(
  part: string,
  file: OfficePackage,
  sheets: readonly WorkbookSheet[],
  { formulas, codeOf }: PivotSurroundings,
): PivotCacheJson {
  const root = file.readXml(part)
  const fields = childrenNamed(childElement(root, 's:cacheFields'), 's:cacheField')
  // Fields that no table places are passed as well, whereas `readPivots` passes those on an axis
  // or a page alone.
  const ids = new Set(fields.map((_, at) => fieldId(at)))
  const cache = readPivotCache(part, root, ids, source => findPivotSource(source, sheets, formulas))
  // Groups are matched to fields by position, as are the elements in `fields`, so none of these
  // lists may be filtered or sorted before they are joined below.
  const groups = readFieldGroups(fields, cache, file.budget)
  return {
    ...cache,
    // `groups` takes the place of the cache's own `group`, which says less.
    fields: (cache.fields ?? []).map(({ group: _, ...field }, at) => {
      // Format 0 counts as none, just like a missing attribute, and adds no `numFmt`.
      const { formula, numFmtId = '0' } = fields[at]!.attributes
      return {
        ...field,
        ...(groups[at] && { group: groups[at] }),
        ...(formula !== undefined && { formula }),
        ...(numFmtId !== '0' && { numFmt: codeOf(Number(numFmtId)) }),
      }
    }),
    records: readPivotRecords(file, findRelated(file.relationshipsOf(part), 'pivotCacheRecords')),
  }
}
