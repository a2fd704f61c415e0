import { readFlag } from '../../drawing/read-values.ts'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { textIn } from '../text/text-in.ts'

/**
 * The index of the first block in which a table of contents is to be made, or -1. Such a table names all headings of the
 * text, so it can't be made before all of that is read.
 */
export function findEmptyContents(
  blocks: readonly XmlElement[],
  updatesFields: () => boolean,
): number {
  const search = new ContentsSearch(updatesFields)
  return blocks.findIndex(block => search.endsIn(block))
}

/** Goes through a text, as the field of a table of contents may end in a later paragraph than it began. */
class ContentsSearch {
  readonly #updatesFields: () => boolean
  /** The field of a table of contents is open, and has no text by now. */
  #isOpen = false
  /**
   * The paragraph has but a note that its table of contents is still to be made ("Update this field"), which the table
   * replaces.
   */
  #hasNote = false

  constructor(updatesFields: () => boolean) {
    this.#updatesFields = updatesFields
  }

  /**
   * Whether a table of contents without any text ends in the element. Elements have to be passed in the order of the text.
   */
  endsIn(element: XmlElement): boolean {
    const { name, attributes } = element
    const mark = attributes['w:fldCharType']
    if (name === 'w:fldSimple' && isContents(attributes['w:instr'])) return !textIn(element)
    if (mark === 'end' && this.#isOpen) return true
    if (mark === 'begin') this.#hasNote &&= isDirty(element) || this.#updatesFields()
    else if (name === 'w:p') this.#hasNote = isUpdateNote(element)
    else if (name === 'w:instrText' && isContents(ownText(element))) this.#isOpen = true
    else if (name === 'w:t' && ownText(element) && !this.#hasNote) this.#isOpen = false
    return elements(element).some(child => this.endsIn(child))
  }
}

const isContents = (code = '') => /^\s*TOC\b/i.test(code)

/** Whether a mark that begins a field says that its result is out of date. */
export const isDirty = ({ attributes }: XmlElement): boolean => readFlag(attributes['w:dirty'])

/** "Update this field": the paragraph holds all of a list of contents, but no entry with a page. */
export function isUpdateNote(paragraph: XmlElement): boolean {
  const marks = elements(paragraph)
    .flatMap(elements)
    .map(({ name, attributes }) => attributes['w:fldCharType'] ?? name)
  const fields = marks.filter(mark => mark === 'begin').length
  return fields === 1 && marks.includes('end') && !marks.includes('w:tab')
}
