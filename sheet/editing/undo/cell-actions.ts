import { isFollowedElsewhere } from '../../model/control/sheet/move-range.ts'
import type { AppliedChanges } from '../../model/plugin/restore-data.ts'
import type { StyleType } from '../../model/style/cell-style-setters.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import {
  createCellValueCommand,
  createDimensionStyleCommand,
  createGlobalStyleCommand,
  createMergeCommand,
  createMoveFormulaRangeCommand,
  createMoveRangeCommand,
  createNoteCommand,
  createRemoveFormulaRangeCommand,
  createSortCommand,
  createStyleCommand,
  createValueCommand,
} from '../commands/cell-commands.ts'
import type { CellEntry, LineEntry } from '../commands/command-record.ts'
import { type ActionKind, defineSheetAction } from './define-action.ts'

/** [row, column, old, new] */
export type CellChange<Value = unknown> = readonly [
  row: number,
  col: number,
  old: Value,
  now: Value,
]
/** [row or column, old, new] */
export type LineChange = readonly [index: number, old: unknown, now: unknown]

export type CellChanges<Value = unknown> = readonly CellChange<Value>[]
export type LineChanges = readonly LineChange[]

const oldCells = <Value>(changes: CellChanges<Value>): CellEntry<Value>[] =>
  changes.map(([row, col, old]) => [row, col, old])
const newCells = <Value>(changes: CellChanges<Value>): CellEntry<Value>[] =>
  changes.map(([row, col, , now]) => [row, col, now])
const oldLines = (changes: LineChanges): LineEntry[] => changes.map(([index, old]) => [index, old])
const newLines = (changes: LineChanges): LineEntry[] =>
  changes.map(([index, , now]) => [index, now])

/** `ActionAccumulator` fills `nfRefs` and `nfs`, the number formats of the cells. */
export const ChangeAction = defineSheetAction('ChangeAction', {
  undo: (id: string, changes: CellChanges, _nfRefs: number[], _nfs: string[]) =>
    createValueCommand(id, oldCells(changes), 'undo'),
  redo: (id, changes) => createValueCommand(id, newCells(changes), 'redo'),
  synced: (id, changes, nfRefs, nfs) => createCellValueCommand(id, newCells(changes), nfRefs, nfs),
})

export const NoteChangeAction = defineSheetAction('NoteChangeAction', {
  undo: (id: string, changes: CellChanges<string | null>) =>
    createNoteCommand(id, oldCells(changes)),
  redo: (id, changes) => createNoteCommand(id, newCells(changes)),
})

type StyleChangeArgs = [id: string, type: StyleType, changes: CellChanges, overwrite?: boolean]

/** Undone by whole styles: parts of one don't tell what was there before. */
const styleChange: ActionKind<StyleChangeArgs> = {
  undo: (id, type, changes) => createStyleCommand(id, type, oldCells(changes), true, 'undo'),
  redo: (id, type, changes, overwrite) =>
    createStyleCommand(id, type, newCells(changes), overwrite, 'redo'),
  synced: (id, type, changes, overwrite) =>
    createStyleCommand(id, type, newCells(changes), overwrite),
}

export const StyleChangeAction = defineSheetAction('StyleChangeAction', styleChange)

/**
 * Cells lost their look to a pivot table. Others hear of the table alone, which does the same there. It goes by the
 * name that apps know for changes of styles.
 */
export const LookLossAction = defineSheetAction('StyleChangeAction', {
  ...styleChange,
  traits: { needInstance: true, needSync: false },
})

/**
 * `revert` is set where the change was itself the undo of another. Others then also get the cells that don't look as
 * their line does. The history keeps only what people did, never such an undo, so its records for undo and redo leave
 * the flag out of account.
 */
export const DimensionStyleChangeAction = defineSheetAction('DimensionStyleChangeAction', {
  undo: (
    id: string,
    dim: 'row' | 'col',
    type: StyleType,
    changes: LineChanges,
    _revert: boolean | undefined,
    cells: CellChanges,
  ) => createDimensionStyleCommand(id, dim, type, oldLines(changes), true, oldCells(cells), 'undo'),
  redo: (id, dim, type, changes) =>
    createDimensionStyleCommand(id, dim, type, newLines(changes), false, undefined, 'redo'),
  synced: (id, dim, type, changes, revert, cells) => {
    const cellChanges = revert ? newCells(cells) : undefined
    return createDimensionStyleCommand(id, dim, type, newLines(changes), revert, cellChanges)
  },
})

