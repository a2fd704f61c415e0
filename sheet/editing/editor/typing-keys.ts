import type { GridInstance } from '../../grid/grid-instance.ts'
import type { OpenSource } from '../../grid/hooks/grid-hooks.ts'
import type { EditingKeys } from '../../grid/input/editor-manager.ts'
import type { SelectionKeys } from '../../grid/input/selection-keys.ts'
import type { CellEditor } from './cell-editor.ts'

/** Begins and ends edits by keys and double clicks. An open input keeps the keys that are for its text. */
export class TypingKeys implements EditingKeys {
  readonly #grid: GridInstance
  readonly #editor: CellEditor

  constructor(grid: GridInstance, editor: CellEditor) {
    this.#grid = grid
    this.#editor = editor
    grid.addHook('afterOnCellDblClick', (_, _event, { row, col }) => {
      if (row >= 0 && col >= 0) void this.#open('mouse')
    })
  }

  focus(): void {
    this.#editor.input.focus(true)
  }

  isOpened(): boolean {
    return this.#editor.isOpened()
  }

  finish(isDropped: boolean): Promise<void> {
    return this.#editor.finishEditing(isDropped)
  }

  describe(text: string): void {
    this.#editor.describe(text)
  }

  destroy(): void {
    this.#editor.destroy()
  }

  handle(event: KeyboardEvent, selection: SelectionKeys): boolean {
    const { key, shiftKey } = event
    const editor = this.#editor
    const isOpened = editor.isOpened()
    if (key === 'F2' && !shiftKey) {
      void this.#open('f2')
      return true
    }
    if (key === 'Enter' && !event.ctrlKey && !event.metaKey && !event.altKey) {
      void this.#onEnter(shiftKey, selection)
      return true
    }
    if (!isOpened) return false
    if (key === 'Escape') {
      void editor.finishEditing(true)
      return true
    }
    if (key === 'Tab') {
      void this.#leaveCell().then(() => selection.onTab(shiftKey))
      return true
    }
    const leaves = (key.startsWith('Arrow') && !event.altKey) || key.startsWith('Page')
    if (leaves) void editor.finishEditing()
    return false
  }

  async #open(source: OpenSource): Promise<void> {
    const cell = this.#grid.selections.multiSelections.getHighlightCoord()
    if (!cell || this.#grid.isReadonly()) return
    await this.#editor.beginEditing(cell, null, 'tail', source)
    this.#editor.enableFullEditMode()
  }

  /** The next cell doesn't wait until this one is written: what is typed meanwhile is for the next one. */
  #leaveCell(): Promise<void> {
    void this.#editor.finishEditing()
    return this.#editor.untilBack()
  }

  /** After a row of cells that Tab has ended, the next row begins below the first of them. */
  async #onEnter(isBackward: boolean, selection: SelectionKeys): Promise<void> {
    const isMultiple = selection.isMultiple()
    if (!this.#editor.isOpened() && !isMultiple) {
      await this.#open('enter')
      return
    }
    await this.#leaveCell()
    if (!isMultiple) selection.returnToTabStart()
    selection.step(isBackward ? 'up' : 'down')
  }
}
