import type { UndoHistory } from '../action/action-options.ts'
import type { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import type { CommandRecord } from '../commands/command-map.ts'
import type { Action } from './action.ts'
import { UndeleteWorksheetAction } from './workbook-actions.ts'

interface UndoneStep {
  readonly action: Action
  readonly redo: CommandRecord
}

/** The way back and forth, for one person alone */
export class LocalUndoHistory implements UndoHistory {
  readonly doneActions: Action[] = []
  readonly #undone: UndoneStep[] = []
  readonly #dataBridge: EditingDataBridge

  constructor(dataBridge: EditingDataBridge) {
    this.#dataBridge = dataBridge
  }

  done(action: Action): void {
    this.doneActions.push(action)
    this.#undone.length = 0
  }

  async undo(): Promise<void> {
    const action = this.doneActions.pop()
    if (!action) return
    const deletion = await this.#dataBridge.execCommand(action.getUndoCommand())
    // Of a new sheet only its deletion knows what is on it.
    const isNewSheet = action instanceof UndeleteWorksheetAction
    const redo = isNewSheet && deletion ? deletion.getUndoCommand() : action.getRedoCommand()
    this.#undone.push({ action, redo })
  }

  async redo(): Promise<void> {
    const step = this.#undone.pop()
    if (!step) return
    await this.#dataBridge.execCommand(step.redo)
    this.doneActions.push(step.action)
  }
}
