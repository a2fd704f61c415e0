import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { BlockStack } from './tables/block-stack.ts'
import type { RowFormat } from './tables/row-format.ts'
import { type CharacterFormat, makeRunProperties } from './text/character-format.ts'
import type { FontTable } from './text/font-table.ts'
import { makeParagraphProperties, type ParagraphFormat } from './text/paragraph-format.ts'

/** What a text's looks refer to. */
export interface Looks {
  readonly fonts: FontTable
  readonly colors: readonly (string | undefined)[]
}

/** Writes one text of a document: its body, a header, a note. */
export class Story {
  readonly #looks: Looks
  readonly #blocks: BlockStack
  #runs: XmlElement[] = []
  #text = ''
  /** Of the text that waits to become a run. */
  #format: CharacterFormat = {}
  /** Texts of shapes that stand in the paragraph; they come after it. */
  #boxes: (readonly XmlElement[])[] = []

  constructor(looks: Looks) {
    this.#looks = looks
    this.#blocks = new BlockStack(looks.colors)
  }

  addText(text: string, format: CharacterFormat): void {
    if (format.isDeleted) return
    if (format !== this.#format) this.#endRun()
    this.#format = format
    this.#text += text
  }

  /** Something among the text: a tab, a picture, a part of a field. */
  addElement(element: XmlElement, format: CharacterFormat): void {
    if (format.isDeleted) return
    this.#endRun()
    this.#runs.push(this.#makeRun(element, format))
  }

  addBox(blocks: readonly XmlElement[]): void {
    this.#boxes.push(blocks)
  }

  beginField(instruction: string, format: CharacterFormat): void {
    this.#addFieldMark('begin', format)
    this.addElement(makeElement('w:instrText', {}, [instruction]), format)
    this.#addFieldMark('separate', format)
  }

  endField(format: CharacterFormat): void {
    this.#addFieldMark('end', format)
  }

  /** `mark` is the look of the sign that ends the paragraph. It gives an empty one its height. */
  endParagraph(format: ParagraphFormat, mark: CharacterFormat, section?: XmlElement): void {
    this.#endRun()
    const { fonts, colors } = this.#looks
    const { name, attributes, children } = makeParagraphProperties(format, colors)
    const look = makeRunProperties({ ...mark, isAsian: false }, fonts, colors)
    const properties = makeElement(name, attributes, [...children, look, section])
    const depth = format.depth ?? 0
    this.#blocks.add(makeElement('w:p', {}, [properties, ...this.#runs]), depth)
    this.#runs = []
    for (const block of this.#boxes.splice(0).flat()) this.#blocks.add(block, depth)
  }

  startRowFormat(format: ParagraphFormat): RowFormat {
    return this.#blocks.startRowFormat(format.depth ?? 1)
  }

  endCell(format: ParagraphFormat, mark: CharacterFormat): void {
    const depth = Math.max(format.depth ?? 1, 1)
    this.endParagraph({ ...format, depth }, mark)
    this.#blocks.endCell(depth)
  }

  endRow(format: ParagraphFormat): void {
    this.#blocks.endRow(Math.max(format.depth ?? 1, 1))
  }

  /** All of it. A text that no paragraph ends still counts. */
  finish(format: ParagraphFormat): XmlElement[] {
    this.#endRun()
    if (this.#runs.length > 0 || this.#boxes.length > 0) this.endParagraph(format, this.#format)
    return this.#blocks.finish()
  }

  #addFieldMark(type: string, format: CharacterFormat): void {
    this.addElement(makeElement('w:fldChar', { 'w:fldCharType': type }), format)
  }

  #endRun(): void {
    if (!this.#text) return
    const text = makeElement('w:t', { 'xml:space': 'preserve' }, [this.#text])
    this.#runs.push(this.#makeRun(text, this.#format))
    this.#text = ''
  }

  #makeRun(content: XmlElement, format: CharacterFormat): XmlElement {
    const { fonts, colors } = this.#looks
    return makeElement('w:r', {}, [makeRunProperties(format, fonts, colors), content])
  }
}
