import { getPivotLocationRanges } from '../../../model/control/sheet/pivot-overlaps.ts'
import type { Message } from '../../../model/workbook/message.ts'
import type {
  PivotCacheJson,
  PivotCaptionKind,
  PivotSource,
  PivotTableJsons,
} from '../../../pivot/pivot-json.ts'
import { findTableCorner } from '../../../pivot/table/table-location.ts'
import { type Coord, offsetCoord, offsetRange } from '../../../range/coord.ts'
import { createId } from '../../../shared/create-id.ts'
import {
  createPivotTableCommand,
  deletePivotTableCommand,
  movePivotTableCommand,
  setPivotTableCaptionCommand,
  updatePivotTableCommand,
} from '../../commands/pivot-commands.ts'
import type { EditContext } from '../edit-context.ts'
import type { Records } from '../records.ts'
import { demand } from '../refusal.ts'
import { askAboutTable, buildTableChange, demandTable, guardTableRecords } from './guard-records.ts'

/** A new table over the source, without any field in its rows or columns yet */
export async function createTableJsons(
  { dataBridge }: EditContext,
  source: PivotSource,
  sheetId: string,
  coord: Readonly<Coord>,
): Promise<PivotTableJsons> {
  const { cacheContent, message } = await dataBridge.calcPivotCacheContent(
    source.sheetId,
    source.range,
  )
  demand(cacheContent, message)
  const { fields } = cacheContent
  const content = await dataBridge.calcPivotTableContent(fields, source.range.from)
  const cacheId = createId()
  const location = { sheetId, coord, range: null, pageRanges: [] }
  return {
    tableJson: { id: createId(), cacheId, location, styles: {}, ...content },
    cacheJson: { id: cacheId, source, ...cacheContent },
  }
}

/**
 * A copy for the sheet, moved by the offset and with ids of its own. It has no `rowItems` and `colItems`: the lines of a
 * table are worked out when it is created.
 */
export function copyTableJsons(
  { tableJson, cacheJson }: PivotTableJsons,
  sheetId: string,
  offset: Readonly<Coord>,
): PivotTableJsons {
  const cacheId = createId()
  const { coord, range, pageRanges = [], ...others } = tableJson.location
  const location = {
    ...others,
    sheetId,
    ...(coord && { coord: offsetCoord(coord, offset) }),
    range: range ? offsetRange(range, offset) : null,
    pageRanges: pageRanges.map(one => offsetRange(one, offset)),
  }
  const table = { ...tableJson, id: createId(), cacheId, location, rowItems: [], colItems: [] }
  return { tableJson: table, cacheJson: { ...cacheJson, id: cacheId } }
}

async function buildNewTable(
  context: EditContext,
  { tableJson, cacheJson }: PivotTableJsons,
): Promise<Records> {
  const record = createPivotTableCommand(tableJson, cacheJson)
  const records = await guardTableRecords(context, null, tableJson.location.sheetId, [record])
  demand(records)
  return records
}

export async function buildCreated(
  context: EditContext,
  source: PivotSource,
  sheetId: string,
  coord: Readonly<Coord>,
): Promise<Records> {
  return buildNewTable(context, await createTableJsons(context, source, sheetId, coord))
}

async function demandCache({ dataBridge }: EditContext, cacheId: string): Promise<PivotCacheJson> {
  const cache = await dataBridge.getPivotCache(cacheId)
  demand(cache)
  return cache
}

export async function buildCloned(
  context: EditContext,
  tableId: string,
  sheetId: string,
  wanted: Readonly<Coord>,
): Promise<Records> {
  const tableJson = await demandTable(context, tableId)
  const cacheJson = await demandCache(context, tableJson.cacheId)
  const old = findTableCorner(tableJson.location)
  // Its page fields stand above it, and need their rows.
  const top = Math.min(
    old.row,
    ...getPivotLocationRanges(tableJson.location).map(({ from }) => from.row),
  )
  const row = Math.max(wanted.row, old.row - top)
  const offset = { row: row - old.row, col: wanted.col - old.col }
  return buildNewTable(context, copyTableJsons({ tableJson, cacheJson }, sheetId, offset))
}

/** A table that is removed overwrites nothing, so only the protection of its cells is checked. */
export async function buildDeleted(context: EditContext, tableId: string): Promise<Records> {
  const { dataBridge, uiBridge } = context
  const table = await demandTable(context, tableId)
  const user = await uiBridge.getUserInfo()
  const { sheetId } = table.location
  const ranges = getPivotLocationRanges(table.location)
  const messages = await dataBridge.checkPivotTableRanges(tableId, sheetId, ranges, [], user)
  demand(await askAboutTable(uiBridge, messages))
  return [deletePivotTableCommand(tableId)]
}

/** Reads the source again, or another one. The table keeps what it has of the same fields. */
export async function buildReread(
  context: EditContext,
  tableId: string,
  newSource?: PivotSource,
): Promise<Records> {
  const { dataBridge } = context
  const table = await demandTable(context, tableId)
  const { id, source: oldSource } = await demandCache(context, table.cacheId)
  const source = newSource ?? oldSource
  demand(source)
  const { sheetId, range } = source
  const { cacheContent, message } = await dataBridge.calcPivotCacheContent(sheetId, range, id)
  demand(cacheContent, message)
  const { fields } = cacheContent
  const content = await dataBridge.calcPivotTableContent(fields, range.from, tableId)
  // The lines of the old data mustn't stay. They are worked out anew when the record runs.
  const updated = { ...table, rowItems: [], colItems: [], ...content }
  const record = updatePivotTableCommand(updated, { id, source, ...cacheContent })
  return buildTableChange(context, table, [record])
}

export async function buildMovedTable(
  context: EditContext,
  tableId: string,
  sheetId: string,
  coord: Readonly<Coord>,
): Promise<Records> {
  const table = await demandTable(context, tableId)
  const record = movePivotTableCommand(tableId, sheetId, coord)
  return buildTableChange(context, table, [record], sheetId)
}

/** Drops the settings that only stand in files, so that the table can be changed. */
export async function buildConverted(context: EditContext, tableId: string): Promise<Records> {
  const { dataBridge, uiBridge } = context
  const messages: readonly Message[] = await dataBridge.checkPivotTableConvertMessages(tableId)
  demand(await askAboutTable(uiBridge, messages))
  const converted = await dataBridge.convertIncompatiblePivotTable(tableId)
  demand(converted)
  const { table, cache } = converted
  return buildTableChange(context, table, [updatePivotTableCommand(table, cache)])
}

/** A caption moves no cells, so only their protection is checked. */
export async function buildCaption(
  context: EditContext,
  tableId: string,
  kind: PivotCaptionKind,
  text: string | null,
): Promise<Records> {
  const table = await demandTable(context, tableId)
  await context.demandRanges(table.location.sheetId, getPivotLocationRanges(table.location))
  return [setPivotTableCaptionCommand(tableId, kind, text)]
}
