import type { Coord } from '../../model/range/coord.ts'
import type { CommandRecord } from './command-record.ts'

/* The table is named by its id, or by that in its JSON. */

type Changes = readonly (readonly [key: unknown, value: unknown])[]
type Shift = Readonly<Coord>

export type PivotItemAttr = 'order' | 'folded' | 'hidden' | 'caption'

export function createPivotCompoundCommand(actions: readonly CommandRecord[]): CommandRecord {
  return { cmd: 'pivot_compound', actions }
}

export function createPivotTableCommand(table: object, cache: object): CommandRecord {
  return { cmd: 'create_pivot_table', table, cache }
}

export function updatePivotTableCommand(table: object, cache: object): CommandRecord {
  return { cmd: 'update_pivot_table', table, cache }
}

export function deletePivotTableCommand(tableId: string): CommandRecord {
  return { cmd: 'delete_pivot_table', tableId }
}

export function movePivotTableCommand(
  tableId: string,
  sheetId: string,
  coord: Readonly<Coord>,
): CommandRecord {
  return { cmd: 'move_pivot_table', tableId, sheetId, coord }
}

export function setPivotTableCaptionCommand(
  tableId: string,
  key: string,
  value: unknown,
): CommandRecord {
  return { cmd: 'set_pivot_table_caption', tableId, key, value }
}

/** `axis` null takes the field off; `position` -1 is the end. */
export function movePivotAxisFieldCommand(
  tableId: string,
  fieldId: string,
  axis: string | null,
  position: number,
  coordShift?: Shift | null,
  filterUpdate?: unknown,
): CommandRecord {
  const place = { axis, position, coordShift, filterUpdate }
  return { cmd: 'move_pivot_axis_field', tableId, fieldId, ...place }
}

export function insertPivotDataFieldCommand(
  tableId: string,
  fieldId: string,
  position: number,
  json?: object,
): CommandRecord {
  return { cmd: 'insert_pivot_data_field', tableId, fieldId, position, json }
}

export function movePivotDataFieldCommand(
  tableId: string,
  dataFieldId: string,
  position: number,
): CommandRecord {
  return { cmd: 'move_pivot_data_field', tableId, dataFieldId, position }
}

export function removePivotDataFieldCommand(tableId: string, dataFieldId: string): CommandRecord {
  return { cmd: 'remove_pivot_data_field', tableId, dataFieldId }
}

export function setPivotFieldAttrCommand(
  tableId: string,
  fieldId: string,
  changes: Changes,
): CommandRecord {
  return { cmd: 'set_pivot_field_attr', tableId, fieldId, changes }
}

export function setPivotDataFieldAttrCommand(
  tableId: string,
  dataFieldId: string,
  changes: Changes,
): CommandRecord {
  return { cmd: 'set_pivot_data_field_attr', tableId, dataFieldId, changes }
}

export function setPivotFieldItemAttrCommand(
  tableId: string,
  fieldId: string,
  attr: PivotItemAttr,
  changes: Changes,
): CommandRecord {
  return { cmd: `set_pivot_field_item_${attr}`, tableId, fieldId, changes }
}

export function groupPivotFieldItemsCommand(
  tableId: string,
  changes: readonly object[],
): CommandRecord {
  return { cmd: 'group_pivot_field_item', tableId, changes }
}

export function ungroupPivotFieldItemsCommand(
  tableId: string,
  changes: readonly object[],
): CommandRecord {
  return { cmd: 'ungroup_pivot_field_item', tableId, changes }
}

export function setPivotFieldNumberGroupCommand(
  tableId: string,
  fieldId: string,
  changes: unknown,
  itemsInfo?: unknown,
): CommandRecord {
  return { cmd: 'set_pivot_field_number_group', tableId, fieldId, changes, itemsInfo }
}

export function setPivotFieldDatetimeGroupCommand(
  tableId: string,
  fieldId: string,
  changes: unknown,
  positions: unknown,
  autoFold = false,
  itemsInfo?: unknown,
): CommandRecord {
  const group = { changes, positions, autoFold, itemsInfo }
  return { cmd: 'set_pivot_field_datetime_group', tableId, fieldId, ...group }
}
