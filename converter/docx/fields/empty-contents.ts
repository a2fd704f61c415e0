import { readFlag } from '../../drawing/read-values.ts'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { textIn } from '../text/text-in.ts'

/** The block in which a table of contents is to be made, or -1. It names all headings, also those that aren't read yet. */
export function findEmptyContents(
  blocks: readonly XmlElement[],
  updatesFields: () => boolean,
): number {
  // Its field may end in a later paragraph than it began.
  let isOpen = false
  let hasNote = false
  const endsEmpty = (element: XmlElement): boolean => {
    // A text that only says that the contents are still to be made gives way to them.
    if (element.name === 'w:p') hasNote = isUpdateNote(element)
    if (element.name === 'w:fldChar' && element.attributes['w:fldCharType'] === 'begin') {
      hasNote &&= isDirty(element) || updatesFields()
    }
    if (element.name === 'w:fldSimple' && isContents(element.attributes['w:instr']))
      return !textIn(element)
    if (element.name === 'w:instrText' && isContents(ownText(element))) isOpen = true
    if (element.name === 'w:t' && ownText(element) && !hasNote) isOpen = false
    const isEnd = element.attributes['w:fldCharType'] === 'end'
    return (isOpen && isEnd) || elements(element).some(endsEmpty)
  }
  return blocks.findIndex(endsEmpty)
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
