import { type BuiltDocument, documentPart } from '../../container/built-document.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { ListNumbering } from './list-styles.ts'
import type { PageTextKind } from './page-layouts.ts'
import { type TextParts, TextWriter } from './text-writer.ts'

/** The headers and footers of a text, each written once into a part of its own. */
export class PageTexts {
  readonly #styles: OdfStyles
  readonly #partsOf: (part: string) => TextParts
  readonly #file: BuiltDocument
  readonly #ids = new Map<XmlElement, string>()
  #hasEvenPages = false

  constructor(styles: OdfStyles, partsOf: (part: string) => TextParts, file: BuiltDocument) {
    this.#styles = styles
    this.#partsOf = partsOf
    this.#file = file
  }

  /** Whether even pages have any of their own. */
  get hasEvenPages(): boolean {
    return this.#hasEvenPages
  }

  /** Gives the id by which the text refers to it. */
  add(kind: PageTextKind, text: XmlElement): string {
    const known = this.#ids.get(text)
    if (known !== undefined) return known
    this.#hasEvenPages ||= text.name.endsWith('-left')
    const target = documentPart(`${kind}${this.#ids.size + 1}`)
    const lists = new ListNumbering(this.#styles)
    const writer = new TextWriter(this.#styles, lists, this.#partsOf(target))
    const id = this.#file.addPageText(kind, writer.write(text), target)
    this.#ids.set(text, id)
    return id
  }
}
