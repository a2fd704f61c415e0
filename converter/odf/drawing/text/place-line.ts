import { makeElement } from '../../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'
import { readWritten, roomIn, setWritten } from './written-text.ts'

export const alignments: ReadonlyMap<string, 'l' | 'ctr' | 'r'> = new Map([
  ['left', 'l'],
  ['center', 'ctr'],
  ['right', 'r'],
])

/**
 * A text that is narrower than its shape stands in it as a whole, at the side that the shape names
 * (`draw:textarea-horizontal-align`): of a single line, the paragraph's own side isn't seen.
 */
export function placeLine(body: XmlElement, side: string | undefined, place: Place): XmlElement {
  const algn = alignments.get(side ?? '')
  const paragraph = childElement(body, 'a:p')
  const look = childElement(paragraph, 'a:pPr')
  const isListed = Number(look?.attributes.indent ?? 0) < 0
  if (!algn || !paragraph || !look || isListed || look.attributes.algn === algn) return body
  const room = roomIn(body, place)
  const written = readWritten(body)
  if (!room || written.length > 1 || setWritten(written, room.width).lines.length > 1) return body
  const placed = makeElement(look.name, { ...look.attributes, algn }, look.children)
  const replace = (parent: XmlElement, from: XmlElement, to: XmlElement): XmlElement => ({
    ...parent,
    children: parent.children.map(child => (child === from ? to : child)),
  })
  return replace(body, paragraph, replace(paragraph, look, placed))
}
