import { ProtectionResult } from '../../model/control/protection/protection-result.ts'
import {
  classifyPivotTablesByOverlap,
  getPivotLocationRanges,
  getPivotOverlapKind,
  OverlapType,
} from '../../model/control/sheet/pivot-overlaps.ts'
import type { UserInfo } from '../../model/workbook/access.ts'
import type { PivotEntry } from '../../model/workbook/features.ts'
import { Message } from '../../model/workbook/message.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import type { PlacedRef } from '../../syntax/references.ts'
import type { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import type { LineInfo } from '../bridge/line-queries.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { demand, refuse } from './refusal.ts'

/** What editing needs of the app's user interface, beyond what a viewer needs */
export interface EditingUIBridge extends UIBridge {
  getUserInfo(): UserInfo | Promise<UserInfo>
  onMessage(message: Message, details?: readonly unknown[]): unknown
}

export interface EditableSheet {
  readonly id: string
  readonly rowCount: number
  readonly colCount: number
}

/**
 * What an edit asks of the workbook and of the person before its records are built. What begins with "demand" refuses
 * the edit unless the answer allows it.
 */
export class EditContext {
  readonly dataBridge: EditingDataBridge
  readonly uiBridge: EditingUIBridge

  constructor(dataBridge: EditingDataBridge, uiBridge: EditingUIBridge) {
    this.dataBridge = dataBridge
    this.uiBridge = uiBridge
  }

  get workbook(): Workbook {
    return this.dataBridge.getWorkbook()
  }

  async demandSheet(id: string): Promise<EditableSheet> {
    demand(this.workbook.hasSheet(id))
    return { id, ...(await this.dataBridge.getSheetDimension(id)) }
  }

  getLineInfo(id: string, axis: Axis): Promise<readonly LineInfo[]> {
    return axis === 'row' ? this.dataBridge.getRowInfo(id) : this.dataBridge.getColInfo(id)
  }

  /** Unlike a question about protection, one that fails isn't taken for a no: the edit fails with it, as apps expect. */
  async confirm(message: Message, details?: readonly unknown[]): Promise<void> {
    demand(await this.uiBridge.onConfirm(message, details))
  }

  /** Shows at most one alert, or one question, for all the results. */
  async confirmProtection(results: readonly ProtectionResult[]): Promise<boolean> {
    if (results.includes(ProtectionResult.REJECT)) {
      await this.uiBridge.onAlert(Message.PROTECTION_REJECT)
      return false
    }
    if (!results.includes(ProtectionResult.WARNING)) return true
    // A question that fails counts as refused.
    return this.uiBridge.onConfirm(Message.PROTECTION_WARNING).catch(() => false)
  }

  async demandAllowed(results: readonly ProtectionResult[]): Promise<void> {
    demand(await this.confirmProtection(results))
  }

  async checkRanges(id: string, ranges: readonly SheetRange[]): Promise<ProtectionResult> {
    const refs: PlacedRef[] = ranges.map(range => RangeAddress.createFromOrliRange(range).toRange())
    return this.dataBridge.checkProtectRefRange(refs, id, await this.uiBridge.getUserInfo())
  }

  async demandRanges(id: string, ranges: readonly SheetRange[]): Promise<void> {
    await this.demandAllowed([await this.checkRanges(id, ranges)])
  }

  async demandCells(
    id: string,
    cells: readonly (readonly [row: number, col: number, ...unknown[]])[],
  ): Promise<void> {
    const places = cells.map(([row, col]) => ({ row, col }))
    const user = await this.uiBridge.getUserInfo()
    await this.demandAllowed([await this.dataBridge.checkProtectedCoords(id, places, user)])
  }

  async checkInsertable(id: string, axis: Axis, index: number): Promise<ProtectionResult> {
    const user = await this.uiBridge.getUserInfo()
    return this.dataBridge.checkProtectedInsertable(id, axis, index, user)
  }

  /** With `strict`, rules for parts of a sheet count too. */
  async checkSheets(ids: readonly string[], strict = false): Promise<ProtectionResult> {
    const user = await this.uiBridge.getUserInfo()
    return this.dataBridge.checkProtectedWorksheets(ids, strict, user)
  }

  async demandSheetRights(ids: readonly string[], strict = false): Promise<void> {
    await this.demandAllowed([await this.checkSheets(ids, strict)])
  }

  async checkRule(record: CommandRecord): Promise<ProtectionResult> {
    return this.dataBridge.validateRuleCommand(record, await this.uiBridge.getUserInfo())
  }

  /**
   * Refuses to touch some cells of a pivot table and not the others. Gives the tables that are touched as a whole.
   * Removed rows and columns take another `getOverlap` than ranges, `getLineOverlapKind`.
   */
  async demandNoPartOfPivot(
    id: string,
    ranges: readonly SheetRange[],
    reason: Message,
    getOverlap = getPivotOverlapKind,
  ): Promise<readonly PivotEntry[]> {
    const tables = await this.dataBridge.listPivotTableLocations(id)
    const { full, partial } = classifyPivotTablesByOverlap(ranges, tables, getOverlap)
    demand(partial.length === 0, reason)
    return full
  }

  /** Refuses to merge cells on both sides of the edge of frozen panes. */
  async demandMergeable(id: string, ranges: readonly SheetRange[]): Promise<void> {
    const reason = await this.dataBridge.checkMergeRangesError(id, ranges)
    if (reason !== null) refuse(reason)
  }

  /** Refuses ranges that would cut merged cells in two. */
  async demandNoPartOfMerged(id: string, ranges: readonly SheetRange[]): Promise<void> {
    const merged = await this.dataBridge.getMergedOverlap(id, ranges)
    const isWhole = (one: SheetRange) => ranges.some(range => range.includesRange(one))
    demand(merged.every(isWhole), Message.MERGE_PARTIAL)
  }

  async demandNoPivot(
    id: string,
    ranges: readonly SheetRange[],
    reason = Message.PIVOT_TABLE_MODIFY_PARTIAL,
  ): Promise<void> {
    const entries = await this.dataBridge.listPivotTableLocations(id)
    const isTouched = entries.some(
      entry => getPivotOverlapKind(entry.location, ranges) !== OverlapType.none,
    )
    demand(!isTouched, reason)
  }
}

/** All that the tables stand on */
export const listAreas = (tables: readonly PivotEntry[]) =>
  tables.flatMap(({ location }) => getPivotLocationRanges(location))
