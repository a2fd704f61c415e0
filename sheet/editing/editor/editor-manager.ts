/*
 * Puts one input into the grid's root element and routes events between the page, the grid's hooks
 * and the selection keys. Keys pass the hooks first and then SelectionKeys; menu requests end in
 * one of two hooks, depending on where they were made. When the highlight moves, the input gets a
 * new description.
 */
import { coordToLabel } from '../../formula/syntax/coord-labels.ts'
import { OUTLINE_INDEX } from '../../grid/geometry.ts'
import type { GridInstance } from '../../grid/grid-instance.ts'
import { isViewEventDisabled } from '../../grid/input/view-event.ts'
import { CellInput } from './cell-input.ts'
import { SelectionKeys } from './selection-keys.ts'

/** Holds the focus of a grid, and takes its keys and its requests for a context menu. */
export class EditorManager {
  readonly #hot: GridInstance
  readonly #input = new CellInput()
  readonly #keys: SelectionKeys
  readonly #listening = new AbortController()

  constructor(hot: GridInstance) {
    this.#hot = hot
    this.#keys = new SelectionKeys(hot)
    const { rootElement } = hot
    rootElement.append(this.#input.element)
    const { signal } = this.#listening
    rootElement.addEventListener('keydown', event => this.handleKey(event), { signal })
    rootElement.addEventListener('contextmenu', event => this.#onContextMenu(event), { signal })
    hot.addHook('highlightchanged', () => this.#describeCell())
  }

  focus(): void {
    this.#input.focus()
  }

  destroy(): void {
    this.#listening.abort()
    this.#input.element.remove()
  }

  handleKey(event: KeyboardEvent): void {
    const hot = this.#hot
    if (!hot.sheet) return
    // The hook has to run before the check below, so that a listener can disable the event. A key
    // that SelectionKeys doesn't handle keeps its default action and goes on to outer elements.
    hot.runHooks('beforeKeyDown', event)
    if (isViewEventDisabled(event) || !this.#keys.handle(event)) return
    event.preventDefault()
    event.stopPropagation()
  }

  #onContextMenu(event: MouseEvent): void {
    event.preventDefault()
    event.stopPropagation()
    // The key for the menu has no place on the page.
    const isByKeyboard = event.clientX <= 0 && event.clientY <= 0
    const cell = this.#hot.view.getCoordFromEvent(event)
    // The smaller index decides, so an outline beside the rows counts as well as one above the
    // columns. A request by key skips this, as its position tells nothing about a cell.
    const isInOutline = Math.min(cell.row, cell.col) <= OUTLINE_INDEX
    if (isInOutline && !isByKeyboard) this.#hot.runHooks('afterOnGroupContextMenu', event, cell)
    else this.#hot.runHooks('triggerContextMenu', event, isByKeyboard)
  }

  #describeCell(): void {
    const { sheet } = this.#hot
    const cell = this.#hot.selections.multiSelections.getHighlightCoord()
    // Without a sheet or a highlighted cell the former description stays.
    if (!sheet || !cell) return
    const shown = sheet.getCellTextDesc(cell.row, cell.col)?.v ?? ''
    this.#input.describe(`${coordToLabel(cell)} ${shown}`)
  }
}
