import { Message } from '../../../model/workbook/message.ts'
import type {
  PivotAttrChanges,
  PivotFilter,
  PivotItemChanges,
  PivotSorting,
  PivotValue,
} from '../../../pivot/pivot-json.ts'
import { listValues } from '../../../pivot/shown/shown-field.ts'
import type { PivotItemAttr } from '../../../pivot/table/pivot-field.ts'
import { manualSorting } from '../../../pivot/table/pivot-field.ts'
import { pivotValueText, toPivotValue } from '../../../pivot/values/pivot-value.ts'
import type { SelectedItems } from '../../bridge/pivot-bridge.ts'
import {
  groupPivotFieldItemsCommand,
  setPivotDataFieldAttrCommand,
  setPivotFieldAttrCommand,
  setPivotFieldDatetimeGroupCommand,
  setPivotFieldItemAttrCommand,
  setPivotFieldNumberGroupCommand,
  ungroupPivotFieldItemsCommand,
} from '../../commands/pivot-commands.ts'
import type { EditContext } from '../edit-context.ts'
import type { Records } from '../records.ts'
import { demand } from '../refusal.ts'
import { asTableChange, buildTableChange, demandTable } from './guard-records.ts'

/**
 * Filters a field as somebody has chosen in a menu: by a list of the names that stay, or by a condition. A condition
 * first shows all items that were hidden by name.
 */
export async function buildFieldFilter(
  context: EditContext,
  tableId: string,
  fieldId: string,
  filter: PivotFilter | null,
): Promise<Records> {
  if (filter?.type !== 'value') {
    return buildVisibleItems(context, tableId, fieldId, filter, () => true)
  }
  const names = new Set(filter.value)
  const items = await context.dataBridge.getPivotFieldItemNames(tableId, fieldId)
  // For empty cells a menu may list the empty text, or the name that the items of the field have, such as "(Blank)".
  const blank = items.find(({ type }) => type === 'missing')?.name
  return buildVisibleItems(context, tableId, fieldId, filter, ({ type }, name) => {
    return names.has(name) || (type === 'missing' && names.has(blank))
  })
}

/** Hides and shows items. Of the filter only a condition is stored: chosen items are known by what is hidden. */
export async function buildVisibleItems(
  context: EditContext,
  tableId: string,
  fieldId: string,
  filter: PivotFilter | null,
  isVisible: (item: PivotValue, name: string) => boolean,
): Promise<Records> {
  const table = await demandTable(context, tableId)
  const cache = await context.dataBridge.getPivotCache(table.cacheId)
  const field = table.pivotFields?.find(({ id }) => id === fieldId)
  const column = cache?.fields?.find(({ id }) => id === fieldId)
  demand(field && column)
  const values = listValues(column)
  const changes = (field.items ?? []).flatMap(({ sharedIndex, caption, hidden = false }) => {
    const value = values[sharedIndex]
    if (!value) return []
    const item = toPivotValue(value)
    const willHide = !isVisible(item, caption ?? pivotValueText(item))
    return willHide === hidden ? [] : [[item, willHide] as const]
  })
  const condition = filter?.type === 'text' || filter?.type === 'custom' ? filter : null
  return buildTableChange(context, table, [
    ...(changes.length > 0
      ? [setPivotFieldItemAttrCommand(tableId, fieldId, 'hidden', changes)]
      : []),
    ...(field.filter || condition
      ? [setPivotFieldAttrCommand(tableId, fieldId, [['filter', condition]])]
      : []),
  ])
}

/** Sorting also changes the order of the items. A record of its own says how, so that it can be undone. */
export async function buildFieldAttr(
  context: EditContext,
  tableId: string,
  fieldId: string,
  changes: PivotAttrChanges,
): Promise<Records> {
  const table = await demandTable(context, tableId)
  const attrs = setPivotFieldAttrCommand(tableId, fieldId, changes)
  const sorting = changes.find(([key]) => key === 'sorting')?.[1] as PivotSorting | undefined
  if (!sorting) return buildTableChange(context, table, [attrs])
  const { type } = sorting
  const items = await context.dataBridge.getPivotFieldItemNames(tableId, fieldId, type)
  const order = items.map((item, place) => [toPivotValue(item), place] as const)
  const sorted = setPivotFieldItemAttrCommand(tableId, fieldId, 'order', order)
  return buildTableChange(context, table, [sorted, attrs])
}

/** Ordering or naming items by hand ends the sorting of their field, which would move them again. */
export async function buildItemAttr(
  context: EditContext,
  tableId: string,
  fieldId: string,
  attr: PivotItemAttr,
  changes: PivotItemChanges,
): Promise<Records> {
  const table = await demandTable(context, tableId)
  const change = setPivotFieldItemAttrCommand(tableId, fieldId, attr, changes)
  if (attr !== 'order' && attr !== 'caption') return buildTableChange(context, table, [change])
  const unsorted = setPivotFieldAttrCommand(tableId, fieldId, [['sorting', manualSorting]])
  return buildTableChange(context, table, [unsorted, change])
}

export const buildDataFieldAttr = asTableChange(setPivotDataFieldAttrCommand)
export const buildNumberGroups = asTableChange(setPivotFieldNumberGroupCommand)
export const buildDateGroups = asTableChange(setPivotFieldDatetimeGroupCommand)

export async function buildGroupedItems(
  context: EditContext,
  tableId: string,
  items: SelectedItems,
): Promise<Records> {
  const { dataBridge } = context
  const grouping = await dataBridge.getManualGroupChanges(tableId, items)
  demand(grouping, Message.PIVOT_TABLE_GROUP_FAIL)
  const { fieldId, childFieldId, changes } = grouping
  const table = await demandTable(context, tableId)
  const isKnown = table.pivotFields?.some(({ id }) => id === fieldId)
  const hasRoom = isKnown || (await dataBridge.getPivotFieldRemainCount(tableId)) > 0
  demand(hasRoom, Message.PIVOT_TABLE_TOO_MANY_FIELD)
  const group = { fieldId, childFieldIds: [childFieldId], changes, insertPosition: null }
  return buildTableChange(context, table, [groupPivotFieldItemsCommand(tableId, [group])])
}

export async function buildUngroupedItems(
  context: EditContext,
  tableId: string,
  items: SelectedItems,
): Promise<Records> {
  const changes = await context.dataBridge.getManualUngroupChanges(tableId, items)
  demand(changes && changes.length > 0)
  const table = await demandTable(context, tableId)
  return buildTableChange(context, table, [ungroupPivotFieldItemsCommand(tableId, changes)])
}
