import { elements, type XmlElement } from '../../xml/xml-element.ts'

/** Counts the columns that their author ended: those of a section may have different widths. */
export class ColumnBreaks {
  #count = 0

  /** How many of them are above the block's text. */
  next(block: XmlElement): number {
    const isBreak = [...findContent(block)].map(({ name }) => name === 'w:br')
    // A block with breaks alone stands above them.
    const text = isBreak.indexOf(false)
    const above = this.#count + (text === -1 ? 0 : text)
    this.#count += isBreak.filter(Boolean).length
    return above
  }

  /** Another section begins. */
  clear(): void {
    this.#count = 0
  }
}

const contentNames = new Set(['w:t', 'w:sym', 'm:t', 'w:drawing', 'w:pict', 'w:object'])

/** In order, the breaks that end columns, and what is to be seen between them. */
function* findContent(element: XmlElement): Generator<XmlElement, void> {
  const { name, attributes } = element
  if (contentNames.has(name) || (name === 'w:br' && attributes['w:type'] === 'column')) {
    yield element
    return
  }
  for (const child of elements(element)) yield* findContent(child)
}
