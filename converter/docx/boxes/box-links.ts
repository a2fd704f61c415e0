import { nextBox } from '../../own-attributes.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { drawnElements } from './box-texts.ts'

/** A box in a row of them. */
export interface BoxLink {
  readonly element: XmlElement
  readonly name: string
  /** that of the box in which its text goes on */
  readonly next?: string | undefined
}

/** Groups: no text flows from a box in one to another box. */
const groups = new Set(['v:group', 'wpg:wgp', 'wpc:wpc'])

/** The link of the box that a drawing is. Undefined for a group, and for a drawing without text. */
export function findLink(element: XmlElement): BoxLink | undefined {
  const own = linkOf(element)
  if (own || groups.has(element.name)) return own
  for (const child of drawnElements(element)) {
    const found = findLink(child)
    if (found) return found
  }
  return undefined
}

function linkOf(element: XmlElement): BoxLink | undefined {
  const { id, seq, [nextBox]: named } = element.attributes
  if (element.name === 'wps:txbx' || element.name === 'wps:linkedTxbx') {
    // Boxes that share a text have the same id, and `seq` counts them.
    const place = Number(seq) || 0
    const next = named ? `${named} 0` : id && `${id} ${place + 1}`
    return { element, name: `${id} ${place}`, next }
  }
  const text = element.name.startsWith('v:') ? childElement(element, 'v:textbox') : undefined
  const next = /mso-next-textbox:\s*#([^;\s]+)/.exec(text?.attributes.style ?? '')?.[1]
  return text && { element, name: id ?? '', next }
}

/** The boxes whose text goes on in one that is read later. */
export function findUnfinished(body: XmlElement): ReadonlySet<XmlElement> {
  const links: BoxLink[] = []
  const visit = (element: XmlElement) => {
    const link = linkOf(element)
    if (link) links.push(link)
    if (!groups.has(element.name)) for (const child of drawnElements(element)) visit(child)
  }
  visit(body)
  const unfinished = new Set<XmlElement>()
  const later = new Set<string>()
  for (const { element, name, next } of links.reverse()) {
    // Boxes that stand alone may name themselves. In a text that was copied, names come again: the nearest is meant.
    if (next !== undefined && next !== name && later.delete(next)) unfinished.add(element)
    later.add(name)
  }
  return unfinished
}
