import type { GridInstance } from '../../grid/grid-instance.ts'
import type { OpenSource } from '../../grid/hooks/grid-hooks.ts'
import { disableViewEvent, isViewEventDisabled } from '../../grid/input/view-event.ts'
import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { Coord } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'
import type { WorkbookAction } from '../action/workbook-action.ts'
import type { CellEditor } from './cell-editor.ts'

/** Whoever writes in the formula bar, or puts in a function, doesn't choose a value. */
const withoutList: ReadonlySet<OpenSource> = new Set(['top', 'function'])

/** Has the host offer the values that a cell may have, while it is edited. */
export class ValidationLists {
  readonly #grid: GridInstance
  readonly #editor: CellEditor
  readonly #getAction: () => WorkbookAction
  /** Counts the edits: a list that comes after the end of its own isn't shown. */
  #edit = 0

  constructor(grid: GridInstance, editor: CellEditor, getAction: () => WorkbookAction) {
    this.#grid = grid
    this.#editor = editor
    this.#getAction = getAction
    grid.addHook('beforeOnCellMouseDown', (_, event, cell) => this.#press(event, cell))
    grid.addHook('openEditor', (_, row, col, _focusMode, source) => {
      if (!withoutList.has(source)) void this.#show(row, col)
    })
    grid.addHook('closeEditor', () => {
      this.#edit += 1
      grid.getUIBridge().editor.validationList.hide()
    })
  }

  /** Begins an edit with the list open, where the arrow of a list is pressed. */
  #press(event: MouseEvent, pressed: Coord): void {
    const grid = this.#grid
    if (grid.isReadonly() || isContextClick(event) || isViewEventDisabled(event)) return
    const range = toCellRange(grid.sheet, pressed)
    const cell = range.getTopLeftCorner()
    const bound = grid.view.getRangeViewBound(range)
    // A mouse has pointed to the arrow before it presses, but a finger hasn't.
    if (!grid.getPlugin('orliValidation')?.pointAt(event, cell, bound)) return
    disableViewEvent(event)
    event.stopPropagation()
    void this.#open(cell)
  }

  async #open(cell: Coord): Promise<void> {
    await this.#editor.finishEditing()
    this.#grid.selectCell(cell.row, cell.col, cell.row, cell.col, false)
    await this.#editor.beginEditing(cell, null, 'tail', 'validation')
    this.#editor.enableFullEditMode()
  }

  async #show(row: number, col: number): Promise<void> {
    const { sheet } = this.#grid
    const rule = sheet?.getValidationPlugin()?.getCellValidation(row, col)
    if (!sheet || !rule) return
    const edit = this.#edit
    const items = await this.#getAction().dataBridge.createListRangeItems(
      sheet.sheetId,
      rule.id,
      row,
      col,
    )
    if (edit !== this.#edit || items.length === 0) return
    this.#grid.getUIBridge().editor.validationList.show(sheet, row, col, items)
  }
}
