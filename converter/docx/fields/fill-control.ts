import { readFlag } from '../../drawing/read-values.ts'
import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { hasOn } from '../property-values.ts'

/** The control with a text in the place of all that it holds. `properties` are its own (`w:sdtPr`). */
export function fillControl(control: XmlElement, text: string, properties: XmlElement): XmlElement {
  return new ControlWriter(text, properties).write(control)
}

/** Good for a single `write`, as it remembers whether the text is written. */
class ControlWriter {
  /** The look of what is filled in, which a hint that stands in the control until then doesn't have */
  readonly #look: XmlElement | undefined
  readonly #letters: XmlElement
  readonly #isHint: boolean
  #isWritten = false

  constructor(text: string, properties: XmlElement) {
    const hasLines = hasOn(properties, 'w:text') && isMultiLine(properties)
    this.#letters = lettersOf(hasLines ? text.split(/\r?\n/) : [text])
    this.#isHint = hasOn(properties, 'w:showingPlcHdr')
    this.#look = childElement(properties, 'w:rPr')
  }

  /** The first text in the element becomes the control's, and the others go. */
  write(element: XmlElement): XmlElement {
    const written = this.#replace(element)
    return this.#isWritten ? written : this.#insert(written)
  }

  #replace(element: XmlElement): XmlElement {
    if (element.name === 'w:t' || element.name === 'w:sym') return this.#next()
    const replaced = replaceChildren(element, child => this.#replace(child))
    if (element.name !== 'w:r' || !this.#isHint) return replaced
    const others = replaced.children.filter(child => !isElement(child) || child.name !== 'w:rPr')
    return { ...replaced, children: this.#look ? [this.#look, ...others] : others }
  }

  /** The control's text at the first place for one, and none at the others */
  #next(): XmlElement {
    if (this.#isWritten) return lettersOf([])
    this.#isWritten = true
    return this.#letters
  }

  /** An empty control has no text yet. */
  #insert(element: XmlElement): XmlElement {
    const isPlace =
      element.name === 'w:p' || (element.name === 'w:sdtContent' && !hasBlocks(element))
    if (this.#isWritten) return element
    if (!isPlace) return replaceChildren(element, child => this.#insert(child))
    const run = makeElement('w:r', {}, [this.#look, this.#next()])
    return { ...element, children: [...element.children, run] }
  }
}

const hasBlocks = (element: XmlElement): boolean =>
  elements(element).some(({ name }) => /^w:(?:p|tc|tr|tbl|sdt)$/.test(name))

const isMultiLine = (properties: XmlElement): boolean =>
  readFlag(childElement(properties, 'w:text')?.attributes['w:multiLine'])

const lineBreak = makeElement('w:br')

/** Line breaks stand among the letters, where `RunReader` takes them, too: so any text can be replaced by several lines. */
const lettersOf = (lines: readonly string[]): XmlElement =>
  makeElement(
    'w:t',
    { 'xml:space': 'preserve' },
    lines.flatMap((line, index) => (index > 0 ? [lineBreak, line] : [line])),
  )
