import { childElements, type SvgElement } from './svg-element.ts'

/** New names for the elements of a drawing that have any: its own may mean something in the page that shows it. */
export class NewIds {
  /** by the file's own names */
  readonly #ids = new Map<string, string>()
  readonly #byElement = new Map<SvgElement, string>()

  constructor(root: SvgElement) {
    this.#addAll(root)
  }

  of(element: SvgElement): string | undefined {
    return this.#byElement.get(element)
  }

  /** Of the element that addresses mean by the file's own name. */
  find(id: string): string | undefined {
    return this.#ids.get(id)
  }

  /** Of several elements with the same name, addresses mean the first. */
  #addAll(element: SvgElement): void {
    const id = element.attributes.get('id')
    if (id !== undefined && !this.#ids.has(id)) {
      const name = `i${this.#ids.size}`
      this.#ids.set(id, name)
      this.#byElement.set(element, name)
    }
    for (const child of childElements(element)) this.#addAll(child)
  }
}
