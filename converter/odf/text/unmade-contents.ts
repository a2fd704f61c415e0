import { levelCount } from '../../docx/text-limits.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { openField } from './fields.ts'

/** Scripts leave tables of contents to the office program, and only say how these are to look. */
export function isUnmadeContents(element: XmlElement): boolean {
  return element.name === 'text:table-of-content' && !childElement(element, 'text:index-body')
}

/** What stands above the entries, as a text of its own. */
export function contentsTitle(contents: XmlElement): XmlElement {
  const source = childElement(contents, 'text:table-of-content-source')
  const title = childElement(source, 'text:index-title-template')
  return makeElement('office:text', {}, title ? [{ ...title, name: 'text:p' }] : [])
}

export function contentsField(contents: XmlElement): XmlElement {
  const source = childElement(contents, 'text:table-of-content-source')
  const levels = Number(source?.attributes['text:outline-level']) || levelCount
  const field = openField(`TOC \\o "1-${Math.min(levels, levelCount)}"`)
  return makeElement(
    'w:p',
    {},
    field.map(part => makeElement('w:r', {}, [part])),
  )
}
