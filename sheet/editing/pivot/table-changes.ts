import type { Coord } from '../../model/range/coord.ts'
import type { DatetimeGrouping, ManualGroupChanges } from '../../pivot/cache/pivot-cache.ts'
import {
  applyDatetimePivotGrouping,
  type LevelItems,
  type LevelPositions,
} from '../../pivot/grouping/apply-datetime-grouping.ts'
import {
  applyManualPivotGrouping,
  type GroupItems,
  type ManualGroupChange,
} from '../../pivot/grouping/apply-manual-grouping.ts'
import { applyNumberPivotGrouping } from '../../pivot/grouping/apply-number-grouping.ts'
import type {
  DataFieldJson,
  PivotFilter,
  PivotValue,
  RangeGrouping,
} from '../../pivot/pivot-json.ts'
import type { FieldPlace, PlaceAxis } from '../../pivot/table/field-layout.ts'
import type { ItemAttr, PivotTable } from '../../pivot/table/pivot-table.ts'
import type { CommandRecord } from '../commands/command-record.ts'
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
 * Changes a copy of a table as a record says. Null is a refusal: the copy may be half changed then and must
 * be dropped.
 */
export type TableChange = (table: PivotTable, record: never) => Action | null

type Pairs<Key = unknown> = readonly (readonly [key: Key, value: unknown])[]

interface MoveRecord {
  readonly sheetId: string
  readonly coord: Readonly<Coord>
}

function moveTable(table: PivotTable, { sheetId, coord }: MoveRecord): Action {
  const { location } = table
  const old = [location.sheetId, location.coord] as const
  location.moveTo(sheetId, coord)
  return new MovePivotTableAction(table.id, ...old, location.sheetId, location.coord)
}

type CaptionKind = Parameters<PivotTable['setCaption']>[0]

interface CaptionRecord {
  readonly key: CaptionKind
  readonly value: string | null | undefined
}

function setCaption(table: PivotTable, { key, value }: CaptionRecord): Action | null {
  // This one can't be taken away, so an undo needs the text that stood for it.
  const old = (key === 'values' ? table.valuesField.name : table.captions[key]) ?? null
  const now = value ?? null
  if (old === now || !table.setCaption(key, value)) return null
  return new SetPivotTableCaptionAction(table.id, key, old, now)
}

interface AxisFieldRecord {
  readonly fieldId: string
  readonly axis: PlaceAxis | null
  readonly position: number
  readonly coordShift?: Readonly<Coord> | null
  readonly filterUpdate?: PivotFilter | null
}

function moveAxisField(table: PivotTable, record: AxisFieldRecord): Action | null {
  const { fieldId, axis, position, coordShift, filterUpdate } = record
  const old = table.getFieldAxisInfo(fieldId)
  const oldFilter = table.getPivotFieldById(fieldId)?.filter ?? null
  const shift = table.moveAxisField(fieldId, axis, position, coordShift)
  const field = table.getPivotFieldById(fieldId)
  if (!shift || !field) return null
  if (filterUpdate !== undefined) field.filter = filterUpdate
  const places = [old, table.getFieldAxisInfo(fieldId)] as const
  return new MovePivotAxisFieldAction(table.id, fieldId, ...places, shift, oldFilter, field.filter)
}

interface NewDataFieldRecord {
  readonly fieldId: string
  readonly position?: number | null
  readonly json?: Partial<DataFieldJson>
}

function insertDataField(
  table: PivotTable,
  { fieldId, position, json }: NewDataFieldRecord,
): Action | null {
  const at = position === -1 ? null : position
  const added = table.addDataField(fieldId, at, json)
  return (
    added &&
    new InsertPivotDataFieldAction(table.id, { ...added }, table.getDataFieldIndex(added.id))
  )
}

interface DataFieldRecord {
  readonly dataFieldId: string
  readonly position: number
  readonly changes: Pairs
}

function moveDataField(
  table: PivotTable,
  { dataFieldId, position }: DataFieldRecord,
): Action | null {
  const old = table.getDataFieldIndex(dataFieldId)
  if (!table.moveDataField(dataFieldId, position)) return null
  return new MovePivotDataFieldAction(table.id, dataFieldId, old, position)
}

function removeDataField(table: PivotTable, { dataFieldId }: DataFieldRecord): Action | null {
  const removed = table.getDataField(dataFieldId)
  const old = table.getDataFieldIndex(dataFieldId)
  if (!removed || !table.removeDataField(dataFieldId)) return null
  return new RemovePivotDataFieldAction(table.id, { ...removed }, old)
}

