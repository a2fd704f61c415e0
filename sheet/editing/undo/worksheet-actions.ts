/*
 * Pairs changes to whole worksheets with the commands that reverse and repeat them. Deleting and
 * undeleting mirror each other over one saved tuple, while the other actions record the sheet's id
 * or order with what is needed to go both ways.
 */
import type { RenameTexts } from '../../model/control/workbook/workbook-controller.ts'
import type { SheetTabJson, WorksheetContent } from '../../model/workbook/snapshot.ts'
import {
  createDeleteWorksheetCommand,
  createRenameWorksheetCommand,
  createReorderWorksheetCommand,
  createSetWorksheetColorCommand,
  createSetWorksheetHiddenCommand,
  createUndeleteWorksheetCommand,
} from '../commands/worksheet-commands.ts'
import { defineAction } from './define-action.ts'

/**
 * Deleting reads only the id. The rest is there to bring the sheet back, and is passed on in this
 * order.
 */
type SavedSheet = [
  id: string,
  pos?: number | undefined,
  info?: SheetTabJson | undefined,
  content?: WorksheetContent | undefined,
]

export const DeleteWorksheetAction = defineAction<SavedSheet>('DeleteWorksheetAction', {
  traits: { needLockUI: true },
  undo: (...saved) => createUndeleteWorksheetCommand(...saved),
  redo: id => createDeleteWorksheetCommand(id),
})

export const UndeleteWorksheetAction = defineAction<SavedSheet>('UndeleteWorksheetAction', {
  traits: { needLockUI: true },
  undo: id => createDeleteWorksheetCommand(id),
  redo: (...saved) => createUndeleteWorksheetCommand(...saved),
})

export const SetWorksheetOrderAction = defineAction('SetWorksheetOrderAction', {
  // Both complete orders are recorded, so neither direction has to work out which sheet moved.
  undo: (old: readonly string[], _now: readonly string[]) => createReorderWorksheetCommand(old),
  redo: (_old, now) => createReorderWorksheetCommand(now),
})

const ofSheet = { needInstance: true, needLockUI: true }

type Renaming = [id: string, old: string, now: string, texts?: RenameTexts]

export const RenameWorksheetAction = defineAction<Renaming>('RenameWorksheetAction', {
  traits: ofSheet,
  // Each direction hands over its own part of `texts`: undo `waiting`, redo `restored`. Without
  // `texts` both pass undefined.
  undo: (id, old, _now, texts) => createRenameWorksheetCommand(id, old, texts?.waiting),
  redo: (id, _old, now, texts) => createRenameWorksheetCommand(id, now, texts?.restored),
})

export const SetWorksheetHiddenAction = defineAction('SetWorksheetHiddenAction', {
  traits: ofSheet,
  // Only the new state is recorded and the old one is taken as its opposite. So the action fits
  // real changes only: hiding a sheet that was already hidden would be undone by showing it.
  undo: (id: string, hidden: boolean) => createSetWorksheetHiddenCommand(id, !hidden),
  redo: (id, hidden) => createSetWorksheetHiddenCommand(id, hidden),
})

export const SetWorksheetColorAction = defineAction('SetWorksheetColorAction', {
  traits: ofSheet,
  undo: (id: string, old: string, _now: string) => createSetWorksheetColorCommand(id, old),
  redo: (id, _old, now) => createSetWorksheetColorCommand(id, now),
})
