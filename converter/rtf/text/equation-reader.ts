import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Destination } from '../destination.ts'

interface OpenElement {
  name?: string
  text: string
  /** how the letters of a run look */
  readonly look: XmlElement[]
  children: XmlElement[]
}

const open = (): OpenElement => ({ text: '', look: [], children: [] })

/** The looks of letters, by the word that names them and the number behind it */
const looks: ReadonlyMap<string, readonly string[]> = new Map([
  ['msty', ['p', 'b', 'i', 'bi']],
  ['mscr', ['roman', 'script', 'fraktur', 'double-struck', 'sans-serif', 'monospace']],
])

/**
 * Reads equations. Their groups are named as the elements of modern files, with an "m" before the name: "mf" is `m:f`, a
 * fraction.
 */
export class EquationReader implements Destination {
  readonly #outer: OpenElement[] = []
  #element = open()
  /** of the elements so far */
  count = 0

  /** What stands in the paragraph. */
  get equations(): readonly XmlElement[] {
    return this.#element.children
  }

  openGroup(): void {
    this.#outer.push(this.#element)
    this.#element = open()
  }

  closeGroup(): void {
    const { name, text, look, children } = this.#element
    this.#element = this.#outer.pop() ?? open()
    if (name === undefined) {
      this.#element.text += text
      // Most groups without a name stand alone in another one: what is in them isn't copied at each end.
      if (this.#element.children.length === 0) this.#element.children = children
      else for (const child of children) this.#element.children.push(child)
      return
    }
    this.count++
    this.#element.children.push(
      name === 'm:r'
        ? makeElement(name, {}, [makeElement('m:rPr', {}, look), makeElement('m:t', {}, [text])])
        : makeElement(name, { 'm:val': text.trim() || undefined }, children),
    )
  }

  control(word: string, value = 0): void {
    const look = looks.get(word)?.[value]
    if (look) this.#element.look.push(makeElement(`m:${word.slice(1)}`, { 'm:val': look }))
    else if (/^m[a-zA-Z]/.test(word)) this.#element.name ??= `m:${word.slice(1)}`
  }

  text(text: string): void {
    this.#element.text += text.replace(/[\r\n]/g, '')
  }
}