function setDataFieldAttr(
  table: PivotTable,
  { dataFieldId, changes }: DataFieldRecord,
): Action | null {
  const old = table.getDataField(dataFieldId)?.name
  const others = table.setDataFieldAttr(dataFieldId, changes).filter(([key]) => key !== 'name')
  const now = table.getDataField(dataFieldId)?.name
  // Last, as a name that follows the aggregation may not have been the one that it makes.
  const done = old === now ? others : [...others, ['name', old, now] as const]
  return done.length > 0 ? new SetPivotDataFieldAttrAction(table.id, dataFieldId, done) : null
}

interface FieldRecord {
  readonly fieldId: string
  readonly changes: Pairs
}

function setFieldAttr(table: PivotTable, { fieldId, changes }: FieldRecord): Action | null {
  const done = table.setFieldAttr(fieldId, changes)
  return done.length > 0 ? new SetPivotFieldAttrAction(table.id, fieldId, done) : null
}

const setItemAttr =
  (attr: ItemAttr) =>
  (table: PivotTable, record: { fieldId: string; changes: Pairs<PivotValue> }): Action | null => {
    const changes = table.setFieldItemAttr(record.fieldId, attr, record.changes)
    return changes.length > 0
      ? new SetPivotFieldItemAttrAction(table.id, record.fieldId, attr, changes)
      : null
  }

interface ManualGroupRecord {
  readonly changes: readonly {
    readonly fieldId: string
    readonly childFieldIds?: readonly string[]
    readonly changes: ManualGroupChanges
    readonly insertPosition?: FieldPlace | null
    readonly itemsInfo?: GroupItems
  }[]
}

const groupByHand =
  (mode: 'group' | 'ungroup') =>
  (table: PivotTable, { changes }: ManualGroupRecord): Action | null => {
    const done = changes.flatMap((change): ManualGroupChange | [] => {
      const { childFieldIds = [] } = change
      const childFieldId = childFieldIds.find(id => table.cache.getField(id)) ?? null
      return applyManualPivotGrouping(mode, table, { ...change, childFieldId }) ?? []
    })
    if (done.length === 0) return null
    const GroupAction = mode === 'group' ? GroupPivotFieldItemAction : UngroupPivotFieldItemAction
    return new GroupAction(table.id, done)
  }

interface NumberGroupRecord {
  readonly fieldId: string
  readonly changes: RangeGrouping | null
  readonly itemsInfo?: GroupItems
}

function groupNumbers(table: PivotTable, record: NumberGroupRecord): Action | null {
  const { fieldId, changes, itemsInfo } = record
  const change = applyNumberPivotGrouping(table, fieldId, changes, itemsInfo)
  return change && new SetPivotFieldNumberGroupAction(change)
}

interface DatetimeGroupRecord {
  readonly fieldId: string
  readonly changes: Partial<DatetimeGrouping> | null
  readonly positions?: LevelPositions | null
  readonly autoFold?: boolean
  readonly itemsInfo?: LevelItems | null
}

function groupDates(table: PivotTable, record: DatetimeGroupRecord): Action | null {
  const { fieldId, changes, positions = null, autoFold = false, itemsInfo = null } = record
  const options = { positions, autoFold, items: itemsInfo }
  const change = applyDatetimePivotGrouping(table, fieldId, changes, options)
  return change && new SetPivotFieldDatetimeGroupAction(change)
}

/** By the names of the records that change one table */
export const tableChanges: ReadonlyMap<string, TableChange> = new Map<string, TableChange>([
  ['move_pivot_table', moveTable],
  ['set_pivot_table_caption', setCaption],
  ['move_pivot_axis_field', moveAxisField],
  ['insert_pivot_data_field', insertDataField],
  ['move_pivot_data_field', moveDataField],
  ['remove_pivot_data_field', removeDataField],
  ['set_pivot_field_attr', setFieldAttr],
  ['set_pivot_data_field_attr', setDataFieldAttr],
  ['set_pivot_field_item_order', setItemAttr('order')],
  ['set_pivot_field_item_folded', setItemAttr('folded')],
  ['set_pivot_field_item_hidden', setItemAttr('hidden')],
  ['set_pivot_field_item_caption', setItemAttr('caption')],
  ['group_pivot_field_item', keepLooks(groupByHand('group'))],
  ['ungroup_pivot_field_item', keepLooks(groupByHand('ungroup'))],
  ['set_pivot_field_number_group', groupNumbers],
  ['set_pivot_field_datetime_group', keepLooks(groupDates)],
])

export function changeTable(table: PivotTable, record: CommandRecord): Action | null {
  return tableChanges.get(record.cmd)?.(table, record as never) ?? null
}
