import { Message } from '../../../model/workbook/message.ts'
import {
  type DataFieldJson,
  type PivotAxisName,
  type PivotTableJson,
  VALUES_FIELD_ID,
} from '../../../pivot/pivot-json.ts'
import type { PivotLineAxis } from '../../../pivot/shown/shown-axis.ts'
import type { PlaceAxis } from '../../../pivot/table/field-layout.ts'
import type { CommandRecord } from '../../commands/command-record.ts'
import {
  insertPivotDataFieldCommand,
  movePivotAxisFieldCommand,
  movePivotDataFieldCommand,
  removePivotDataFieldCommand,
  setPivotFieldDatetimeGroupCommand,
} from '../../commands/pivot-commands.ts'
import type { EditContext } from '../edit-context.ts'
import type { Records } from '../records.ts'
import { demand } from '../refusal.ts'
import { findDateLevels, toDatetimeGrouping } from './date-levels.ts'
import { asTableChange, buildTableChange, demandTable } from './guard-records.ts'

/** Where a field is to stand in the rows or columns */
interface LineTarget {
  readonly axis: PivotLineAxis
  readonly position: number
}

const isLineAxis = (axis: PivotAxisName | null | undefined): axis is PivotLineAxis =>
  axis === 'row' || axis === 'col'

function findDataField({ fields }: PivotTableJson, id: string): DataFieldJson {
  const found = fields?.data?.find(field => field.id === id)
  demand(found)
  return found
}

/** Takes the field off its axis. Empty where it is on none, since a record that changes nothing is refused. */
function takeOffAxis({ id, fields = {} }: PivotTableJson, fieldId: string): CommandRecord[] {
  const { row = [], col = [], page = [] } = fields
  const stands = [...row, ...col, ...page].some(entry => entry.fieldId === fieldId)
  return stands ? [movePivotAxisFieldCommand(id, fieldId, null, -1)] : []
}

export async function buildMovedField(
  context: EditContext,
  tableId: string,
  fieldId: string,
  axis: PivotAxisName | null,
  position: number,
): Promise<Records> {
  const table = await demandTable(context, tableId)
  const field = table.pivotFields?.find(({ id }) => id === fieldId)
  // Only the rows and columns have a limit, and a field that changes between them is counted already.
  const isNew = isLineAxis(axis) && field !== undefined && !isLineAxis(field.axis)
  const room = isNew
    ? await context.dataBridge.getPivotFieldRemainCount(tableId)
    : Number.POSITIVE_INFINITY
  demand(room > 0, Message.PIVOT_TABLE_TOO_MANY_FIELD)
  if (axis === 'data') {
    const added = insertPivotDataFieldCommand(tableId, fieldId, position)
    return buildTableChange(context, table, [...takeOffAxis(table, fieldId), added])
  }
  const move = movePivotAxisFieldCommand(tableId, fieldId, axis, axis === null ? -1 : position)
  const isUnused = isNew && !field.axis
  const groups = isUnused ? await groupDates(context, table, fieldId, { axis, position }, room) : []
  return buildTableChange(context, table, [move, ...groups])
}

/** Groups the dates of a field that wasn't used before: many of them are hard to read day by day. */
async function groupDates(
  { dataBridge }: EditContext,
  { id, cacheId, fields }: PivotTableJson,
  fieldId: string,
  target: LineTarget,
  room: number,
): Promise<CommandRecord[]> {
  const cache = await dataBridge.getPivotCache(cacheId)
  const column = cache?.fields?.find(field => field.id === fieldId)
  const levels = column ? findDateLevels(column, room) : []
  if (levels.length === 0) return []
  // Folded groups hide the fields behind them, so they only begin folded where no field follows.
  const isLast = target.position === (fields?.[target.axis]?.length ?? 0)
  const positions = { default: target }
  const grouping = toDatetimeGrouping(levels)
  return [setPivotFieldDatetimeGroupCommand(id, fieldId, grouping, positions, isLast)]
}

/** Takes the field off the table, wherever it is used. */
export async function buildUnusedField(
  context: EditContext,
  tableId: string,
  fieldId: string,
): Promise<Records> {
  const table = await demandTable(context, tableId)
  demand(table.pivotFields?.some(({ id }) => id === fieldId))
  const summaries = (table.fields?.data ?? []).filter(field => field.fieldId === fieldId)
  return buildTableChange(context, table, [
    ...takeOffAxis(table, fieldId),
    ...summaries.map(({ id }) => removePivotDataFieldCommand(tableId, id)),
  ])
}

/** Moves the entry that stands for all data fields to the rows or columns. A table has it from two data fields on. */
export async function buildValuesAxis(
  context: EditContext,
  tableId: string,
  axis: PivotLineAxis,
): Promise<Records> {
  const table = await demandTable(context, tableId)
  demand((table.fields?.data ?? []).length > 1)
  const move = movePivotAxisFieldCommand(tableId, VALUES_FIELD_ID, axis, -1)
  return buildTableChange(context, table, [move])
}

export const buildNewDataField = asTableChange(insertPivotDataFieldCommand)
export const buildNoDataField = asTableChange(removePivotDataFieldCommand)

/**
 * Without an axis, the data field moves to another place among the data fields. Otherwise it is removed, and the field
 * that it summarised goes to the axis, or off the table for null.
 */
export async function buildMovedDataField(
  context: EditContext,
  tableId: string,
  dataFieldId: string,
  position: number,
  axis?: PlaceAxis | null,
): Promise<Records> {
  const table = await demandTable(context, tableId)
  const { fieldId } = findDataField(table, dataFieldId)
  if (axis === undefined) {
    const move = movePivotDataFieldCommand(tableId, dataFieldId, position)
    return buildTableChange(context, table, [move])
  }
  const placed =
    axis === null
      ? takeOffAxis(table, fieldId)
      : [movePivotAxisFieldCommand(tableId, fieldId, axis, position)]
  const removed = removePivotDataFieldCommand(tableId, dataFieldId)
  return buildTableChange(context, table, [removed, ...placed])
}
