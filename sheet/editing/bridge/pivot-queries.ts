/*
 * Answers questions about the pivot tables of a workbook, as plain functions that take the
 * workbook first and reach its tables through `tablesOf`. To build or refresh a table, a source
 * range is read into cache fields and records, and those fields are then turned into the table's
 * own content; both come back as data for a command to apply. To check commands, their result is
 * worked out first, and the ranges that it gives up and takes are then held against other content
 * and against protection rules. Ids that lead nowhere mostly give null, whereas an objection comes
 * back as a `Message`.
 */
import { asComputing } from '../../formula/computing.ts'
import { ProtectionResult } from '../../model/control/protection/protection-result.ts'
import type { UserInfo } from '../../model/workbook/access.ts'
import { Message } from '../../model/workbook/message.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { PivotCacheField } from '../../pivot/cache/pivot-cache-field.ts'
import { writeRecords } from '../../pivot/cache/pivot-records.ts'
import type { CacheFieldJson } from '../../pivot/pivot-json.ts'
import { readPivotSourceRecords } from '../../pivot/source/read-source.ts'
import { readPivotSourceFields } from '../../pivot/source/read-source-fields.ts'
import { buildPivotFieldsFromCache } from '../../pivot/table/build-pivot-fields.ts'
import { PivotTableLocation } from '../../pivot/table/table-location.ts'
import type { Corners } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { carryOverGroups } from '../pivot/carry-over-groups.ts'
import type { ItemSorting } from '../pivot/field-names.ts'
import { PivotTableManager } from '../pivot/pivot-table-manager.ts'
import { groupItems, ungroupItems } from './manual-groups.ts'
import type { CacheContent, SelectedItems } from './pivot-bridge.ts'

/* The answers of `PivotBridge`. A table that isn't there has no fields and no items. */

function tablesOf(workbook: Workbook): PivotTableManager {
  // The class is tested at run time because a workbook may carry a manager without the methods
  // used here. Such a workbook makes every function that comes through here throw, rather than
  // answer that there are no tables.
  const manager = workbook.getPivotTableManager()
  if (manager instanceof PivotTableManager) return manager
  throw new Error('The pivot tables of this workbook are only shown.')
}

export function listAllPivot(workbook: Workbook) {
  const tables = tablesOf(workbook).listTables()
  // The two lists run in parallel: the cache at an index belongs to the table at that index. Two
  // tables on one cache would therefore list it twice.
  return {
    tables: tables.map(table => table.toJSON()),
    caches: tables.map(({ cache }) => cache.toJSON()),
  }
}

interface PivotIds {
  readonly tableIds: readonly string[]
  readonly cacheIds: readonly string[]
}

export function pickPivot(workbook: Workbook, { tableIds, cacheIds }: PivotIds) {
  const manager = tablesOf(workbook)
  return { tables: manager.pickTableJSON(tableIds), caches: manager.pickCacheJSON(cacheIds) }
}

export const getPivotCache = (workbook: Workbook, cacheId: string) =>
  tablesOf(workbook).getCacheById(cacheId)?.toJSON() ?? null

/**
 * Hands out the source as the cache holds it, without a conversion to JSON as in `getPivotCache`.
 */
export const getPivotCacheSource = (workbook: Workbook, cacheId: string) =>
  tablesOf(workbook).getCacheById(cacheId)?.source ?? null

export const getPivotTable = (workbook: Workbook, tableId: string) =>
  tablesOf(workbook).getTableById(tableId)?.toJSON() ?? null

/**
 * Reads a source range into the content of a cache. Without a `cacheId`, or with one that isn't
 * found, the fields are built afresh; with a known one, the old fields and their groups are taken
 * into account. The workbook's cache is not replaced here: the caller passes the content on in a
 * command.
 */
export async function calcPivotCacheContent(
  workbook: Workbook,
  sheetId: string,
  range: Readonly<Corners>,
  cacheId: string | null = null,
): Promise<CacheContent> {
  // How far the results of a formula reach is worked out in the background.
  await asComputing(workbook).getAsyncCalculator().start()
  const rows = readPivotSourceRecords(workbook, sheetId, range)
  // The reader returns either the rows or a `Message` that says why there are none, such as
  // `PIVOT_TABLE_ROW_NOT_ENOUGH` for headers alone.
  if (!Array.isArray(rows)) return { cacheContent: null, message: rows }
  const old = cacheId === null ? undefined : tablesOf(workbook).getCacheById(cacheId)
  const { fields, records } = readPivotSourceFields(rows, old?.fields)
  // Fields of groups have no column in the source, so reading it can't bring them back; they are
  // derived from the old cache.
  const groups = old ? carryOverGroups(fields, old) : []
  return {
    cacheContent: {
      fields: [...fields, ...groups].map(field => field.toJSON()),
      records: writeRecords(records),
    },
  }
}

/**
 * Second step after `calcPivotCacheContent`, whose `fields` it takes. They are made into field
 * objects directly, so the content fits the data just read and not the cache that the workbook
 * still holds. A table that exists is passed along to build upon; otherwise the build starts
 * without one.
 */
export function calcPivotTableContent(
  workbook: Workbook,
  fields: readonly CacheFieldJson[],
  sourceFrom: Readonly<Corners['from']>,
  tableId: string | null = null,
) {
  const table = tableId === null ? undefined : tablesOf(workbook).getTableById(tableId)
  const cacheFields = fields.map(field => new PivotCacheField(field))
  return buildPivotFieldsFromCache(cacheFields, sourceFrom, table)
}

export const calcPivotTableNewResult = (
  workbook: Workbook,
  tableId: string | null,
  records: readonly CommandRecord[],
) => tablesOf(workbook).calcPivotTableNewResult(tableId, records)

