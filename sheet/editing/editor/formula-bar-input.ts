import { cellValueToEditorText } from '../../cell/editor-text.ts'
import type { GridInstance } from '../../grid/grid-instance.ts'
import { CellInput, type CellInputOwner, type SharedInputParts } from './cell-input.ts'

/** Shows the text of the active cell apart from the grid, without its fonts. One can type into both. */
export class FormulaBarInput extends CellInput {
  /** Holds the input. The page puts it where its formula bar is. */
  readonly root = document.createElement('div')
  protected override readonly isFixed = true
  readonly #grid: GridInstance

  constructor(grid: GridInstance, owner: CellInputOwner, parts: SharedInputParts) {
    super(owner, parts)
    this.#grid = grid
    this.showsFonts = false
    this.isFullEditMode = true
    this.element.classList.add('formula-bar-input')
    this.element.inputMode = ''
    this.root.append(this.element)
    const { signal } = this.listening
    // Outside the grid, keys don't reach it by themselves.
    this.root.addEventListener('keydown', event => grid.editors.handleKey(event), { signal })
    for (const name of ['copy', 'cut'] as const) {
      this.element.addEventListener(name, event => this.#copyText(event), { signal })
    }
    const show = (): void => this.#showCell()
    grid.addHook('highlightchanged', show)
    grid.addHook('afterRender', show)
    signal.addEventListener('abort', () => {
      grid.removeHook('highlightchanged', show)
      grid.removeHook('afterRender', show)
      this.root.remove()
    })
    this.#showCell()
  }

  override close(): void {
    super.close()
    this.isFullEditMode = true
    this.element.inputMode = ''
    this.#showCell()
  }

  /** Copies the text alone. The browser would add the look of the bar, and cells would take that over from a paste. */
  #copyText(event: ClipboardEvent): void {
    const range = this.getSelection()
    if (!range || range.start === range.end) return
    event.preventDefault()
    const text = this.textList.getPlainText().slice(range.start, range.end)
    event.clipboardData?.setData('text/plain', text)
    if (event.type === 'cut') this.insertText('')
  }

  /** Shows the text with which an edit of the selected cell would begin. */
  #showCell(): void {
    const { sheet } = this.#grid
    const range = this.#grid.getHighlightRange()
    if (this.isActive || !sheet || !range) return
    const text = String(cellValueToEditorText(sheet, range.from.row, range.from.col))
    if (text !== this.textList.getPlainText()) this.setValue(text)
  }
}
