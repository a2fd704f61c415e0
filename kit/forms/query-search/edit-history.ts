import type { Block } from './blocks.ts'
import type { CaretRange } from './caret.ts'

/** What an editor shows at one moment */
export interface EditorState {
  readonly blocks: readonly Block[]
  readonly range: CaretRange
}

interface StatefulEditor {
  showState(state: EditorState): void
}

export class ChangeBlocksCommand {
  readonly #editor: StatefulEditor
  readonly #before: EditorState
  readonly #after: EditorState

  constructor(editor: StatefulEditor, before: EditorState, after: EditorState) {
    this.#editor = editor
    this.#before = before
    this.#after = after
  }

  execute(): void {
    this.#editor.showState(this.#after)
  }

  unExecute(): void {
    this.#editor.showState(this.#before)
  }
}

export class CommandManager {
  readonly undoCommands: ChangeBlocksCommand[] = []
  redoCommands: ChangeBlocksCommand[] = []

  pushCommand(command: ChangeBlocksCommand): void {
    this.undoCommands.push(command)
    this.redoCommands = []
  }

  undo(): void {
    const command = this.undoCommands.pop()
    if (!command) return
    command.unExecute()
    this.redoCommands.push(command)
  }

  redo(): void {
    const command = this.redoCommands.pop()
    if (!command) return
    command.execute()
    this.undoCommands.push(command)
  }
}

const nothing: EditorState = { blocks: [], range: { start: 0, end: 0, collapsed: true } }

/** What an editor has shown, so that it can be undone. Each change begins with the state in which the last one ended. */
export class RecordedStates {
  readonly #editor: StatefulEditor
  readonly #commands = new CommandManager()
  /** Where the next change begins */
  #last = nothing

  constructor(editor: StatefulEditor) {
    this.#editor = editor
  }

  get blocks(): readonly Block[] {
    return this.#last.blocks
  }

  /** The first content comes from the owner, so undoing must not take it away. Later on, nothing begins anew. */
  beginWith(blocks: readonly Block[]): void {
    if (this.#commands.undoCommands.length === 0) this.#last = { blocks, range: nothing.range }
  }

  record(state: EditorState): void {
    this.#commands.pushCommand(new ChangeBlocksCommand(this, this.#last, state))
    this.#last = state
  }

  undo(): void {
    this.#commands.undo()
  }

  redo(): void {
    this.#commands.redo()
  }

  /** For the commands that are undone or done again. */
  showState(state: EditorState): void {
    this.#last = state
    this.#editor.showState(state)
  }
}
