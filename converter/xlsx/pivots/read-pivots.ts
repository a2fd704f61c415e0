import type { PivotCacheJson, PivotTableJson } from '#sheet/pivot/pivot-json.ts'
import { findRelated } from '../../container/find-related.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { CellTable } from '../cells/read-cells.ts'
import type { FormulaContext } from '../formulas/formula-context.ts'
import type { WorkbookSheet } from '../read-workbook.ts'
import { readPivotCache } from './pivot-cache.ts'
import { addSettings } from './pivot-settings.ts'
import { findPivotSource } from './pivot-source.ts'
import { readPivotTable, type TablePlace } from './pivot-table.ts'

export interface Pivots {
  readonly pivotCaches: readonly PivotCacheJson[]
  readonly pivotTables: readonly PivotTableJson[]
}

/** What the pivot tables of a workbook need of the rest of it. */
export interface PivotSurroundings {
  readonly formulas: FormulaContext
  /** by the sheet's id */
  readonly cells: ReadonlyMap<string, CellTable>
  /** The code of a number format by its id in the file. */
  codeOf(numberFormat: number): string
  /** that of cells without a look of their own */
  readonly font: PivotTableJson['font']
}

/**
 * What pivot tables say of their cells. The values are in the cells, so the records that they were made
 * from stay in the file. Programs on servers often leave the cells to whoever opens the file: such a table
 * brings along how its values are worked out.
 */
export function readPivots(
  file: OfficePackage,
  sheets: readonly WorkbookSheet[],
  surroundings: PivotSurroundings,
): Pivots {
  const tables = listPivotParts(file, sheets).flatMap(part => {
    const table = readPivotTable(part.root, part)
    if (!table) return []
    return isUnfilled(table, surroundings.cells.get(part.sheetId) ?? {})
      ? {
          ...addSettings(table, part.root, surroundings.codeOf),
          isUnfilled: true,
          font: surroundings.font,
        }
      : table
  })
  const pivotCaches = [...new Set(tables.map(({ cacheId }) => cacheId))].map(id => {
    const tablesOfCache = tables.filter(({ cacheId }) => cacheId === id)
    const placed = new Set(tablesOfCache.flatMap(listPlacedFields))
    return readPivotCache(id, file.readXml(id), placed, source =>
      findPivotSource(source, sheets, surroundings.formulas),
    )
  })
  return { pivotCaches, pivotTables: tables }
}

interface PivotPart extends TablePlace {
  readonly root: XmlElement
}

/** The pivot tables of all sheets that say where their data is. Their ids, and those of caches, are paths in the file. */
export function listPivotParts(
  file: OfficePackage,
  sheets: readonly WorkbookSheet[],
): readonly PivotPart[] {
  return sheets.flatMap(({ id: sheetId, part }) =>
    [...file.relationshipsOf(part).values()].flatMap(({ type, target, external }) => {
      if (type !== 'pivotTable' || external) return []
      const cacheId = findRelated(file.relationshipsOf(target), 'pivotCacheDefinition')
      const root = cacheId === undefined ? undefined : file.readXml(target)
      return cacheId === undefined || !root ? [] : { id: target, sheetId, cacheId, root }
    }),
  )
}

/** Whoever fills a table writes its headings and first values: a table may be as long as the sheet. */
const rowsLookedAt = 100

/** Whether no cell of the table has a value. */
export function isUnfilled({ location: { range } }: PivotTableJson, cells: CellTable): boolean {
  if (!range) return false
  const { from, to } = range
  const last = Math.min(to.row, from.row + rowsLookedAt - 1)
  for (let row = from.row; row <= last; row++) {
    for (const [col, { v }] of Object.entries(cells[row] ?? {})) {
      if (v !== undefined && Number(col) >= from.col && Number(col) <= to.col) return false
    }
  }
  return true
}

function listPlacedFields({ fields = {} }: PivotTableJson): string[] {
  const { row = [], col = [], page = [] } = fields
  return [...row, ...col, ...page].map(({ fieldId }) => fieldId)
}
