import type { UserInfo } from '../../model/workbook/access.ts'
import type { Message } from '../../model/workbook/message.ts'
import type { ManualGroupChanges } from '../../pivot/cache/pivot-cache.ts'
import type { DetailContent } from '../../pivot/calc/detail-sheet.ts'
import type {
  CacheFieldJson,
  PivotCacheJson,
  PivotSource,
  PivotTableJson,
  PivotValue,
} from '../../pivot/pivot-json.ts'
import type { PivotTableContent } from '../../pivot/table/build-pivot-fields.ts'
import type { Corners } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import type { ConvertedTable } from '../pivot/convert-table.ts'
import type { ItemName, ItemSorting, PivotFieldNames } from '../pivot/field-names.ts'
import type { PredictedResult } from '../pivot/predict-result.ts'

/** What a cache has of its source, or why it can't be read */
export interface CacheContent {
  readonly cacheContent: Required<Pick<PivotCacheJson, 'fields' | 'records'>> | null
  readonly message?: Message
}

/** Items of fields, as somebody has selected them */
export type SelectedItems = readonly (readonly [fieldId: string, item: PivotValue])[]

export interface GroupChanges {
  readonly fieldId: string
  readonly changes: ManualGroupChanges
}

export interface NewGroupChanges extends GroupChanges {
  /** whose items are grouped */
  readonly childFieldId: string
}

/** What edits of pivot tables ask before they build their records */
export interface PivotBridge {
  listAllPivot(): Promise<{
    readonly tables: readonly PivotTableJson[]
    readonly caches: readonly PivotCacheJson[]
  }>
  /** Tables and caches by their ids. Ids that don't exist are left out. */
  pickPivot(ids: {
    readonly tableIds: readonly string[]
    readonly cacheIds: readonly string[]
  }): Promise<{
    readonly tables: Readonly<Record<string, PivotTableJson>>
    readonly caches: Readonly<Record<string, PivotCacheJson>>
  }>
  getPivotCache(cacheId: string): Promise<PivotCacheJson | null>
  getPivotCacheSource(cacheId: string): Promise<PivotSource | null>
  getPivotTable(tableId: string): Promise<PivotTableJson | null>
  /** Reads a source. `cacheId` names the cache that the result is to replace, whose groups are kept. */
  calcPivotCacheContent(
    sheetId: string,
    range: Readonly<Corners>,
    cacheId?: string | null,
  ): Promise<CacheContent>
  /** The fields of a table over those of a cache. `tableId` names the table that they are for, whose looks are kept. */
  calcPivotTableContent(
    fields: readonly CacheFieldJson[],
    sourceFrom: Readonly<Corners['from']>,
    tableId?: string | null,
  ): Promise<PivotTableContent>
  /**
   * Where the table would stand after the records; `tableId` is null for one that they create. Null where there is no such
   * table, or a record couldn't do what it says.
   */
  calcPivotTableNewResult(
    tableId: string | null,
    records: readonly CommandRecord[],
  ): Promise<PredictedResult | null>
  checkPivotTableRanges(
    tableId: string | null,
    sheetId: string,
    oldRanges: readonly SheetRange[],
    newRanges: readonly SheetRange[],
    user: UserInfo,
  ): Promise<readonly Message[]>
  checkProtectedRanges(
    sheetId: string,
    ranges: readonly SheetRange[],
    user: UserInfo,
  ): Promise<readonly Message[]>
  /** Why records mustn't change their table; empty where they may. Records for several tables aren't checked. */
  checkPivotTableCommands(
    records: readonly CommandRecord[],
    user: UserInfo,
  ): Promise<readonly Message[]>
  getTableDetailContent(tableId: string, row: number, col: number): Promise<DetailContent | null>
  checkPivotTableConvertMessages(tableId: string): Promise<readonly Message[]>
  convertIncompatiblePivotTable(tableId: string): Promise<ConvertedTable | null>
  /** In the order in which the field shows them, or sorted */
  getPivotFieldItemNames(
    tableId: string,
    fieldId: string,
    sorting?: ItemSorting,
  ): Promise<readonly ItemName[]>
  getPivotFieldNames(tableId: string): Promise<PivotFieldNames>
  /** How many fields may still join the rows or columns. There is no limit where the source has few records. */
  getPivotFieldRemainCount(tableId: string): Promise<number>
  getManualGroupChanges(tableId: string, items: SelectedItems): Promise<NewGroupChanges | null>
  getManualUngroupChanges(
    tableId: string,
    items: SelectedItems,
  ): Promise<readonly GroupChanges[] | null>
}
