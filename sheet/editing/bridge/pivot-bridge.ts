import type { Corners } from '../../model/range/coord.ts'
import type { SheetRange } from '../../model/range/sheet-range.ts'
import type { Message } from '../../model/workbook/message.ts'
import type {
  CacheFieldJson,
  PivotCacheJson,
  PivotSource,
  PivotTableJson,
  PivotValue,
} from '../../pivot/pivot-json.ts'
import type { PivotTableContent } from '../../pivot/table/build-pivot-fields.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import type { PredictedResult } from '../pivot/predict-result.ts'

/** What a cache has of its source, or why it can't be read */
export interface CacheContent {
  readonly cacheContent: Required<Pick<PivotCacheJson, 'fields' | 'records'>> | null
  readonly message?: Message
}

export interface ItemName extends PivotValue {
  readonly name: string
}

export interface PivotFieldNames {
  readonly pivotFields: readonly {
    readonly id: string
    readonly name: string
    readonly suffix: string
  }[]
  readonly dataFields: readonly { readonly id: string; readonly name: string }[]
}

/** Items of fields, as somebody has selected them */
export type SelectedItems = readonly (readonly [fieldId: string, item: PivotValue])[]

export interface GroupChanges {
  readonly fieldId: string
  readonly changes: readonly (readonly [item: PivotValue, group: PivotValue | null])[]
}

export interface NewGroupChanges extends GroupChanges {
  readonly childFieldId: string
}

/** The sheet of the records behind a value, ready to be created */
export interface DetailContent {
  readonly titleItems: readonly { readonly fc: string; readonly value: PivotValue['value'] }[]
  readonly content: { readonly ws: string; readonly style: string }
}

/** What edits of pivot tables ask before they build their records */
export interface PivotBridge {
  getPivotCache(cacheId: string): Promise<PivotCacheJson | null>
  getPivotCacheSource(cacheId: string): Promise<PivotSource | null>
  getPivotTable(tableId: string): Promise<PivotTableJson | null>
  /** Keeps the groups of the cache that it takes the place of. */
  calcPivotCacheContent(
    sheetId: string,
    range: Readonly<Corners>,
    cacheId?: string | null,
  ): Promise<CacheContent>
  /** Keeps the looks of the table. */
  calcPivotTableContent(
    fields: readonly CacheFieldJson[],
    sourceFrom: Readonly<Corners['from']>,
    tableId?: string | null,
  ): Promise<PivotTableContent>
  calcPivotTableNewResult(
    tableId: string | null,
    records: readonly CommandRecord[],
  ): Promise<PredictedResult | null>
  checkPivotTableRanges(
    tableId: string | null,
    sheetId: string,
    oldRanges: readonly SheetRange[],
    newRanges: readonly SheetRange[],
  ): Promise<readonly Message[]>
  checkProtectedRanges(sheetId: string, ranges: readonly SheetRange[]): Promise<readonly Message[]>
  checkPivotTableCommands(records: readonly CommandRecord[]): Promise<readonly Message[]>
  getTableDetailContent(tableId: string, row: number, col: number): Promise<DetailContent | null>
  checkPivotTableConvertMessages(tableId: string): Promise<readonly Message[]>
  convertIncompatiblePivotTable(
    tableId: string,
  ): Promise<{ readonly table: PivotTableJson; readonly cache: PivotCacheJson } | null>
  getPivotFieldItemNames(
    tableId: string,
    fieldId: string,
    sorted?: boolean,
  ): Promise<readonly ItemName[]>
  getPivotFieldNames(tableId: string): Promise<PivotFieldNames>
  /** How many fields may still join the rows or columns; infinite over little data */
  getPivotFieldRemainCount(tableId: string): Promise<number>
  getManualGroupChanges(tableId: string, items: SelectedItems): Promise<NewGroupChanges | null>
  getManualUngroupChanges(
    tableId: string,
    items: SelectedItems,
  ): Promise<readonly GroupChanges[] | null>
}
