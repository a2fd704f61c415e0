import type { LineSize } from '../../model/plugin/editing-plugins.ts'
import type { RestoreData } from '../../model/plugin/restore-data.ts'
import type { Axis } from '../../range/coord.ts'
import type { CommandRecord } from './command-record.ts'

/* Commands for rows and columns. `from` and `to` are the first and the last of them. */

export function createResizeRowCommand(
  id: string,
  from: number,
  to: number,
  height: LineSize,
): CommandRecord {
  return { cmd: 'resize_row', id, from, to, height }
}

export function createResizeColumnCommand(
  id: string,
  from: number,
  to: number,
  width: LineSize,
): CommandRecord {
  return { cmd: 'resize_col', id, from, to, width }
}

export function createResizeCommand(
  id: string,
  dim: Axis,
  from: number,
  to: number,
  size: LineSize,
): CommandRecord {
  const create = dim === 'row' ? createResizeRowCommand : createResizeColumnCommand
  return create(id, from, to, size)
}

/** `refIndex`: the line whose look the new ones take, -1 for none; `data` restores removed ones. */
export function createInsertRowColCommand(
  id: string,
  dim: Axis,
  index: number,
  amount: number,
  refIndex = -1,
  data?: RestoreData | null,
): CommandRecord {
  return { cmd: `insert_${dim}`, id, index, amount, refIndex, data }
}

/** `refIndex` and `data` are promised, and make no difference here. */
export function createRemoveRowColCommand(
  id: string,
  dim: Axis,
  index: number,
  amount: number,
  refIndex = -1,
  data?: RestoreData | null,
): CommandRecord {
  return { cmd: `remove_${dim}`, id, index, amount, refIndex, data }
}

/**
 * Two neighbouring blocks change places; `isBackward` tells that the second was moved. `data` is what plugins have kept of
 * an earlier move (`MoveRecord`).
 */
export function createMoveCommand(
  id: string,
  dim: Axis,
  start: number,
  amount1: number,
  amount2: number,
  isBackward: boolean,
  data?: unknown,
): CommandRecord {
  return { cmd: `move_${dim}`, id, start, amount1, amount2, isBackward, data }
}

/** Freezes the first rows. */
export function createFixRowCommand(id: string, count: number): CommandRecord {
  return { cmd: 'fix_row', id, row: count }
}

/** Freezes the first columns. */
export function createFixColumnCommand(id: string, count: number): CommandRecord {
  return { cmd: 'fix_col', id, col: count }
}

export function createFixCommand(id: string, dim: Axis, count: number): CommandRecord {
  return dim === 'row' ? createFixRowCommand(id, count) : createFixColumnCommand(id, count)
}

export function createHiddenCommand(
  id: string,
  hide: boolean,
  dim: Axis,
  from: number,
  to: number,
): CommandRecord {
  return { cmd: `${hide ? 'hide' : 'show'}_${dim}s`, id, from, to }
}

export function createGroupCommand(
  id: string,
  type: Axis,
  from: number,
  to: number,
): CommandRecord {
  return { cmd: 'group', id, type, from, to }
}

export function createUngroupCommand(
  id: string,
  type: Axis,
  from: number,
  to: number,
): CommandRecord {
  return { cmd: 'ungroup', id, type, from, to }
}

export function createUpdateGroupCommand(
  id: string,
  type: Axis,
  from: number,
  levels: readonly number[],
): CommandRecord {
  return { cmd: 'update_group', id, type, from, levels }
}

export function createSetCollapseCommand(
  id: string,
  type: Axis,
  index: readonly number[],
  collapse: boolean | readonly boolean[],
): CommandRecord {
  return { cmd: 'set_collapse', id, type, index, collapse }
}

export function createSetWorksheetRtlCommand(id: string, rtl: boolean): CommandRecord {
  return { cmd: 'set_worksheet_rtl', id, rtl }
}
