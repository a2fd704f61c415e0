/*
 * Builds the records for changes to pivot tables. The return types name the command, so a caller
 * gets the record of that one command and not a general one. Ids are not looked up or checked
 * here. Objects and lists are put into the record without a copy, so a caller who changes them
 * afterwards changes the record too.
 */
import type { DatetimeGrouping } from '../../pivot/cache/datetime-grouping.ts'
import type { LevelItems } from '../../pivot/grouping/apply-datetime-grouping.ts'
import type { ManualGrouping } from '../../pivot/grouping/apply-manual-grouping.ts'
import type { GroupItems } from '../../pivot/grouping/grouped-items.ts'
import type { LevelPositions } from '../../pivot/grouping/level-placing.ts'
import type {
  DataFieldJson,
  PivotAttrChanges,
  PivotCacheJson,
  PivotCaptionKind,
  PivotFilter,
  PivotItemChanges,
  PivotTableJson,
  RangeGrouping,
} from '../../pivot/pivot-json.ts'
import type { PlaceAxis } from '../../pivot/table/field-layout.ts'
import type { PivotItemAttr } from '../../pivot/table/pivot-field.ts'
import type { Coord } from '../../range/coord.ts'
import type { CommandRecord } from './command-map.ts'

/**
 * Puts several records into one, in the order of the list. The array itself is kept: what is
 * pushed to it later is in the record as well.
 */
export function createPivotCompoundCommand(
  actions: readonly CommandRecord[],
): CommandRecord<'pivot_compound'> {
  return { cmd: 'pivot_compound', actions }
}

export function createPivotTableCommand(
  table: PivotTableJson,
  cache: PivotCacheJson,
): CommandRecord<'create_pivot_table'> {
  return { cmd: 'create_pivot_table', table, cache }
}

/**
 * Takes the whole table and the whole cache, just as creation does, and not the differences.
 */
export function updatePivotTableCommand(
  table: PivotTableJson,
  cache: PivotCacheJson,
): CommandRecord<'update_pivot_table'> {
  return { cmd: 'update_pivot_table', table, cache }
}

export function deletePivotTableCommand(tableId: string): CommandRecord<'delete_pivot_table'> {
  return { cmd: 'delete_pivot_table', tableId }
}

export function movePivotTableCommand(
  tableId: string,
  sheetId: string,
  coord: Readonly<Coord>,
): CommandRecord<'move_pivot_table'> {
  return { cmd: 'move_pivot_table', tableId, sheetId, coord }
}

export function setPivotTableCaptionCommand(
  tableId: string,
  key: PivotCaptionKind,
  value: string | null,
): CommandRecord<'set_pivot_table_caption'> {
  return { cmd: 'set_pivot_table_caption', tableId, key, value }
}

/** `axis` null takes the field off; `position` -1 is the end. */
export function movePivotAxisFieldCommand(
  tableId: string,
  fieldId: string,
  axis: PlaceAxis | null,
  position: number,
  coordShift?: Readonly<Coord> | null,
  filterUpdate?: PivotFilter | null,
): CommandRecord<'move_pivot_axis_field'> {
  // The two optional parts keep their names in the record even when they are undefined. JSON drops
  // undefined but keeps null, so after sending, "not given" and "given as null" can still be told
  // apart.
  const place = { axis, position, coordShift, filterUpdate }
  return { cmd: 'move_pivot_axis_field', tableId, fieldId, ...place }
}

/**
 * `json` may hold just some of a data field's properties, such as { aggregation: 'sum' }. The rest
 * is not filled in here.
 */
export function insertPivotDataFieldCommand(
  tableId: string,
  fieldId: string,
  position: number,
  json?: Partial<DataFieldJson>,
): CommandRecord<'insert_pivot_data_field'> {
  return { cmd: 'insert_pivot_data_field', tableId, fieldId, position, json }
}

/**
 * From here on a data field goes by its `dataFieldId`, not by the `fieldId` that its insertion
 * took. The two are both strings, so the compiler does not notice when they are mixed up.
 */
export function movePivotDataFieldCommand(
  tableId: string,
  dataFieldId: string,
  position: number,
): CommandRecord<'move_pivot_data_field'> {
  return { cmd: 'move_pivot_data_field', tableId, dataFieldId, position }
}

export function removePivotDataFieldCommand(
  tableId: string,
  dataFieldId: string,
): CommandRecord<'remove_pivot_data_field'> {
  return { cmd: 'remove_pivot_data_field', tableId, dataFieldId }
}

export function setPivotFieldAttrCommand(
  tableId: string,
  fieldId: string,
  changes: PivotAttrChanges,
): CommandRecord<'set_pivot_field_attr'> {
  return { cmd: 'set_pivot_field_attr', tableId, fieldId, changes }
}

/**
 * The changes have the same type as those of `setPivotFieldAttrCommand`; the command's name and
 * the kind of id make the difference.
 */
export function setPivotDataFieldAttrCommand(
  tableId: string,
  dataFieldId: string,
  changes: PivotAttrChanges,
): CommandRecord<'set_pivot_data_field_attr'> {
  return { cmd: 'set_pivot_data_field_attr', tableId, dataFieldId, changes }
}

/**
 * The attribute becomes part of the command's name and is not a field of the record. The template
 * type follows `PivotItemAttr`, so a value added there also adds a command name.
 */
export function setPivotFieldItemAttrCommand(
  tableId: string,
  fieldId: string,
  attr: PivotItemAttr,
  changes: PivotItemChanges,
): CommandRecord<`set_pivot_field_item_${PivotItemAttr}`> {
  return { cmd: `set_pivot_field_item_${attr}`, tableId, fieldId, changes }
}

/**
 * Takes a list of groupings for the table, with no field id beside it, unlike the number and
 * datetime commands below.
 */
export function groupPivotFieldItemsCommand(
  tableId: string,
  changes: readonly ManualGrouping[],
): CommandRecord<'group_pivot_field_item'> {
  return { cmd: 'group_pivot_field_item', tableId, changes }
}

export function ungroupPivotFieldItemsCommand(
  tableId: string,
  changes: readonly ManualGrouping[],
): CommandRecord<'ungroup_pivot_field_item'> {
  return { cmd: 'ungroup_pivot_field_item', tableId, changes }
}

/**
 * `changes` may be null but has to be given; null is handed on as it is, beside whatever
 * `itemsInfo` holds.
 */
export function setPivotFieldNumberGroupCommand(
  tableId: string,
  fieldId: string,
  changes: RangeGrouping | null,
  itemsInfo?: GroupItems,
): CommandRecord<'set_pivot_field_number_group'> {
  return { cmd: 'set_pivot_field_number_group', tableId, fieldId, changes, itemsInfo }
}

/**
 * `changes` and `positions` must be passed, if only as null. `autoFold` is false when left out, so
 * the record holds a definite boolean.
 */
export function setPivotFieldDatetimeGroupCommand(
  tableId: string,
  fieldId: string,
  changes: Partial<DatetimeGrouping> | null,
  positions: LevelPositions | null,
  autoFold = false,
  itemsInfo?: LevelItems | null,
): CommandRecord<'set_pivot_field_datetime_group'> {
  const group = { changes, positions, autoFold, itemsInfo }
  return { cmd: 'set_pivot_field_datetime_group', tableId, fieldId, ...group }
}
