import type { LineSize } from '../../model/plugin/editing-plugins.ts'
import type { RestoreData } from '../../model/plugin/restore-data.ts'
import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import {
  createFixCommand,
  createGroupCommand,
  createHiddenCommand,
  createInsertRowColCommand,
  createMoveCommand,
  createRemoveRowColCommand,
  createResizeCommand,
  createSetCollapseCommand,
  createSetWorksheetRtlCommand,
  createUngroupCommand,
  createUpdateGroupCommand,
} from '../commands/line-commands.ts'
import { defineSheetAction } from './define-action.ts'

const createLines = (name: string, dim: Axis) =>
  defineSheetAction(name, {
    isFixed: true,
    undo: (
      id: string,
      index: number,
      amount: number,
      _refIndex: number | undefined,
      _data: RestoreData | null | undefined,
    ) => createRemoveRowColCommand(id, dim, index, amount),
    redo: (id, index, amount, refIndex, data) =>
      createInsertRowColCommand(id, dim, index, amount, refIndex, data),
  })

export const CreateRowAction = createLines('CreateRowAction', 'row')
export const CreateColumnAction = createLines('CreateColumnAction', 'col')

/**
 * Stands in a command where others name the line whose look the new lines take: lines that come back have their own.
 */
const ownLook = -1

/** `block` is all that was in the lines. */
const removeLines = (name: string, dim: Axis) =>
  defineSheetAction(name, {
    isFixed: true,
    undo: (id: string, index: number, amount: number, block: RestoreData) =>
      createInsertRowColCommand(id, dim, index, amount, ownLook, block),
    redo: (id, index, amount) => createRemoveRowColCommand(id, dim, index, amount),
    // A stored action of this kind has a fifth argument, which is always empty.
    dump: (id, index, amount, block) => [id, index, amount, block, undefined],
  })

export const RemoveRowAction = removeLines('RemoveRowAction', 'row')
export const RemoveColumnAction = removeLines('RemoveColumnAction', 'col')

const resizeLines = (name: string, dim: Axis) =>
  defineSheetAction(name, {
    undo: (id: string, from: number, to: number, old: LineSize, _now: LineSize) =>
      createResizeCommand(id, dim, from, to, old ?? null),
    redo: (id, from, to, _old, now) => createResizeCommand(id, dim, from, to, now ?? null),
  })

export const ResizeRowAction = resizeLines('ResizeRowAction', 'row')
export const ResizeColumnAction = resizeLines('ResizeColumnAction', 'col')

const hideLines = (name: string, dim: Axis, hidden: boolean) =>
  defineSheetAction(name, {
    undo: (id: string, from: number, to: number) => createHiddenCommand(id, !hidden, dim, from, to),
    redo: (id, from, to) => createHiddenCommand(id, hidden, dim, from, to),
  })

export const HideRowsAction = hideLines('HideRowsAction', 'row', true)
export const ShowRowsAction = hideLines('ShowRowsAction', 'row', false)
export const HideColsAction = hideLines('HideColsAction', 'col', true)
export const ShowColsAction = hideLines('ShowColsAction', 'col', false)

const fixLines = (name: string, dim: Axis) =>
  defineSheetAction(name, {
    undo: (id: string, _now: number, old: number) => createFixCommand(id, dim, old),
    redo: (id, now) => createFixCommand(id, dim, now),
  })

export const FixedRowAction = fixLines('FixedRowAction', 'row')
export const FixedColAction = fixLines('FixedColAction', 'col')

/** Two neighbouring blocks have changed places. An undo swaps them again, from their new places. */
const moveLines = (name: string, dim: Axis) =>
  defineSheetAction(name, {
    undo: (id: string, move: MoveSections, _data: unknown, collected: unknown) => {
      const [first, second] = move.sec
      const amounts = [second.amount, first.amount] as const
      return createMoveCommand(id, dim, first.start, ...amounts, !move.isBackward, collected)
    },
    redo: (id, { sec: [first, second], isBackward }) =>
      createMoveCommand(id, dim, first.start, first.amount, second.amount, isBackward),
    synced: (id, { sec: [first, second], isBackward }, data) =>
      createMoveCommand(id, dim, first.start, first.amount, second.amount, isBackward, data),
  })

export const MoveRowAction = moveLines('MoveRowAction', 'row')
export const MoveColAction = moveLines('MoveColAction', 'col')

export const GroupAction = defineSheetAction('GroupAction', {
  undo: (id: string, type: Axis, from: number, to: number) =>
    createUngroupCommand(id, type, from, to),
  redo: (id, type, from, to) => createGroupCommand(id, type, from, to),
})

export const UngroupAction = defineSheetAction('UngroupAction', {
  undo: (id: string, type: Axis, from: number, to: number) =>
    createGroupCommand(id, type, from, to),
  redo: (id, type, from, to) => createUngroupCommand(id, type, from, to),
})

export const UpdateGroupAction = defineSheetAction('UpdateGroupAction', {
  undo: (id: string, type: Axis, from: number, _now: readonly number[], old: readonly number[]) =>
    createUpdateGroupCommand(id, type, from, old),
  redo: (id, type, from, now) => createUpdateGroupCommand(id, type, from, now),
})

export const SetCollapseAction = defineSheetAction('SetCollapseAction', {
  undo: (
    id: string,
    type: Axis,
    indexes: readonly number[],
    _now: boolean | readonly boolean[],
    old: readonly boolean[],
  ) => createSetCollapseCommand(id, type, indexes, old),
  redo: (id, type, indexes, now) => createSetCollapseCommand(id, type, indexes, now),
})

export const SetWorksheetRtlAction = defineSheetAction('SetWorksheetRtlAction', {
  undo: (id: string, rtl: boolean) => createSetWorksheetRtlCommand(id, !rtl),
  redo: (id, rtl) => createSetWorksheetRtlCommand(id, rtl),
})
