import {
  ProtectionResult,
  type UserInfo,
} from '../../model/control/protection/protection-result.ts'
import type { Corners } from '../../model/range/coord.ts'
import { RangeAddress } from '../../model/range/range-address.ts'
import type { SheetRange } from '../../model/range/sheet-range.ts'
import { Message } from '../../model/workbook/message.ts'
import { PivotCacheField } from '../../pivot/cache/pivot-cache-field.ts'
import { writeRecords } from '../../pivot/cache/pivot-records.ts'
import { getTableDetailContent } from '../../pivot/calc/detail-sheet.ts'
import type { CacheFieldJson, PivotSorting } from '../../pivot/pivot-json.ts'
import { readPivotSourceRecords } from '../../pivot/source/read-source.ts'
import { readPivotSourceFields } from '../../pivot/source/read-source-fields.ts'
import { buildPivotFieldsFromCache } from '../../pivot/table/build-pivot-fields.ts'
import { PivotTableLocation } from '../../pivot/table/table-location.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { PivotTableManager } from '../pivot/pivot-table-manager.ts'
import { carryOverGroups } from './carry-over-groups.ts'
import { groupItems, ungroupItems } from './manual-groups.ts'
import type {
  CacheContent,
  GroupChanges,
  NewGroupChanges,
  PivotBridge,
  SelectedItems,
} from './pivot-bridge.ts'
import { WorkbookQueries } from './workbook-queries.ts'

