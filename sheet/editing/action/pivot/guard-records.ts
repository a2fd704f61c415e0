import { getPivotLocationRanges } from '../../../model/control/sheet/pivot-overlaps.ts'
import { Message } from '../../../model/workbook/message.ts'
import type { UIBridge } from '../../../model/workbook/ui-bridge.ts'
import type { PivotTableJson } from '../../../pivot/pivot-json.ts'
import { subtractRanges } from '../../../range/range-sets.ts'
import type { SheetRange } from '../../../range/sheet-range.ts'
import {
  createClearRangeDataCommand,
  createClearRangeRelatedCommand,
} from '../../commands/cell-commands.ts'
import type { CommandRecord } from '../../commands/command-record.ts'
import { createPivotCompoundCommand } from '../../commands/pivot-commands.ts'
import type { EditContext } from '../edit-context.ts'
import { createMissingLines } from '../missing-lines.ts'
import type { Records } from '../records.ts'
import { demand } from '../refusal.ts'

/** Where a table stands before and after its change; both on the sheet that the change is for. */
export interface TableRanges {
  readonly oldRanges: readonly SheetRange[]
  readonly newRanges: readonly SheetRange[]
}

/** The most important first: only one is shown. */
const obstacles = [
  Message.PIVOT_TABLE_TOO_MANY_FIELD,
  Message.PIVOT_TABLE_TOO_MANY_ITEM,
  Message.PIVOT_TABLE_TOO_MANY_CELL,
  Message.PROTECTION_REJECT,
  Message.PIVOT_TABLE_BLOCK_BY_OTHER,
  Message.EXCEED_CELL_QUOTA,
]

const questions = [
  Message.PROTECTION_WARNING,
  Message.PIVOT_TABLE_OVERWRITE_CELL,
  Message.PIVOT_TABLE_CONVERT_TOO_MANY_RECORD,
  Message.PIVOT_TABLE_CONVERT_TOO_MANY_FIELD,
  Message.PIVOT_TABLE_CONVERT_TOO_MANY_ITEM,
  Message.PIVOT_TABLE_CONVERT_TOO_MANY_CELL,
]

/** Shows the person what stands in the way of a change. True if it can be made all the same, and the person agrees. */
export async function askAboutTable(
  uiBridge: UIBridge,
  messages: readonly Message[],
): Promise<boolean> {
  const obstacle = obstacles.find(one => messages.includes(one))
  if (obstacle !== undefined) {
    // The change stays impossible even if the alert can't be shown.
    await uiBridge.onAlert(obstacle).catch(() => {})
    return false
  }
  for (const question of questions) {
    if (!messages.includes(question)) continue
    const isAgreed = await uiBridge.onConfirm(question).catch(() => false)
    if (!isAgreed) return false
  }
  return true
}

/**
 * Tries the records on a copy of the table, and asks the person about what stands in its way, such as cells that it
 * would overwrite. Null where the records can't run, or the person doesn't want them to. `tableId` is null for a new table.
 */
export async function checkTableRecords(
  { dataBridge, uiBridge, workbook }: EditContext,
  tableId: string | null,
  sheetId: string,
  records: Records,
): Promise<TableRanges | null> {
  if (!workbook.hasSheet(sheetId)) return null
  const result = await dataBridge.calcPivotTableNewResult(tableId, records)
  if (!result) return null
  if (result.message !== undefined) {
    await askAboutTable(uiBridge, [result.message])
    return null
  }
  const newRanges = result.ranges
  const table = tableId === null ? null : await dataBridge.getPivotTable(tableId)
  const areas = table ? getPivotLocationRanges(table.location) : []
  const oldSheetId = table?.location.sheetId ?? sheetId
  // A table that comes from another sheet has no cells on this one yet.
  const oldRanges = oldSheetId === sheetId ? areas : []
  const user = await uiBridge.getUserInfo()
  const messages = [
    ...(await dataBridge.checkPivotTableRanges(tableId, sheetId, oldRanges, newRanges, user)),
    ...(oldSheetId === sheetId
      ? []
      : await dataBridge.checkProtectedRanges(oldSheetId, areas, user)),
  ]
  return (await askAboutTable(uiBridge, messages)) ? { oldRanges, newRanges } : null
}

/** The records, after those that make room for the table. Null where `checkTableRecords` refuses them. */
export async function guardTableRecords(
  context: EditContext,
  tableId: string | null,
  sheetId: string,
  records: Records,
): Promise<Records | null> {
  const ranges = await checkTableRecords(context, tableId, sheetId, records)
  if (!ranges) return null
  const taken = subtractRanges(ranges.newRanges, ranges.oldRanges)
  const clearMerge = true
  return [
    ...createMissingLines(context.workbook, sheetId, ranges.newRanges),
    ...taken.flatMap(range => [
      createClearRangeRelatedCommand(sheetId, range, clearMerge),
      createClearRangeDataCommand(sheetId, range, 'removeValue'),
    ]),
    ...records,
  ]
}

export async function demandTable(
  { dataBridge }: EditContext,
  tableId: string,
): Promise<PivotTableJson> {
  const table = await dataBridge.getPivotTable(tableId)
  demand(table)
  return table
}

/** Several records become one change of the table. Refuses what the table can't do, and a change without records. */
export async function buildTableChange(
  context: EditContext,
  { id, location }: PivotTableJson,
  records: Records,
  sheetId = location.sheetId,
): Promise<Records> {
  demand(records.length > 0)
  const change = records.length > 1 ? [createPivotCompoundCommand(records)] : records
  const guarded = await guardTableRecords(context, id, sheetId, change)
  demand(guarded)
  return guarded
}

/** For a change that is a single record: the function that creates it takes the arguments of the edit. */
export function asTableChange<Args extends readonly unknown[]>(
  create: (tableId: string, ...args: Args) => CommandRecord,
) {
  return (context: EditContext, tableId: string, ...args: Args): Promise<Records> =>
    buildPlainChange(context, tableId, create(tableId, ...args))
}

export async function buildPlainChange(
  context: EditContext,
  tableId: string,
  record: CommandRecord,
): Promise<Records> {
  return buildTableChange(context, await demandTable(context, tableId), [record])
}
