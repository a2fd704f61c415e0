import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import type { UndoHistory } from '../action/action-options.ts'
import type { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import type { CommandRecord } from '../commands/command-map.ts'
import type { Action } from './action.ts'
import { RenameWorksheetAction, UndeleteWorksheetAction } from './worksheet-actions.ts'

interface UndoneStep {
  readonly action: Action
  readonly redo: CommandRecord
}

/** Actions that are done again by undoing their undo, which knows more than they do */
const undoneTwice = [UndeleteWorksheetAction, RenameWorksheetAction]

/** The way back and forth, for one person alone */
export class LocalUndoHistory implements UndoHistory {
  readonly doneActions: Action[] = []
  readonly #undone: UndoneStep[] = []
  readonly #dataBridge: EditingDataBridge
  readonly #uiBridge: UIBridge | undefined

  /** The bridge to the interface hears when there is something else to undo, such as for its buttons. */
  constructor(dataBridge: EditingDataBridge, uiBridge?: UIBridge) {
    this.#dataBridge = dataBridge
    this.#uiBridge = uiBridge
  }

  /** What can't be undone, such as a comment, leaves the steps around it as they are. */
  done(action: Action): void {
    if (!action.pushToQueue) return
    this.doneActions.push(action)
    this.#undone.length = 0
    this.#uiBridge?.onAfterDoneQueueChange()
  }

  /** A step whose undo fails is dropped, so that those before it stay within reach. So it is with `redo`. */
  async undo(): Promise<void> {
    const action = this.doneActions.pop()
    if (!action) return
    try {
      const undoing = await this.#dataBridge.execCommand(action.getUndoCommand())
      // Deleting a new sheet tells what is on it by now, and renaming one back which texts named it.
      const isKnownByUndo = undoneTwice.some(Kind => action instanceof Kind)
      const redo = isKnownByUndo && undoing ? undoing.getUndoCommand() : action.getRedoCommand()
      this.#undone.push({ action, redo })
    } finally {
      this.#uiBridge?.onAfterDoneQueueChange()
    }
    await this.#uiBridge?.onAfterUndo()
  }

  async redo(): Promise<void> {
    const step = this.#undone.pop()
    if (!step) return
    try {
      await this.#dataBridge.execCommand(step.redo)
      this.doneActions.push(step.action)
    } finally {
      this.#uiBridge?.onAfterDoneQueueChange()
    }
    await this.#uiBridge?.onAfterRedo()
  }
}
