import { countingFormatOf } from '../counting-formats.ts'
import { makeElement } from '../xml/make-element.ts'
import { elements, type XmlElement } from '../xml/xml-element.ts'

/** The modern names of what lists consist of. `OlderElements` has already renamed what paragraphs have, too. */
const names: ReadonlyMap<string, string> = new Map([
  ['w:listDef', 'w:abstractNum'],
  ['w:list', 'w:num'],
  ['w:ilst', 'w:abstractNumId'],
])

/** `lists` are those of an older file, as `OlderElements` gives them. */
export function makeNumbering(lists: readonly (XmlElement | string)[]): XmlElement {
  return makeElement(
    'w:numbering',
    {},
    lists.flatMap(list => (typeof list === 'string' ? [] : renamed(list))),
  )
}

function renamed(element: XmlElement): XmlElement {
  const { name, attributes } = element
  if (name === 'w:nfc') {
    return makeElement('w:numFmt', { 'w:val': countingFormatOf(Number(attributes['w:val'])) })
  }
  const own = { ...attributes, 'w:abstractNumId': attributes['w:listDefId'] }
  return makeElement(names.get(name) ?? name, own, elements(element).map(renamed))
}
