import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from './drawing-parts.ts'

/** Ways through a presentation, as modern files name them. */
const jumps: ReadonlyMap<string, string> = new Map([
  ['next-page', 'nextslide'],
  ['previous-page', 'previousslide'],
  ['first-page', 'firstslide'],
  ['last-page', 'lastslide'],
])

/** The part of a shape that says what it is called, what it shows and where a click on it leads. */
export function makeNames(name: string, shape: XmlElement, parts: DrawingParts): XmlElement {
  const textOf = (part: XmlElement | undefined) => (part && ownText(part).trim()) || undefined
  const descr = textOf(childElement(shape, 'svg:desc')) ?? textOf(childElement(shape, 'svg:title'))
  const names = { name: shape.attributes['draw:name'], descr }
  return makeElement(name, {}, [makeElement('p:cNvPr', names, [makeLink(shape, parts)])])
}

function makeLink(shape: XmlElement, parts: DrawingParts): XmlElement | undefined {
  const events = childElement(shape, 'office:event-listeners')
  for (const { attributes } of events ? elements(events) : []) {
    const jump = jumps.get(attributes['presentation:action'] ?? '')
    if (jump) {
      return makeElement('a:hlinkClick', { action: `ppaction://hlinkshowjump?jump=${jump}` })
    }
    const id = parts.addLink(attributes['xlink:href'] ?? '')
    if (id !== undefined) return makeElement('a:hlinkClick', { 'r:id': id })
  }
  return undefined
}
