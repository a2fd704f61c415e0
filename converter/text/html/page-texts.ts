import type { BuiltDocument } from '../../container/built-document.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** The headers and footers of a web page that was written for a word processor. */
export class PageTexts {
  readonly #file: BuiltDocument
  /**
   * References to them, by the names that the page gives them. Style sheets, which refer to these, are read in lower case.
   */
  readonly #references = new Map<string, XmlElement>()

  constructor(file: BuiltDocument) {
    this.#file = file
  }

  add(name: string, kind: 'header' | 'footer', blocks: readonly XmlElement[]): void {
    const id = this.#file.addPageTextOfBody(kind, blocks)
    const place = { 'w:type': 'default', 'r:id': id }
    this.#references.set(name.toLowerCase(), makeElement(`w:${kind}Reference`, place))
  }

  /** Undefined for one that isn't there. */
  find(name: string | undefined): XmlElement | undefined {
    return this.#references.get(name ?? '')
  }
}
