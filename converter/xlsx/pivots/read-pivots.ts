import type { PivotCacheJson, PivotTableJson } from '#sheet/pivot/pivot-json.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import type { CellTable } from '../cells/read-cells.ts'
import type { FormulaContext } from '../formulas/formula-context.ts'
import type { WorkbookSheet } from '../read-workbook.ts'
import { readPivotCache } from './pivot-cache.ts'
import { addSettings } from './pivot-settings.ts'
import { findPivotSource } from './pivot-source.ts'
import { readPivotTable } from './pivot-table.ts'

interface Pivots {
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
  const tables = sheets.flatMap(sheet => readSheetPivots(file, sheet, surroundings))
  const pivotCaches = [...new Set(tables.map(({ cacheId }) => cacheId))].map(part => {
    const readers = tables.filter(({ cacheId }) => cacheId === part)
    const placed = new Set(readers.flatMap(listPlacedFields))
    return readPivotCache(part, file.readXml(part), placed, source =>
      findPivotSource(source, sheets, surroundings.formulas),
    )
  })
  return { pivotCaches, pivotTables: tables }
}

function readSheetPivots(
  file: OfficePackage,
  { id: sheetId, part }: WorkbookSheet,
  { cells, codeOf }: PivotSurroundings,
): PivotTableJson[] {
  return [...file.relationshipsOf(part).values()].flatMap(({ type, target, external }) => {
    if (type !== 'pivotTable' || external) return []
    const cacheId = [...file.relationshipsOf(target).values()].find(
      one => one.type === 'pivotCacheDefinition' && !one.external,
    )?.target
    const root = cacheId === undefined ? undefined : file.readXml(target)
    if (cacheId === undefined || !root) return []
    const table = readPivotTable(root, { id: target, sheetId, cacheId })
    if (!table) return []
    return isEmpty(table, cells.get(sheetId) ?? {}) ? addSettings(table, root, codeOf) : table
  })
}

/** Whether no cell of the table has a value. */
function isEmpty({ location: { range } }: PivotTableJson, cells: CellTable): boolean {
  if (!range) return false
  const { from, to } = range
  for (let row = from.row; row <= to.row; row++) {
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