/** As `DimensionStyleChangeAction`, for the look of the whole sheet. */
export const GlobalStyleChangeAction = defineSheetAction('GlobalStyleChangeAction', {
  undo: (
    id: string,
    type: StyleType,
    [old]: readonly [old: unknown, now: unknown],
    _revert: boolean | undefined,
    rows: LineChanges,
    cols: LineChanges,
    cells: CellChanges,
  ) => {
    const lists = [oldCells(cells), oldLines(rows), oldLines(cols)] as const
    return createGlobalStyleCommand(id, type, old, true, ...lists, 'undo')
  },
  redo: (id, type, [, now]) => {
    const lists = [undefined, undefined, undefined] as const
    return createGlobalStyleCommand(id, type, now, false, ...lists, 'redo')
  },
  synced: (id, type, [, now], revert, rows, cols, cells) =>
    revert
      ? createGlobalStyleCommand(
          id,
          type,
          now,
          true,
          newCells(cells),
          newLines(rows),
          newLines(cols),
        )
      : createGlobalStyleCommand(id, type, now, revert),
})

export const MergeCellAction = defineSheetAction('MergeCellAction', {
  undo: (id: string, range: RangeJson) => createMergeCommand(id, false, range),
  redo: (id, range) => createMergeCommand(id, true, range),
})

export const UnmergeCellAction = defineSheetAction('UnmergeCellAction', {
  undo: (id: string, range: RangeJson) => createMergeCommand(id, true, range),
  redo: (id, range) => createMergeCommand(id, false, range),
})

export const SortAction = defineSheetAction('SortAction', {
  undo: (
    id: string,
    order: readonly number[],
    range: RangeJson,
    collected: unknown,
    _applied: unknown,
  ) => createSortCommand(id, invertOrder(order), range, collected),
  redo: (id, order, range) => createSortCommand(id, order, range),
  synced: (id, order, range, _collected, applied) => createSortCommand(id, order, range, applied),
})

/** Both lists have the new place of each row. */
function invertOrder(order: readonly number[]): number[] {
  const inverse: number[] = []
  for (const [row, place] of order.entries()) inverse[place] = row
  return inverse
}

type Applied = AppliedChanges | null | undefined

/**
 * What tells a command that another one of the same step has formulas and filters follow the move. Otherwise nothing,
 * and the command does it itself.
 */
function keepReferences(applied: Applied): Applied {
  return isFollowedElsewhere(applied) ? applied : undefined
}

/**
 * `collected` is what the move changed in formulas and filters, and brings that back. `applied` came with the
 * command: what it was to restore there instead of working it out.
 */
export const MoveFormulaRangeAction = defineSheetAction('MoveFormulaRangeAction', {
  undo: (
    id: string,
    source: RangeJson,
    targetId: string,
    target: RangeJson,
    keepMovingPart: boolean,
    applied: Applied,
    collected: Applied,
  ) => {
    const kept = collected ?? keepReferences(applied)
    return createMoveFormulaRangeCommand(targetId, target, id, source, keepMovingPart, kept)
  },
  redo: (id, source, targetId, target, keepMovingPart, applied) => {
    const kept = keepReferences(applied)
    return createMoveFormulaRangeCommand(id, source, targetId, target, keepMovingPart, kept)
  },
  synced: (id, source, targetId, target, keepMovingPart, applied) =>
    createMoveFormulaRangeCommand(id, source, targetId, target, keepMovingPart, applied),
})

/** As `MoveFormulaRangeAction`, for a move of the cells themselves. */
export const MovePlainCellsAction = defineSheetAction('MovePlainCellsAction', {
  undo: (id: string, source: RangeJson, target: RangeJson, applied: Applied, collected: Applied) =>
    createMoveRangeCommand(id, target, source, undefined, collected ?? keepReferences(applied)),
  redo: (id, source, target, applied) =>
    createMoveRangeCommand(id, source, target, undefined, keepReferences(applied)),
  synced: (id, source, target, applied) =>
    createMoveRangeCommand(id, source, target, undefined, applied),
})

export const RemoveFormulaRangeAction = defineSheetAction('RemoveFormulaRangeAction', {
  undo: (id: string, range: RangeJson, _applied: Applied, collected: Applied) =>
    createRemoveFormulaRangeCommand(id, range, collected),
  redo: (id, range) => createRemoveFormulaRangeCommand(id, range),
  synced: (id, range, applied) => createRemoveFormulaRangeCommand(id, range, applied),
})
