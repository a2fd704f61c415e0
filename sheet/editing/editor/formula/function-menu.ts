/*
 * Offers function names that begin with the typed text, and hands the chosen one to the callback
 * from the constructor. `query` fills the list, then `align` places it and ties it to the input;
 * the arrow methods and `select` work on what these have set. The focus stays in the input, so the
 * marked item is announced through `aria-activedescendant`. An empty list of names means that the
 * menu is closed.
 */
import { functionNames } from '../../../formula/functions/function-signatures.ts'
import { createId } from '../../../shared/create-id.ts'
import type { FormulaMenu } from '../input-companions.ts'
import './function-menu.css'

const shownCount = 8

/** The engine's own functions, below the input */
export class FunctionMenu implements FormulaMenu {
  readonly #list = document.createElement('ul')
  readonly #id = createId()
  readonly #onSelect: (name: string) => void
  #names: readonly string[] = []
  #index = 0
  /** The input that the list stands below */
  #input: HTMLElement | null = null

  constructor(onSelect: (name: string) => void) {
    this.#onSelect = onSelect
    const list = this.#list
    list.className = 'formula-menu'
    list.role = 'listbox'
    list.hidden = true
    // On "mousedown", as a click would come after the input has lost the focus.
    list.addEventListener('mousedown', event => {
      // Keeps the focus in the input, where typing goes on after the choice.
      event.preventDefault()
      event.stopPropagation()
      // The children stand in the order of `#names`, so the index of the pressed item finds its
      // name. A press between items gives -1 and chooses nothing.
      const index = [...list.children].findIndex(item => item.contains(event.target as Node))
      if (index !== -1) onSelect(this.#names[index]!)
    })
    document.body.append(list)
  }

  isExpanded(): boolean {
    return this.#names.length > 0
  }

  hasSelectableFormulas(): boolean {
    return this.isExpanded()
  }

  /** Shows the functions whose names begin so. `align` then places the list and marks its first item. */
  query(text: string): void {
    const start = text.toUpperCase()
    const names: string[] = []
    for (const name of functionNames) {
      if (name.startsWith(start)) names.push(name)
      if (names.length === shownCount) break
    }
    // Also drops the former input and its attribute, so `align` has to follow each query.
    this.collapse()
    if (names.length === 0) return
    this.#names = names
    this.#list.replaceChildren(...names.map((name, index) => this.#createItem(name, index)))
    this.#list.hidden = false
  }

  align(input: HTMLElement): void {
    if (!this.isExpanded()) return
    this.#input = input
    const { left, bottom } = input.getBoundingClientRect()
    this.#list.style.left = `${left}px`
    this.#list.style.top = `${bottom}px`
    this.#mark(0)
  }

  /** There is no assistant that could write formulas. */
  showAiItem(): boolean {
    return false
  }

  select(): void {
    // Undefined while the menu is closed, and then nothing is chosen.
    const name = this.#names[this.#index]
    if (name) this.#onSelect(name)
  }

  selectNext(): void {
    this.#mark(this.#index + 1)
  }

  selectPrev(): void {
    this.#mark(this.#index - 1)
  }

  collapse(): void {
    this.#names = []
    this.#list.hidden = true
    // Has to come before the input is forgotten, or the attribute would go on naming an item of a
    // closed list.
    this.#input?.removeAttribute('aria-activedescendant')
    this.#input = null
  }

  destroy(): void {
    this.collapse()
    this.#list.remove()
  }

  #createItem(name: string, index: number): HTMLElement {
    const item = document.createElement('li')
    item.id = `${this.#id}-${index}`
    item.role = 'option'
    item.textContent = name
    return item
  }

  #mark(index: number): void {
    const count = this.#names.length
    // Wraps round at both ends: of 5 names, -1 becomes 4 and 5 becomes 0.
    this.#index = (index + count) % count
    for (const [at, item] of [...this.#list.children].entries()) {
      item.ariaSelected = String(at === this.#index)
    }
    // The same id as in `#createItem`; the two have to be built alike.
    this.#input?.setAttribute('aria-activedescendant', `${this.#id}-${this.#index}`)
  }
}
