import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { BuiltPackage } from './built-package.ts'
import type { ReadingBudget } from './reading-budget.ts'

/** Where a Word file has the part of this name. */
export const documentPart = (name: string) => `word/${name}.xml`

/** A Word file that is made of a text in another format. */
export class BuiltDocument extends BuiltPackage {
  /** of headers and footers that `addPageTextOfBody` has named */
  #pageTextCount = 0

  constructor(budget: ReadingBudget) {
    super(documentPart('document'), budget)
  }

  /** `blocks` end with the last section's properties, if it has any. `pageColor` has six hex digits. */
  addText(blocks: readonly XmlElement[], pageColor?: string): void {
    const ground = pageColor ? makeElement('w:background', { 'w:color': pageColor }) : undefined
    const body = makeElement('w:body', {}, blocks)
    this.add(this.mainPart, makeElement('w:document', {}, [ground, body]))
  }

  /** Adds what the text refers to, and gives the id by which it does. */
  addBeside(type: string, content: XmlElement, target = documentPart(type)): string {
    this.add(target, content)
    return this.relate(this.mainPart, { type, target, external: false })
  }

  /** Adds a header or footer, and gives the id by which sections refer to it. */
  addPageText(kind: 'header' | 'footer', blocks: readonly XmlElement[], target: string): string {
    const root = makeElement(kind === 'header' ? 'w:hdr' : 'w:ftr', {}, blocks)
    return this.addBeside(kind, root, target)
  }

  /** The same for one that was read like the body, so that its pictures and links have the ids of those in the body. */
  addPageTextOfBody(kind: 'header' | 'footer', blocks: readonly XmlElement[]): string {
    const target = documentPart(`${kind}${++this.#pageTextCount}`)
    this.shareRelationships(this.mainPart, target)
    return this.addPageText(kind, blocks, target)
  }
}
