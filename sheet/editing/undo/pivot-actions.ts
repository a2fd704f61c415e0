import type { DatetimeGroupChange } from '../../pivot/grouping/apply-datetime-grouping.ts'
import type { ManualGroupChange } from '../../pivot/grouping/apply-manual-grouping.ts'
import type { NumberGroupChange } from '../../pivot/grouping/apply-number-grouping.ts'
import type {
  PivotCacheJson,
  PivotCaptionKind,
  PivotFilter,
  PivotTableJson,
  PivotValue,
} from '../../pivot/pivot-json.ts'
import type { DataField, FieldPlace } from '../../pivot/table/field-layout.ts'
import type { Change, PivotItemAttr } from '../../pivot/table/pivot-field.ts'
import type { Coord } from '../../range/coord.ts'
import {
  createPivotTableCommand,
  deletePivotTableCommand,
  groupPivotFieldItemsCommand,
  insertPivotDataFieldCommand,
  movePivotAxisFieldCommand,
  movePivotDataFieldCommand,
  movePivotTableCommand,
  removePivotDataFieldCommand,
  setPivotDataFieldAttrCommand,
  setPivotFieldAttrCommand,
  setPivotFieldDatetimeGroupCommand,
  setPivotFieldItemAttrCommand,
  setPivotFieldNumberGroupCommand,
  setPivotTableCaptionCommand,
  ungroupPivotFieldItemsCommand,
  updatePivotTableCommand,
} from '../commands/pivot-commands.ts'
import { type ActionKind, defineAction } from './define-action.ts'

const definePivotAction = <Args extends readonly unknown[]>(name: string, kind: ActionKind<Args>) =>
  defineAction(name, { traits: { needLockUI: true }, ...kind })

type Place = Readonly<Coord>
type Changes<Key, Value> = readonly (readonly [key: Key, old: Value, now: Value])[]

const oldSide = <Key, Value>(changes: Changes<Key, Value>) =>
  changes.map(([key, old]) => [key, old] as const)
const newSide = <Key, Value>(changes: Changes<Key, Value>) =>
  changes.map(([key, , now]) => [key, now] as const)

export const CreatePivotTableAction = definePivotAction('CreatePivotTableAction', {
  isFixed: true,
  undo: (table: PivotTableJson, _cache: PivotCacheJson) => deletePivotTableCommand(table.id),
  redo: (table, cache) => createPivotTableCommand(table, cache),
})

export const DeletePivotTableAction = definePivotAction('DeletePivotTableAction', {
  isFixed: true,
  undo: (table: PivotTableJson, cache: PivotCacheJson) => createPivotTableCommand(table, cache),
  redo: table => deletePivotTableCommand(table.id),
})

export const UpdatePivotTableAction = definePivotAction('UpdatePivotTableAction', {
  isFixed: true,
  undo: (
    oldTable: PivotTableJson,
    _table: PivotTableJson,
    oldCache: PivotCacheJson,
    _cache: PivotCacheJson,
  ) => updatePivotTableCommand(oldTable, oldCache),
  redo: (_oldTable, table, _oldCache, cache) => updatePivotTableCommand(table, cache),
})

export const MovePivotTableAction = definePivotAction('MovePivotTableAction', {
  undo: (tableId: string, oldSheetId: string, old: Place, _sheetId: string, _now: Place) =>
    movePivotTableCommand(tableId, oldSheetId, old),
  redo: (tableId, _oldSheetId, _old, sheetId, now) => movePivotTableCommand(tableId, sheetId, now),
})

export const SetPivotTableCaptionAction = definePivotAction('SetPivotTableCaptionAction', {
  undo: (tableId: string, key: PivotCaptionKind, old: string | null, _now: string | null) =>
    setPivotTableCaptionCommand(tableId, key, old),
  redo: (tableId, key, _old, now) => setPivotTableCaptionCommand(tableId, key, now),
})

export const MovePivotAxisFieldAction = definePivotAction('MovePivotAxisFieldAction', {
  undo: (
    tableId: string,
    fieldId: string,
    old: FieldPlace,
    _now: FieldPlace,
    shift: Place,
    oldFilter: PivotFilter | null,
    _filter: PivotFilter | null,
  ) => {
    // `shift` is how far the table moved to make room for page fields above it.
    const back = { row: -shift.row, col: -shift.col }
    return movePivotAxisFieldCommand(tableId, fieldId, old.axis, old.position, back, oldFilter)
  },
  redo: (tableId, fieldId, _old, { axis, position }, shift, _oldFilter, filter) =>
    movePivotAxisFieldCommand(tableId, fieldId, axis, position, shift, filter),
})

const insertDataField = (tableId: string, json: DataField, position: number) =>
  insertPivotDataFieldCommand(tableId, json.fieldId, position, json)