/** What those who edit ask about pivot tables. A table that isn't there has no fields and no items. */
export class PivotQueries extends WorkbookQueries implements PivotBridge {
  get #manager(): PivotTableManager {
    const manager = this.getWorkbook().getPivotTableManager()
    if (manager instanceof PivotTableManager) return manager
    throw new Error('The pivot tables of this workbook are only shown.')
  }

  async listAllPivot() {
    const tables = this.#manager.listTables()
    return {
      tables: tables.map(table => table.toJSON()),
      caches: tables.map(({ cache }) => cache.toJSON()),
    }
  }

  async pickPivot({
    tableIds,
    cacheIds,
  }: {
    readonly tableIds: readonly string[]
    readonly cacheIds: readonly string[]
  }) {
    return {
      tables: this.#manager.pickTableJSON(tableIds),
      caches: this.#manager.pickCacheJSON(cacheIds),
    }
  }

  async getPivotCache(cacheId: string) {
    return this.#manager.getCacheById(cacheId)?.toJSON() ?? null
  }

  async getPivotCacheSource(cacheId: string) {
    return this.#manager.getCacheById(cacheId)?.source ?? null
  }

  async getPivotTable(tableId: string) {
    return this.#manager.getTableById(tableId)?.toJSON() ?? null
  }

  async calcPivotCacheContent(
    sheetId: string,
    range: Readonly<Corners>,
    cacheId: string | null = null,
  ): Promise<CacheContent> {
    const workbook = this.getWorkbook()
    // How far the results of a formula reach is worked out in the background.
    await workbook.getAsyncCalculator().start()
    const rows = readPivotSourceRecords(workbook, sheetId, range)
    if (!Array.isArray(rows)) return { cacheContent: null, message: rows }
    const old = cacheId === null ? undefined : this.#manager.getCacheById(cacheId)
    const { fields, records } = readPivotSourceFields(rows, old?.fields)
    const groups = old ? carryOverGroups(fields, old) : []
    return {
      cacheContent: {
        fields: [...fields, ...groups].map(field => field.toJSON()),
        records: writeRecords(records),
      },
    }
  }

  async calcPivotTableContent(
    fields: readonly CacheFieldJson[],
    sourceFrom: Readonly<Corners['from']>,
    tableId: string | null = null,
  ) {
    const table = tableId === null ? undefined : this.#manager.getTableById(tableId)
    const cacheFields = fields.map(field => new PivotCacheField(field))
    return buildPivotFieldsFromCache(cacheFields, sourceFrom, table)
  }

  async calcPivotTableNewResult(tableId: string | null, records: readonly CommandRecord[]) {
    return this.#manager.calcPivotTableNewResult(tableId, records)
  }

  async checkPivotTableRanges(
    tableId: string | null,
    sheetId: string,
    oldRanges: readonly SheetRange[],
    newRanges: readonly SheetRange[],
    user: UserInfo,
  ): Promise<readonly Message[]> {
    const placement = this.#manager.checkPivotTableNewRanges(tableId, sheetId, newRanges)
    const protection = await this.checkProtectedRanges(sheetId, [...oldRanges, ...newRanges], user)
    return [...placement, ...protection]
  }

  async checkProtectedRanges(
    sheetId: string,
    ranges: readonly SheetRange[],
    user: UserInfo,
  ): Promise<readonly Message[]> {
    const refs = ranges.map(range => RangeAddress.createFromOrliRange(range).toRange())
    const result = await this.checkProtectRefRange(refs, sheetId, user)
    if (result === ProtectionResult.REJECT) return [Message.PROTECTION_REJECT]
    return result === ProtectionResult.WARNING ? [Message.PROTECTION_WARNING] : []
  }

  async checkPivotTableCommands(
    records: readonly CommandRecord[],
    user: UserInfo,
  ): Promise<readonly Message[]> {
    const [tableId, ...others] = new Set(records.flatMap(listTableIds))
    if (tableId === undefined || others.length > 0) {
      console.warn('Compound action on multiple pivot tables is not checked.')
      return []
    }
    const table = this.#manager.getTableById(tableId)
    const result = this.#manager.calcPivotTableNewResult(table ? tableId : null, records)
    if (!result) return []
    if (result.message !== undefined) return [result.message]
    const location = table?.location ?? findNewLocation(records)
    if (!location) return []
    const { sheetId } = location
    const old = location.getPartRanges()
    const { ranges, sheetId: newSheetId = sheetId } = result
    if (newSheetId === sheetId) {
      return this.checkPivotTableRanges(tableId, sheetId, old, ranges, user)
    }
    const there = await this.checkPivotTableRanges(tableId, newSheetId, [], ranges, user)
    return [...there, ...(await this.checkProtectedRanges(sheetId, old, user))]
  }

  async getTableDetailContent(tableId: string, row: number, col: number) {
    const table = this.#manager.getTableById(tableId)
    return table ? getTableDetailContent(table, row, col) : null
  }

  async checkPivotTableConvertMessages(tableId: string): Promise<readonly Message[]> {
    return this.#manager.checkConvertMessages(tableId)
  }

  async convertIncompatiblePivotTable(tableId: string) {
    return this.#manager.convertIncompatibleTable(tableId)
  }

  async getPivotFieldItemNames(tableId: string, fieldId: string, sorting?: PivotSorting['type']) {
    return this.#manager.getPivotFieldItemNames(tableId, fieldId, sorting)
  }

  async getPivotFieldNames(tableId: string) {
    return this.#manager.getPivotFieldNames(tableId)
  }

  async getPivotFieldRemainCount(tableId: string): Promise<number> {
    return this.#manager.getPivotFieldRemainCount(tableId)
  }

  async getManualGroupChanges(
    tableId: string,
    items: SelectedItems,
  ): Promise<NewGroupChanges | null> {
    const table = this.#manager.getTableById(tableId)
    return table ? groupItems(table.cache, items) : null
  }

  async getManualUngroupChanges(
    tableId: string,
    items: SelectedItems,
  ): Promise<readonly GroupChanges[] | null> {
    const table = this.#manager.getTableById(tableId)
    return table ? ungroupItems(table.cache, items) : null
  }
}

function listTableIds(record: CommandRecord): readonly string[] {
  if (record.cmd === 'pivot_compound') return record.actions.flatMap(listTableIds)
  if ('table' in record) return [record.table.id]
  return 'tableId' in record ? [record.tableId] : []
}

function findNewLocation(records: readonly CommandRecord[]): PivotTableLocation | null {
  const creation = records.find(record => record.cmd === 'create_pivot_table')
  return creation ? new PivotTableLocation(creation.table.location) : null
}
