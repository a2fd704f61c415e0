import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'

/** The comments of one text. */
export class Annotations {
  readonly #text: XmlElement
  /** The names of comments that have an end, as they are about a stretch of text. Listed for the first comment. */
  #stretched: ReadonlySet<string> | undefined
  readonly #comments: XmlElement[] = []
  readonly #ids = new Map<string, number>()

  constructor(text: XmlElement) {
    this.#text = text
  }

  /** What stands for the comment in the text, or begins what it is about. */
  add(element: XmlElement, blocks: readonly XmlElement[]): XmlElement {
    const textOf = (name: string) => {
      const child = childElement(element, name)
      return child && ownText(child)
    }
    const id = this.#comments.length + 1
    const attributes = { 'w:id': id, 'w:author': textOf('dc:creator'), 'w:date': textOf('dc:date') }
    this.#comments.push(makeElement('w:comment', attributes, blocks))
    const name = element.attributes['office:name']
    this.#stretched ??= new Set(listEnds(this.#text))
    if (name === undefined || !this.#stretched.has(name)) return referenceTo(id)
    this.#ids.set(name, id)
    return makeElement('w:commentRangeStart', { 'w:id': id })
  }

  /** What ends the text that a comment is about. */
  end({ attributes }: XmlElement): XmlElement[] {
    const id = this.#ids.get(attributes['office:name'] ?? '')
    if (id === undefined) return []
    return [makeElement('w:commentRangeEnd', { 'w:id': id }), referenceTo(id)]
  }

  makePart(): XmlElement {
    return makeElement('w:comments', {}, this.#comments)
  }
}

const referenceTo = (id: number) =>
  makeElement('w:r', {}, [makeElement('w:commentReference', { 'w:id': id })])

function listEnds(parent: XmlElement): string[] {
  return elements(parent).flatMap(child =>
    child.name === 'office:annotation-end'
      ? [child.attributes['office:name'] ?? '']
      : listEnds(child),
  )
}