export const InsertPivotDataFieldAction = definePivotAction('InsertPivotDataFieldAction', {
  undo: (tableId: string, { id }: DataField, _position: number) =>
    removePivotDataFieldCommand(tableId, id),
  redo: insertDataField,
})

export const RemovePivotDataFieldAction = definePivotAction('RemovePivotDataFieldAction', {
  undo: insertDataField,
  redo: (tableId, { id }) => removePivotDataFieldCommand(tableId, id),
})

export const MovePivotDataFieldAction = definePivotAction('MovePivotDataFieldAction', {
  undo: (tableId: string, fieldId: string, old: number, _now: number) =>
    movePivotDataFieldCommand(tableId, fieldId, old),
  redo: (tableId, fieldId, _old, now) => movePivotDataFieldCommand(tableId, fieldId, now),
})

export const SetPivotFieldAttrAction = definePivotAction('SetPivotFieldAttrAction', {
  undo: (tableId: string, fieldId: string, changes: readonly Change[]) =>
    setPivotFieldAttrCommand(tableId, fieldId, oldSide(changes)),
  redo: (tableId, fieldId, changes) => setPivotFieldAttrCommand(tableId, fieldId, newSide(changes)),
})

export const SetPivotDataFieldAttrAction = definePivotAction('SetPivotDataFieldAttrAction', {
  undo: (tableId: string, fieldId: string, changes: readonly Change[]) =>
    setPivotDataFieldAttrCommand(tableId, fieldId, oldSide(changes)),
  redo: (tableId, fieldId, changes) =>
    setPivotDataFieldAttrCommand(tableId, fieldId, newSide(changes)),
})

export const SetPivotFieldItemAttrAction = definePivotAction('SetPivotFieldItemAttrAction', {
  undo: (
    tableId: string,
    fieldId: string,
    attr: PivotItemAttr,
    changes: readonly Change<PivotValue>[],
  ) => setPivotFieldItemAttrCommand(tableId, fieldId, attr, oldSide(changes)),
  redo: (tableId, fieldId, attr, changes) =>
    setPivotFieldItemAttrCommand(tableId, fieldId, attr, newSide(changes)),
})

const oldView = (changes: readonly ManualGroupChange[]) =>
  changes.toReversed().map(change => ({
    ...change,
    changes: oldSide(change.changes),
    itemsInfo: change.itemsInfo[0],
  }))
const newView = (changes: readonly ManualGroupChange[]) =>
  changes.map(change => ({
    ...change,
    changes: newSide(change.changes),
    itemsInfo: change.itemsInfo[1],
  }))

/** Ungrouping makes no fields, so its record doesn't say where they belong. */
const ungroup = (tableId: string, view: ReturnType<typeof oldView>) =>
  ungroupPivotFieldItemsCommand(
    tableId,
    view.map(({ fieldId, changes, itemsInfo }) => ({ fieldId, changes, itemsInfo })),
  )

export const GroupPivotFieldItemAction = definePivotAction('GroupPivotFieldItemAction', {
  undo: (tableId: string, changes: readonly ManualGroupChange[]) =>
    ungroup(tableId, oldView(changes)),
  redo: (tableId, changes) => groupPivotFieldItemsCommand(tableId, newView(changes)),
})

export const UngroupPivotFieldItemAction = definePivotAction('UngroupPivotFieldItemAction', {
  undo: (tableId: string, changes: readonly ManualGroupChange[]) =>
    groupPivotFieldItemsCommand(tableId, oldView(changes)),
  redo: (tableId, changes) => ungroup(tableId, newView(changes)),
})

export const SetPivotFieldNumberGroupAction = definePivotAction('SetPivotFieldNumberGroupAction', {
  undo: ({ tableId, fieldId, oldGrouping, oldItems }: NumberGroupChange) =>
    setPivotFieldNumberGroupCommand(tableId, fieldId, oldGrouping, oldItems),
  redo: ({ tableId, fieldId, newGrouping, newItems }) =>
    setPivotFieldNumberGroupCommand(tableId, fieldId, newGrouping, newItems),
})

/** The recorded items tell which of them are folded. */
const autoFold = false

export const SetPivotFieldDatetimeGroupAction = definePivotAction(
  'SetPivotFieldDatetimeGroupAction',
  {
    undo: ({ tableId, fieldId, oldGrouping, oldPositions, oldItems }: DatetimeGroupChange) => {
      const group = [oldGrouping, oldPositions, autoFold, oldItems] as const
      return setPivotFieldDatetimeGroupCommand(tableId, fieldId, ...group)
    },
    redo: ({ tableId, fieldId, newGrouping, newPositions, newItems }) => {
      const group = [newGrouping, newPositions, autoFold, newItems] as const
      return setPivotFieldDatetimeGroupCommand(tableId, fieldId, ...group)
    },
  },
)
