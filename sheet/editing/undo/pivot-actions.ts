import type { Coord } from '../../model/range/coord.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import {
  createPivotTableCommand,
  deletePivotTableCommand,
  groupPivotFieldItemsCommand,
  insertPivotDataFieldCommand,
  movePivotAxisFieldCommand,
  movePivotDataFieldCommand,
  movePivotTableCommand,
  type PivotItemAttr,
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
import { type ActionKind, defineAction } from './action.ts'

const definePivotAction = <Args extends readonly unknown[]>(name: string, kind: ActionKind<Args>) =>
  defineAction(name, { traits: { needLockUI: true }, ...kind })

type Place = Readonly<Coord>
/** [what, old, new] */
type Changes = readonly (readonly [key: unknown, old: unknown, now: unknown])[]

const oldSide = (changes: Changes) => changes.map(([key, old]) => [key, old] as const)
const newSide = (changes: Changes) => changes.map(([key, , now]) => [key, now] as const)

export const CreatePivotTableAction = definePivotAction('CreatePivotTableAction', {
  isFixed: true,
  undo: (table: FeatureJson, _cache: FeatureJson) => deletePivotTableCommand(String(table.id)),
  redo: (table, cache) => createPivotTableCommand(table, cache),
})

export const DeletePivotTableAction = definePivotAction('DeletePivotTableAction', {
  isFixed: true,
  undo: (table: FeatureJson, cache: FeatureJson) => createPivotTableCommand(table, cache),
  redo: table => deletePivotTableCommand(String(table.id)),
})

export const UpdatePivotTableAction = definePivotAction('UpdatePivotTableAction', {
  isFixed: true,
  undo: (oldTable: FeatureJson, _table: FeatureJson, oldCache: FeatureJson, _cache: FeatureJson) =>
    updatePivotTableCommand(oldTable, oldCache),
  redo: (_oldTable, table, _oldCache, cache) => updatePivotTableCommand(table, cache),
})

export const MovePivotTableAction = definePivotAction('MovePivotTableAction', {
  undo: (tableId: string, oldSheetId: string, old: Place, _sheetId: string, _now: Place) =>
    movePivotTableCommand(tableId, oldSheetId, old),
  redo: (tableId, _oldSheetId, _old, sheetId, now) => movePivotTableCommand(tableId, sheetId, now),
})

export const SetPivotTableCaptionAction = definePivotAction('SetPivotTableCaptionAction', {
  undo: (tableId: string, key: string, old: unknown, _now: unknown) =>
    setPivotTableCaptionCommand(tableId, key, old),
  redo: (tableId, key, _old, now) => setPivotTableCaptionCommand(tableId, key, now),
})

interface FieldPlace {
  readonly axis: string | null
  readonly position: number
}

export const MovePivotAxisFieldAction = definePivotAction('MovePivotAxisFieldAction', {
  undo: (
    tableId: string,
    fieldId: string,
    old: FieldPlace,
    _now: FieldPlace,
    shift: Place | null | undefined,
    oldFilter: unknown,
    _filter: unknown,
  ) => {
    const back = shift ? { row: -shift.row, col: -shift.col } : shift
    return movePivotAxisFieldCommand(tableId, fieldId, old.axis, old.position, back, oldFilter)
  },
  redo: (tableId, fieldId, _old, { axis, position }, shift, _oldFilter, filter) =>
    movePivotAxisFieldCommand(tableId, fieldId, axis, position, shift, filter),
})

const insertDataField = (tableId: string, json: FeatureJson, position: number) =>
  insertPivotDataFieldCommand(tableId, String(json.fieldId), position, json)

export const InsertPivotDataFieldAction = definePivotAction('InsertPivotDataFieldAction', {
  undo: (tableId: string, json: FeatureJson, _position: number) =>
    removePivotDataFieldCommand(tableId, String(json.id)),
  redo: insertDataField,
})

export const RemovePivotDataFieldAction = definePivotAction('RemovePivotDataFieldAction', {
  undo: insertDataField,
  redo: (tableId, json) => removePivotDataFieldCommand(tableId, String(json.id)),
})

export const MovePivotDataFieldAction = definePivotAction('MovePivotDataFieldAction', {
  undo: (tableId: string, fieldId: string, old: number, _now: number) =>
    movePivotDataFieldCommand(tableId, fieldId, old),
  redo: (tableId, fieldId, _old, now) => movePivotDataFieldCommand(tableId, fieldId, now),
})

