import { own } from '#common/own.ts'
import type { CopiedRange } from '../../grid/clipboard/copy-paste-plugin.ts'
import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { getPivotLocationRanges } from '../../model/control/sheet/pivot-overlaps.ts'
import type { PivotEntry } from '../../model/workbook/features.ts'
import type { PivotTableJsons } from '../../pivot/pivot-json.ts'
import type { Coord } from '../../range/coord.ts'
import type { EditingDataBridge } from '../bridge/editing-data-bridge.ts'

/** The pivot tables that a copied range covers wholly. They are copied as tables, not as cells. */
export interface CopiedPivotTables {
  readonly entries: readonly PivotEntry[]
  /** How far the copies stand from the tables */
  readonly offset: Coord
}

/** None where a filter hides rows: a block of cells leaves them out, which a table can't. */
export function findCopiedPivotTables(
  grid: GridInstance,
  { sheetId, range }: CopiedRange,
  target: Coord,
): CopiedPivotTables {
  const { row, col } = range.getTopLeftCorner()
  const offset = { row: target.row - row, col: target.col - col }
  const workbook = grid.getDataBridge()!.getWorkbook()
  const isFiltered = (sheet: Sheet | null | undefined, distance: number) =>
    range.listRows().some(one => sheet?.isFilteredRow(one + distance))
  const manager = workbook.getPivotTableManager()
  const entries = manager.listPivotTableLocations(sheetId).filter(entry => {
    const areas = getPivotLocationRanges(entry.location)
    const isWhole = areas.length > 0 && areas.every(area => range.includesRange(area))
    return isWhole && !manager.isIncompatibleTable(entry.id)
  })
  // Looked for last: whole columns have a million rows, and mostly no table.
  const hasHiddenRows =
    entries.length > 0 &&
    (isFiltered(workbook.getSheetById(sheetId), 0) || isFiltered(grid.sheet, offset.row))
  return { entries: hasHiddenRows ? [] : entries, offset }
}

/** Makes copies of the tables for the sheet, with ids and data of their own. */
export async function copyPivotTables(
  grid: GridInstance,
  { entries, offset }: CopiedPivotTables,
  sheetId: string,
): Promise<PivotTableJsons[]> {
  if (entries.length === 0) return []
  const { tables, caches } = await (grid.getDataBridge() as EditingDataBridge).pickPivot({
    tableIds: entries.map(({ id }) => id),
    cacheIds: entries.map(({ cacheId }) => cacheId),
  })
  const action = grid.getAction()
  return entries.flatMap(({ id, cacheId }) => {
    const [tableJson, cacheJson] = [own(tables, id), own(caches, cacheId)]
    if (!tableJson || !cacheJson) return []
    return action?.createCopiedPivotTableJsons?.({ tableJson, cacheJson }, sheetId, offset) ?? []
  })
}