/**
 * New ranges are checked for what stands in them, old and new ones for protection, since a change
 * also touches the cells that a table gives up. All ranges must lie on `sheetId`. Messages about
 * the placement come first.
 */
export function checkPivotTableRanges(
  workbook: Workbook,
  tableId: string | null,
  sheetId: string,
  oldRanges: readonly SheetRange[],
  newRanges: readonly SheetRange[],
  user: UserInfo,
): readonly Message[] {
  const placement = tablesOf(workbook).checkPivotTableNewRanges(tableId, sheetId, newRanges)
  return [
    ...placement,
    ...checkProtectedRanges(workbook, sheetId, [...oldRanges, ...newRanges], user),
  ]
}

export function checkProtectedRanges(
  workbook: Workbook,
  sheetId: string,
  ranges: readonly SheetRange[],
  user: UserInfo,
): readonly Message[] {
  // The rules are asked once for all ranges together, so there is one message at most, however
  // many ranges are protected.
  const refs = ranges.map(range => RangeAddress.createFromOrliRange(range).toRange())
  const { ruleController } = workbook.getController()
  const result = ruleController.checkProtectRefRange(refs, sheetId, user)
  if (result === ProtectionResult.REJECT) return [Message.PROTECTION_REJECT]
  return result === ProtectionResult.WARNING ? [Message.PROTECTION_WARNING] : []
}

/** What speaks against the commands. Those that name no table, or several, aren't checked: then the list is empty, too. */
export function checkPivotTableCommands(
  workbook: Workbook,
  records: readonly CommandRecord[],
  user: UserInfo,
): readonly Message[] {
  // The set makes several commands on one table count once: ids `a, a` leave no others, while `a,
  // b` leave `b` and end the check.
  const [tableId, ...others] = new Set(records.flatMap(listTableIds))
  if (tableId === undefined || others.length > 0) {
    console.warn('Compound action on multiple pivot tables is not checked.')
    return []
  }
  const manager = tablesOf(workbook)
  const table = manager.getTableById(tableId)
  // A table that doesn't exist yet is passed as null, as when the records are about to create it.
  const result = manager.calcPivotTableNewResult(table ? tableId : null, records)
  if (!result) return []
  // If the result can't be worked out, its own message is the whole answer, as there are no ranges
  // to check.
  if (result.message !== undefined) return [result.message]
  // A table about to be created has no location in the workbook, so the one in its creation record
  // is used.
  const location = table?.location ?? findNewLocation(records)
  if (!location) return []
  const { sheetId } = location
  const old = location.getPartRanges()
  // A result names a sheet only if it differs or is known; otherwise the table stays on its
  // present one.
  const { ranges, sheetId: newSheetId = sheetId } = result
  if (newSheetId === sheetId) {
    return checkPivotTableRanges(workbook, tableId, sheetId, old, ranges, user)
  }
  // On a move to another sheet the old ranges must be checked against the rules of the sheet they
  // lie on. Going from `sh_1` to `sh_2`, the new ranges are checked on `sh_2` with no old ones,
  // and the old ranges on `sh_1` for protection alone.
  return [
    ...checkPivotTableRanges(workbook, tableId, newSheetId, [], ranges, user),
    ...checkProtectedRanges(workbook, sheetId, old, user),
  ]
}

/**
 * Compound records are unfolded to any depth. Some records carry the whole table, others just its
 * id, and a record with neither gives an empty list. Repeated ids are left in, as the caller
 * removes them.
 */
function listTableIds(record: CommandRecord): readonly string[] {
  if (record.cmd === 'pivot_compound') return record.actions.flatMap(listTableIds)
  if ('table' in record) return [record.table.id]
  return 'tableId' in record ? [record.tableId] : []
}

function findNewLocation(records: readonly CommandRecord[]): PivotTableLocation | null {
  const creation = records.find(record => record.cmd === 'create_pivot_table')
  return creation ? new PivotTableLocation(creation.table.location) : null
}

export function getTableDetailContent(
  workbook: Workbook,
  tableId: string,
  row: number,
  col: number,
) {
  return tablesOf(workbook).getTableDetailContent(tableId, row, col)
}

export const checkPivotTableConvertMessages = (workbook: Workbook, tableId: string) =>
  tablesOf(workbook).checkConvertMessages(tableId)

export const convertIncompatiblePivotTable = (workbook: Workbook, tableId: string) =>
  tablesOf(workbook).convertIncompatibleTable(tableId)

export const getPivotFieldItemNames = (
  workbook: Workbook,
  tableId: string,
  fieldId: string,
  sorting?: ItemSorting,
) => tablesOf(workbook).getPivotFieldItemNames(tableId, fieldId, sorting)

export const getPivotFieldNames = (workbook: Workbook, tableId: string) =>
  tablesOf(workbook).getPivotFieldNames(tableId)

export const getPivotFieldRemainCount = (workbook: Workbook, tableId: string) =>
  tablesOf(workbook).getPivotFieldRemainCount(tableId)

/**
 * Groups belong to the cache, so that is all `groupItems` gets of the table. The answer is null
 * for an unknown table just as for a selection with nothing to group; the changes take effect
 * through a command.
 */
export function getManualGroupChanges(workbook: Workbook, tableId: string, items: SelectedItems) {
  const table = tablesOf(workbook).getTableById(tableId)
  return table ? groupItems(table.cache, items) : null
}

/**
 * Counterpart of `getManualGroupChanges`: its changes assign null to the items that leave their
 * group.
 */
export function getManualUngroupChanges(workbook: Workbook, tableId: string, items: SelectedItems) {
  const table = tablesOf(workbook).getTableById(tableId)
  return table ? ungroupItems(table.cache, items) : null
}
