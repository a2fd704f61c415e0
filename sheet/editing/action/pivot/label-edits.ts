import { escapeRegExp } from 'es-toolkit'
import { Message } from '../../../model/workbook/message.ts'
import { type PivotAxisName, type PivotValue, VALUES_FIELD_ID } from '../../../pivot/pivot-json.ts'
import { pivotValuesEqual, toPivotValue } from '../../../pivot/values/pivot-value.ts'
import { setPivotDataFieldAttrCommand } from '../../commands/pivot-commands.ts'
import type { EditContext } from '../edit-context.ts'
import type { Records } from '../records.ts'
import { demand, refuse } from '../refusal.ts'
import { buildMovedDataField, buildMovedField } from './axis-edits.ts'
import { buildPlainChange, demandTable } from './guard-records.ts'
import { buildFieldAttr, buildItemAttr, buildVisibleItems } from './item-edits.ts'
import { buildCaption } from './table-edits.ts'

/*
 * What is typed into the labels of a table renames what they stand for. But if another field or item has that name
 * already, it moves to the label's place instead.
 */

const isSameName = (a: string, b: string) => a.toLowerCase() === b.toLowerCase()

/** The item that the label names, if it names one */
export type LabelItem = PivotValue | null | undefined

export async function buildItemLabel(
  context: EditContext,
  tableId: string,
  fieldId: string,
  item: LabelItem,
  text: string,
): Promise<Records> {
  demand(fieldId && item)
  demand(text, Message.PIVOT_TABLE_NULL_NAME)
  const names = await context.dataBridge.getPivotFieldItemNames(tableId, fieldId)
  const named = names.find(({ name }) => isSameName(name, text))
  if (!named || pivotValuesEqual(named, item)) {
    return buildItemAttr(context, tableId, fieldId, 'caption', [[item, text]])
  }
  const place = names.findIndex(one => pivotValuesEqual(one, item))
  demand(place >= 0)
  return buildItemAttr(context, tableId, fieldId, 'order', [[toPivotValue(named), place]])
}

/** `isValues`: the label stands for all data fields. Its text is a caption of the table, not the name of a field. */
export async function buildFieldLabel(
  context: EditContext,
  tableId: string,
  fieldId: string,
  axis: PivotAxisName | null,
  text: string,
  isValues = false,
): Promise<Records> {
  demand(fieldId)
  demand(text, Message.PIVOT_TABLE_NULL_NAME)
  const { pivotFields, dataFields } = await context.dataBridge.getPivotFieldNames(tableId)
  const isTaken = dataFields.some(({ name }) => isSameName(name, text))
  demand(!isTaken, Message.PIVOT_TABLE_FIELD_NAME_EXIST)
  const other = pivotFields.find(({ id, name }) => id !== fieldId && isSameName(name, text))
  if (other) {
    const { fields } = await demandTable(context, tableId)
    demand(axis)
    const place = fields?.[axis]?.findIndex(entry => entry.fieldId === fieldId) ?? -1
    demand(isValues || place >= 0)
    // Data fields have a label of their own only where no other field stands on the axis, so the place is the first.
    return buildMovedField(context, tableId, other.id, axis, isValues ? 0 : place)
  }
  if (isValues) return buildCaption(context, tableId, 'values', text)
  // A field without a suffix uses it, too: one that it gets later, by a grouping, then shows.
  const suffix = pivotFields.find(({ id }) => id === fieldId)?.suffix ?? ''
  const length = text.length - suffix.length
  const useSuffix = length > 0 && isSameName(text.slice(length), suffix)
  const name = useSuffix ? text.slice(0, length) : text
  return buildFieldAttr(context, tableId, fieldId, [
    ['name', name],
    ['useSuffix', useSuffix],
  ])
}

/** Renames a data field. Where `dataFieldId` is `VALUES_FIELD_ID`, which stands for all of them, the item names it. */
export async function buildDataFieldLabel(
  context: EditContext,
  tableId: string,
  dataFieldId: string,
  item: LabelItem,
  text: string,
): Promise<Records> {
  const isValues = dataFieldId === VALUES_FIELD_ID
  demand(dataFieldId && (item || !isValues))
  demand(text, Message.PIVOT_TABLE_NULL_NAME)
  const { pivotFields, dataFields } = await context.dataBridge.getPivotFieldNames(tableId)
  const isTaken = pivotFields.some(({ name }) => isSameName(name, text))
  demand(!isTaken, Message.PIVOT_TABLE_FIELD_NAME_EXIST)
  const place = dataFields.findIndex(({ id, name }) =>
    isValues ? name === item?.value : id === dataFieldId,
  )
  const meant = dataFields[place]
  demand(meant)
  const named = dataFields.find(({ name }) => isSameName(name, text))
  if (named && named !== meant) return buildMovedDataField(context, tableId, named.id, place)
  const renamed = setPivotDataFieldAttrCommand(tableId, meant.id, [
    ['name', text],
    ['autoName', false],
  ])
  return buildPlainChange(context, tableId, renamed)
}

/** Typing into the cell beside a page field chooses the item that the field lets through, or renames it. */
export async function buildFilterLabel(
  context: EditContext,
  tableId: string,
  fieldId: string,
  item: LabelItem,
  text: string,
): Promise<Records> {
  demand(fieldId)
  demand(text, Message.PIVOT_TABLE_NULL_NAME)
  const names = await context.dataBridge.getPivotFieldItemNames(tableId, fieldId)
  const named = names.find(({ name }) => isSameName(name, text))
  if (named && !(item && pivotValuesEqual(named, item))) {
    return buildVisibleItems(context, tableId, fieldId, null, one => pivotValuesEqual(one, named))
  }
  const shown = item && names.find(one => pivotValuesEqual(one, item))
  if (!shown) {
    await context.uiBridge.onAlert(Message.PIVOT_TABLE_NOT_AN_ITEM, [text])
    return refuse()
  }
  await context.confirm(Message.PIVOT_TABLE_RENAME_ITEM, [shown.name, text])
  return buildItemAttr(context, tableId, fieldId, 'caption', [[item, text]])
}

/** One caption serves all subtotals of a field: a placeholder replaces the name of the item in the text. */
export async function buildSubtotalLabel(
  context: EditContext,
  tableId: string,
  fieldId: string,
  item: LabelItem,
  text: string,
): Promise<Records> {
  demand(fieldId && item)
  demand(text, Message.PIVOT_TABLE_NULL_NAME)
  const names = await context.dataBridge.getPivotFieldItemNames(tableId, fieldId)
  const name = names.find(one => pivotValuesEqual(one, item))?.name
  demand(name)
  const caption = text.replace(matchWholeWord(name), '{0}')
  return buildFieldAttr(context, tableId, fieldId, [['subtotalCaption', caption]])
}

function matchWholeWord(name: string): RegExp {
  const start = /^\w/.test(name) ? '\\b' : ''
  const end = /\w$/.test(name) ? '\\b' : ''
  return new RegExp(`${start}${escapeRegExp(name)}${end}`, 'g')
}

/** Unlike the captions of the row and column headers, that of the grand total can't be empty. */
export async function buildGrandTotalLabel(
  context: EditContext,
  tableId: string,
  text: string,
): Promise<Records> {
  demand(text, Message.PIVOT_TABLE_NULL_NAME)
  return buildCaption(context, tableId, 'grandTotal', text)
}

export const buildColHeaderLabel = (context: EditContext, tableId: string, text: string) =>
  buildCaption(context, tableId, 'colHeader', text)

export const buildRowHeaderLabel = (context: EditContext, tableId: string, text: string) =>
  buildCaption(context, tableId, 'rowHeader', text)