export const SetPivotFieldAttrAction = definePivotAction('SetPivotFieldAttrAction', {
  undo: (tableId: string, fieldId: string, changes: Changes) =>
    setPivotFieldAttrCommand(tableId, fieldId, oldSide(changes)),
  redo: (tableId, fieldId, changes) => setPivotFieldAttrCommand(tableId, fieldId, newSide(changes)),
})

export const SetPivotDataFieldAttrAction = definePivotAction('SetPivotDataFieldAttrAction', {
  undo: (tableId: string, fieldId: string, changes: Changes) =>
    setPivotDataFieldAttrCommand(tableId, fieldId, oldSide(changes)),
  redo: (tableId, fieldId, changes) =>
    setPivotDataFieldAttrCommand(tableId, fieldId, newSide(changes)),
})

export const SetPivotFieldItemAttrAction = definePivotAction('SetPivotFieldItemAttrAction', {
  undo: (tableId: string, fieldId: string, attr: PivotItemAttr, changes: Changes) =>
    setPivotFieldItemAttrCommand(tableId, fieldId, attr, oldSide(changes)),
  redo: (tableId, fieldId, attr, changes) =>
    setPivotFieldItemAttrCommand(tableId, fieldId, attr, newSide(changes)),
})

/** What grouping has done to one field */
export interface FieldGroupChange {
  readonly fieldId: string
  readonly childFieldIds?: readonly string[]
  readonly changes: Changes
  readonly insertPosition?: unknown
  readonly itemsInfo?: readonly [old: unknown, now: unknown]
}

const oldView = (changes: readonly FieldGroupChange[]) =>
  changes.toReversed().map(change => ({
    ...change,
    changes: oldSide(change.changes),
    itemsInfo: change.itemsInfo?.[0] ?? null,
  }))
const newView = (changes: readonly FieldGroupChange[]) =>
  changes.map(change => ({
    ...change,
    changes: newSide(change.changes),
    itemsInfo: change.itemsInfo?.[1] ?? null,
  }))

type GroupView = ReturnType<typeof oldView>

/** The fields are there again already, so nothing tells where they belong. */
const ungroup = (tableId: string, view: GroupView) =>
  ungroupPivotFieldItemsCommand(
    tableId,
    view.map(({ fieldId, changes, itemsInfo }) => ({ fieldId, changes, itemsInfo })),
  )

export const GroupPivotFieldItemAction = definePivotAction('GroupPivotFieldItemAction', {
  undo: (tableId: string, changes: readonly FieldGroupChange[]) =>
    ungroup(tableId, oldView(changes)),
  redo: (tableId, changes) => groupPivotFieldItemsCommand(tableId, newView(changes)),
})

export const UngroupPivotFieldItemAction = definePivotAction('UngroupPivotFieldItemAction', {
  undo: (tableId: string, changes: readonly FieldGroupChange[]) =>
    groupPivotFieldItemsCommand(tableId, oldView(changes)),
  redo: (tableId, changes) => ungroup(tableId, newView(changes)),
})

interface GroupingChange {
  readonly tableId: string
  readonly fieldId: string
  readonly oldGrouping: unknown
  readonly newGrouping: unknown
  readonly oldItems?: unknown
  readonly newItems?: unknown
}

export const SetPivotFieldNumberGroupAction = definePivotAction('SetPivotFieldNumberGroupAction', {
  undo: ({ tableId, fieldId, oldGrouping, oldItems }: GroupingChange) =>
    setPivotFieldNumberGroupCommand(tableId, fieldId, oldGrouping, oldItems),
  redo: ({ tableId, fieldId, newGrouping, newItems }) =>
    setPivotFieldNumberGroupCommand(tableId, fieldId, newGrouping, newItems),
})

interface DateGroupingChange extends GroupingChange {
  readonly oldPositions: unknown
  readonly newPositions: unknown
}

export const SetPivotFieldDatetimeGroupAction = definePivotAction(
  'SetPivotFieldDatetimeGroupAction',
  {
    undo: ({ tableId, fieldId, oldGrouping, oldPositions, oldItems }: DateGroupingChange) => {
      const group = [oldGrouping, oldPositions, false, oldItems] as const
      return setPivotFieldDatetimeGroupCommand(tableId, fieldId, ...group)
    },
    redo: ({ tableId, fieldId, newGrouping, newPositions, newItems }) => {
      const group = [newGrouping, newPositions, false, newItems] as const
      return setPivotFieldDatetimeGroupCommand(tableId, fieldId, ...group)
    },
  },
)
