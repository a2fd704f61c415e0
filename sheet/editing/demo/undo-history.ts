/*
 * Keeps two stacks of actions, between which undo and redo move the latest one after running its
 * command through the bridge. With an empty stack they do nothing.
 */
import type { UndoHistory } from '../action/workbook-action-base.ts'
import type { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import type { Action } from '../undo/action.ts'

/** The way back and forth, for one person alone */
export class LocalUndoHistory implements UndoHistory {
  readonly doneActions: Action[] = []
  readonly #undoneActions: Action[] = []
  readonly #dataBridge: EditingDataBridge

  constructor(dataBridge: EditingDataBridge) {
    this.#dataBridge = dataBridge
  }

  done(action: Action): void {
    this.doneActions.push(action)
    // A new action ends the way forward: after A, B, an undo and then C, the done actions are A
    // and C, and B can't be redone.
    this.#undoneActions.length = 0
  }

  async undo(): Promise<void> {
    const action = this.doneActions.pop()
    if (!action) return
    await this.#dataBridge.execCommand(action.getUndoCommand())
    this.#undoneActions.push(action)
  }

  async redo(): Promise<void> {
    const action = this.#undoneActions.pop()
    if (!action) return
    await this.#dataBridge.execCommand(action.getRedoCommand())
    this.doneActions.push(action)
  }
}
