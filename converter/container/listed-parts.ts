import { localName } from '../xml/local-name.ts'
import { decodeXml } from '../xml/parse-xml.ts'
import { withoutPrefix } from '../xml/without-prefix.ts'
import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import type { OfficePackage } from './office-package.ts'

type Source = Pick<OfficePackage, 'mainPart' | 'readBytes' | 'relationshipsOf'>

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
  file: Source,
  document: XmlElement | undefined,
  listName: string,
  types: ReadonlySet<string>,
): ListedPart[] {
  const links = file.relationshipsOf(file.mainPart)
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
  const isLost =
    !list || !document || (elements(document).at(-1) === list && isCutOff(file, document))
  return isLost ? [...parts, ...others.map(part => ({ attributes: {}, part }))] : parts
}

/** Whether the text of the document ends before its root element does. */
function isCutOff(file: Source, document: XmlElement): boolean {
  const text = decodeXml(file.readBytes(file.mainPart) ?? new Uint8Array())
  const endTag = text.lastIndexOf('</')
  if (endTag === -1) return true
  const [name] = text.slice(endTag + 2).split('>', 1)
  return withoutPrefix(name!.trimEnd()) !== localName(document)
}
