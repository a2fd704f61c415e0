import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import type { Relationship } from './office-package.ts'

export interface ListedPart {
  /** what the list says of it; nothing of a part that the list has lost */
  readonly attributes: Readonly<Record<string, string>>
  /** Undefined for one that can't be shown, which keeps its place. */
  readonly part: string | undefined
}

/**
 * The sheets or slides of a document in their order. Where damage has taken some from the list, the parts that are left over
 * take their places, in the order in which they are linked. A list that is whole may leave out some on purpose: people take
 * slides out of it by scripts, and leave the rest.
 */
export function readListedParts(
  document: XmlElement | undefined,
  listName: string,
  links: ReadonlyMap<string, Relationship>,
  types: ReadonlySet<string>,
): ListedPart[] {
  const find = (id = ''): string | undefined => {
    const link = links.get(id)
    return link && !link.external && types.has(link.type) ? link.target : undefined
  }
  const list = childElement(document, listName)
  const places = list ? elements(list) : []
  const named = places.map(({ attributes }) => find(attributes['r:id']))
  const known = new Set(named)
  const others = [...links.keys()].flatMap(id => find(id) ?? []).filter(part => !known.has(part))
  const parts = places.map(({ attributes }, at) => ({
    attributes,
    part: named[at] ?? others.shift(),
  }))
  // Something always follows the list of a sound deck, and that of most workbooks.
  const isCutOff = !list || !document || elements(document).at(-1) === list
  return isCutOff ? [...parts, ...others.map(part => ({ attributes: {}, part }))] : parts
}
