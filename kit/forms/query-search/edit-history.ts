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
