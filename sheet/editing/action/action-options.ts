import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import type { Action, SelectionSnapshot } from '../undo/action.ts'
import type { EditingUIBridge } from './edit-context.ts'

/* What a `WorkbookAction` works with */

export interface UndoHistory {
  /** The latest last */
  readonly doneActions: readonly Action[]
  done(action: Action): void
}

export interface CommandTask {
  readonly action: Action | undefined
  /** Hears the server's answer. The first value is the transport's own, and means nothing here. */
  readonly callback?: (unused: unknown, isDone: boolean, answer: unknown) => void
}

/** Decides when a command may run where others change the workbook, too. */
export interface Transport {
  reserveLocalCommand(task: () => Promise<CommandTask>): Promise<unknown>
}

/** The server's answer to whoever asks for a new sheet. It names them, so that two people's sheets differ. */
export interface CreatedSheet {
  readonly id: string
  readonly pos: number
  readonly title: string
}

export interface EditingGrid {
  /** Writes what somebody is typing. Missing where nobody can type, undefined where nobody does. */
  finishTyping?(): Promise<void> | undefined
  serializeSelections(): SelectionSnapshot
  selectRanges(ranges: readonly RangeJson[]): void
}

export interface WorkbookActionOptions {
  readonly dataBridge: EditingDataBridge
  readonly uiBridge: EditingUIBridge
  readonly undoRedo?: UndoHistory | null
  readonly transport?: Transport | null
}

/** Handed to the app's interface once an edit is done */
export interface DoneOptions {
  /** Whether the interface forgets which cells were copied. `ViewerWorkbookAction` has it do so unless told otherwise. */
  readonly resetCopySelection?: boolean
}
