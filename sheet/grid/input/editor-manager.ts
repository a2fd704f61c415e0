import { isInOutline } from '../geometry.ts'
import { describeSelection } from './describe-selection.ts'
import { GridFocus } from './grid-focus.ts'
import type { InputGrid } from './input-grid.ts'
import { SelectionKeys } from './selection-keys.ts'
import { isViewEventDisabled } from './view-event.ts'

/** Takes the focus and the keys of a grid whose cells can be changed. */
export interface EditingKeys {
  focus(): void
  /** Whether somebody types into a cell. */
  isOpened(): boolean
  /** Writes what was typed, unless it is dropped. */
  finish(isDropped: boolean): Promise<void>
  /** What a screen reader says of the selection. */
  describe(text: string): void
  /** Answers whether the key is dealt with. Else it may move the selection. */
  handle(event: KeyboardEvent, selection: SelectionKeys): boolean
  destroy(): void
}

/** Holds the focus of a grid, and takes its keys and its requests for a context menu. */
export class EditorManager {
  readonly #grid: InputGrid
  readonly #focus = new GridFocus()
  readonly #keys: SelectionKeys
  readonly #listening = new AbortController()
  #editing: EditingKeys | undefined
  /** What screen readers were told of the selection */
  #description = ''

  constructor(grid: InputGrid) {
    this.#grid = grid
    this.#keys = new SelectionKeys(grid)
    const { rootElement } = grid
    rootElement.append(this.#focus.element)
    const { signal } = this.#listening
    rootElement.addEventListener('keydown', event => this.handleKey(event), { signal })
    rootElement.addEventListener('contextmenu', event => this.#onContextMenu(event), { signal })
    // The selected cells may change while the selection stays: a render tells.
    for (const name of ['highlightchanged', 'afterSelection', 'afterRender'] as const) {
      grid.addHook(name, () => this.#describeSelection())
    }
  }

  /** Hands focus and keys over to what edits cells. Before that, cells can only be looked at. */
  enableEditing(editing: EditingKeys): void {
    const hadFocus = document.activeElement === this.#focus.element
    this.#editing = editing
    this.#focus.element.remove()
    editing.describe(this.#description)
    if (hadFocus) editing.focus()
  }

  focus(): void {
    const target = this.#editing ?? this.#focus
    target.focus()
  }

  async finishEditing(isDropped = false): Promise<void> {
    await this.#editing?.finish(isDropped)
  }

  isEditing(): boolean {
    return this.#editing?.isOpened() ?? false
  }

  destroy(): void {
    this.#listening.abort()
    this.#editing?.destroy()
    this.#focus.element.remove()
  }

  handleKey(event: KeyboardEvent): void {
    const grid = this.#grid
    if (!grid.sheet) return
    grid.runHooks('beforeKeyDown', event)
    if (isViewEventDisabled(event)) return
    if (!this.#editing?.handle(event, this.#keys) && !this.#keys.handle(event)) return
    event.preventDefault()
    event.stopPropagation()
  }

  #onContextMenu(event: MouseEvent): void {
    event.preventDefault()
    event.stopPropagation()
    // The key for the menu has no place on the page.
    const isByKeyboard = event.clientX <= 0 && event.clientY <= 0
    const cell = this.#grid.view.getCoordFromEvent(event)
    if (isInOutline(cell) && !isByKeyboard)
      this.#grid.runHooks('afterOnGroupContextMenu', event, cell)
    else this.#grid.runHooks('triggerContextMenu', event, isByKeyboard)
  }

  #describeSelection(): void {
    const { sheet, selections } = this.#grid
    const text = sheet && describeSelection(sheet, selections.multiSelections)
    if (!text || text === this.#description) return
    this.#description = text
    const target = this.#editing ?? this.#focus
    target.describe(text)
  }
}
