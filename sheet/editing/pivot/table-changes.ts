/*
 * Carries out the records that change a single table. `changeTable` passes a record to the
 * function listed for its command in `tableChanges`, which changes the table in place and returns
 * the action that can undo it, or null for a refusal. Since the table changes in place, old values
 * must be read before the change, and new ones are mostly read back after it, because the table
 * may settle on something else than the record asked for. No cells are written here.
 */
import { applyDatetimePivotGrouping } from '../../pivot/grouping/apply-datetime-grouping.ts'
import {
  applyManualPivotGrouping,
  type ManualGroupChange,
} from '../../pivot/grouping/apply-manual-grouping.ts'
import { applyNumberPivotGrouping } from '../../pivot/grouping/apply-number-grouping.ts'
import type { PivotItemAttr } from '../../pivot/table/pivot-field.ts'
import type { PivotTable } from '../../pivot/table/pivot-table.ts'
import type { CommandName, CommandRecord } from '../commands/command-map.ts'
import { type Operations, runOperation } from '../execute/operations.ts'
import type { Action } from '../undo/action.ts'
import {
  GroupPivotFieldItemAction,
  InsertPivotDataFieldAction,
  MovePivotAxisFieldAction,
  MovePivotDataFieldAction,
  MovePivotTableAction,
  RemovePivotDataFieldAction,
  SetPivotDataFieldAttrAction,
  SetPivotFieldAttrAction,
  SetPivotFieldDatetimeGroupAction,
  SetPivotFieldItemAttrAction,
  SetPivotFieldNumberGroupAction,
  SetPivotTableCaptionAction,
  UngroupPivotFieldItemAction,
} from '../undo/pivot-actions.ts'
import { keepLooks } from './keep-looks.ts'

/**
 * Doesn't refuse: whether the new place is free and within the sheet is checked by `PivotTableSet`
 * once the whole command has run.
 */
function moveTable(
  table: PivotTable,
  { sheetId, coord }: CommandRecord<'move_pivot_table'>,
): Action {
  const { location } = table
  // Must be read before `moveTo`, which changes this same location.
  const old = [location.sheetId, location.coord] as const
  location.moveTo(sheetId, coord)
  return new MovePivotTableAction(table.id, ...old, location.sheetId, location.coord)
}

function setCaption(
  table: PivotTable,
  { key, value }: CommandRecord<'set_pivot_table_caption'>,
): Action | null {
  // The caption of the values can't be taken away, so an undo needs the text that stood for it.
  const old = (key === 'values' ? table.valuesField.name : table.captions[key]) ?? null
  // A missing value and null both mean no caption. Taking away a caption that isn't there thus
  // compares null with null and is refused as no change.
  const now = value ?? null
  if (old === now || !table.setCaption(key, value)) return null
  return new SetPivotTableCaptionAction(table.id, key, old, now)
}

function moveAxisField(
  table: PivotTable,
  record: CommandRecord<'move_pivot_axis_field'>,
): Action | null {
  const { fieldId, axis, position, coordShift, filterUpdate } = record
  // The place and the filter have to be read before the move, for the undo.
  const old = table.getFieldAxisInfo(fieldId)
  const oldFilter = table.getPivotFieldById(fieldId)?.filter ?? null
  // Missing parts of the shift count as 0: `{ row: 2 }` becomes row 2, col 0.
  const shift = { row: 0, col: 0, ...coordShift }
  const field = table.getPivotFieldById(fieldId)
  if (!field || !table.moveAxisField(fieldId, axis, position, shift)) return null
  // Undefined leaves the filter alone, while null clears it. Set after the move has succeeded, so
  // a refused move doesn't touch it.
  if (filterUpdate !== undefined) field.filter = filterUpdate
  const places = [old, table.getFieldAxisInfo(fieldId)] as const
  return new MovePivotAxisFieldAction(table.id, fieldId, ...places, shift, oldFilter, field.filter)
}

function insertDataField(
  table: PivotTable,
  { fieldId, position, json }: CommandRecord<'insert_pivot_data_field'>,
): Action | null {
  // A position of -1 is passed on as null. The action therefore asks the table for the index that
  // the field got, instead of repeating the record.
  const at = position === -1 ? null : position
  const added = table.addDataField(fieldId, at, json)
  return added && new InsertPivotDataFieldAction(table.id, added, table.getDataFieldIndex(added.id))
}

function moveDataField(
  table: PivotTable,
  { dataFieldId, position }: CommandRecord<'move_pivot_data_field'>,
): Action | null {
  // The old index can't be found any more once the field has moved.
  const old = table.getDataFieldIndex(dataFieldId)
  if (!table.moveDataField(dataFieldId, position)) return null
  return new MovePivotDataFieldAction(table.id, dataFieldId, old, position)
}

function removeDataField(
  table: PivotTable,
  { dataFieldId }: CommandRecord<'remove_pivot_data_field'>,
): Action | null {
  // The action keeps the removed field itself and its index, both of which are gone from the table
  // after the removal.
  const removed = table.getDataField(dataFieldId)
  const old = table.getDataFieldIndex(dataFieldId)
  if (!removed || !table.removeDataField(dataFieldId)) return null
  return new RemovePivotDataFieldAction(table.id, removed, old)
}

