import type { RowIndex } from '../table-types.ts'

/** The elements of the rows that are drawn. Each stands under one index: the last that it was given. */
export class RowElements {
  readonly #elements = new Map<RowIndex, HTMLElement>()
  readonly #indexes = new WeakMap<HTMLElement, RowIndex>()

  get(index: RowIndex): HTMLElement | undefined {
    return this.#elements.get(index)
  }

  set(index: RowIndex, element: HTMLElement): void {
    if (this.#indexes.get(element) !== index) this.delete(element)
    this.#elements.set(index, element)
    this.#indexes.set(element, index)
  }

  /** Another row may have taken the index meanwhile. */
  delete(element: HTMLElement): void {
    const index = this.#indexes.get(element)
    if (index !== undefined && this.#elements.get(index) === element) this.#elements.delete(index)
    this.#indexes.delete(element)
  }
}
