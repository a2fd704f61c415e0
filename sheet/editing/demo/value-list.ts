/*
 * Shows a list of texts below the editor's input and keeps track of the marked one by its index.
 * Arrow keys move the mark, and Enter or a click puts the text into the editor and ends the edit.
 */
import type { CellEditor, ValidationListMenu } from '../../index.ts'

/** The values that a cell may have, below its editor. Choosing one ends the edit. */
export class ValueList implements ValidationListMenu {
  readonly #element = document.createElement('ul')
  readonly #editor: CellEditor
  /**
   * Position of the marked item, or -1 while none is marked, which makes activeItem undefined.
   */
  #index = -1

  constructor(editor: CellEditor) {
    this.#editor = editor
    const element = this.#element
    element.className = 'value-list orli-sh-editor-comp'
    element.role = 'listbox'
    element.hidden = true
    // The input keeps the focus.
    element.addEventListener('mousedown', event => event.preventDefault())
    element.addEventListener('click', ({ target }) => this.#choose(target as Element))
    document.body.append(element)
  }

  get activeItem(): Element | undefined {
    return this.#element.children[this.#index]
  }

  isVisible(): boolean {
    return !this.#element.hidden
  }

  show(texts: readonly string[]): void {
    const items = texts.map(text => {
      const item = document.createElement('li')
      item.role = 'option'
      item.textContent = text
      return item
    })
    this.#element.replaceChildren(...items)
    this.#element.hidden = false
    const { left, bottom } = this.#editor.input.element.getBoundingClientRect()
    Object.assign(this.#element.style, { left: `${left}px`, top: `${bottom}px` })
    // A list shown anew starts without a mark, so Enter chooses nothing until an arrow has been
    // pressed.
    this.#mark(-1)
  }

  hide(): void {
    this.#element.hidden = true
  }

  onUp(): void {
    this.#mark(Math.max(this.#index - 1, 0))
  }

  onDown(): void {
    // Stops at the last item: with three items, index 2 stays 2. In an empty list the result is
    // -1, so nothing is marked.
    this.#mark(Math.min(this.#index + 1, this.#element.childElementCount - 1))
  }

  onEnter(): void {
    if (this.activeItem) this.#choose(this.activeItem)
  }

  #choose(item: Element): void {
    // A click may also hit the list element itself, whose role is listbox.
    if (item.role !== 'option') return
    // The text has to be set first, since finishEditing reads the value from the input.
    this.#editor.setValue(item.textContent)
    void this.#editor.finishEditing()
  }

  #mark(index: number): void {
    this.#index = index
    for (const [at, item] of [...this.#element.children].entries()) {
      item.ariaSelected = String(at === index)
    }
  }
}