function setDataFieldAttr(
  table: PivotTable,
  { dataFieldId, changes }: CommandRecord<'set_pivot_data_field_attr'>,
): Action | null {
  const old = table.getDataField(dataFieldId)?.name
  // The name is taken out of the changes and compared separately, since another attribute may have
  // changed it too. Setting `autoName` and a name 'N2' over 'N1' gives the entry for `autoName`,
  // followed by 'name' from 'N1' to 'N2'.
  const others = table.setDataFieldAttr(dataFieldId, changes).filter(([key]) => key !== 'name')
  const now = table.getDataField(dataFieldId)?.name
  // Last: an undo of the aggregation renames the field, too, and not always to its former name.
  const done = old === now ? others : [...others, ['name', old, now] as const]
  return done.length > 0 ? new SetPivotDataFieldAttrAction(table.id, dataFieldId, done) : null
}

function setFieldAttr(
  table: PivotTable,
  { fieldId, changes }: CommandRecord<'set_pivot_field_attr'>,
): Action | null {
  // The action gets the changes that the table reports as done, not those of the record. None at
  // all is a refusal, which in a compound refuses the rest as well.
  const done = table.setFieldAttr(fieldId, changes)
  return done.length > 0 ? new SetPivotFieldAttrAction(table.id, fieldId, done) : null
}

/**
 * Four commands differ in the attribute alone, so it is fixed when `tableChanges` is built.
 */
const setItemAttr =
  (attr: PivotItemAttr) =>
  (
    table: PivotTable,
    { fieldId, changes }: CommandRecord<`set_pivot_field_item_${PivotItemAttr}`>,
  ): Action | null => {
    const done = table.setFieldItemAttr(fieldId, attr, changes)
    return done.length > 0 ? new SetPivotFieldItemAttrAction(table.id, fieldId, attr, done) : null
  }

const groupByHand =
  (mode: 'group' | 'ungroup') =>
  (
    table: PivotTable,
    { changes }: CommandRecord<'group_pivot_field_item' | 'ungroup_pivot_field_item'>,
  ): Action | null => {
    // Changes that can't be applied give null and drop out. If one of two fails, the action holds
    // the other; the record is refused when none is left.
    const done = changes.flatMap((change): ManualGroupChange | [] => {
      return applyManualPivotGrouping(mode, table, change) ?? []
    })
    if (done.length === 0) return null
    const GroupAction = mode === 'group' ? GroupPivotFieldItemAction : UngroupPivotFieldItemAction
    return new GroupAction(table.id, done)
  }

/** Replaces no field, as other groupings do, but only its items. The action keeps the old ones, so `keepLooks` has no part in it. */
function groupNumbers(
  table: PivotTable,
  { fieldId, changes, itemsInfo }: CommandRecord<'set_pivot_field_number_group'>,
): Action | null {
  const change = applyNumberPivotGrouping(table, fieldId, changes, itemsInfo)
  return change && new SetPivotFieldNumberGroupAction(change)
}

function groupDates(
  table: PivotTable,
  record: CommandRecord<'set_pivot_field_datetime_group'>,
): Action | null {
  const { fieldId, changes, positions = null, autoFold = false, itemsInfo = null } = record
  // What the record leaves out becomes null, or false for `autoFold`, so the grouping gets a
  // definite value for each option.
  const options = { positions, autoFold, items: itemsInfo }
  const change = applyDatetimePivotGrouping(table, fieldId, changes, options)
  return change && new SetPivotFieldDatetimeGroupAction(change)
}

/** The records that change one table */
const tableChanges: Operations<PivotTable, Action | null> = {
  move_pivot_table: moveTable,
  set_pivot_table_caption: setCaption,
  move_pivot_axis_field: moveAxisField,
  insert_pivot_data_field: insertDataField,
  move_pivot_data_field: moveDataField,
  remove_pivot_data_field: removeDataField,
  set_pivot_field_attr: setFieldAttr,
  set_pivot_data_field_attr: setDataFieldAttr,
  set_pivot_field_item_order: setItemAttr('order'),
  set_pivot_field_item_folded: setItemAttr('folded'),
  set_pivot_field_item_hidden: setItemAttr('hidden'),
  set_pivot_field_item_caption: setItemAttr('caption'),
  group_pivot_field_item: keepLooks(groupByHand('group')),
  ungroup_pivot_field_item: keepLooks(groupByHand('ungroup')),
  set_pivot_field_number_group: groupNumbers,
  set_pivot_field_datetime_group: keepLooks(groupDates),
}

/**
 * The inner type lets the compiler check the names, while the outer one accepts any string in
 * `has`. A new grouping command has to be added here as well as to `tableChanges`.
 */
const groupChanges: ReadonlySet<string> = new Set<CommandName>([
  'group_pivot_field_item',
  'ungroup_pivot_field_item',
  'set_pivot_field_number_group',
  'set_pivot_field_datetime_group',
])

/** Groups belong to the data, not to the table alone. */
export function changesGroups({ cmd }: CommandRecord): boolean {
  return groupChanges.has(cmd)
}

/**
 * Changes a copy of a table as a record says. Null is a refusal: the copy may be half changed then and must
 * be dropped.
 */
export function changeTable(table: PivotTable, record: CommandRecord): Action | null {
  // An operation without a result counts as a refusal too.
  return runOperation(tableChanges, table, record) ?? null
}
