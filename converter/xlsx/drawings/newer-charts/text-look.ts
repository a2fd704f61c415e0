import { makeElement } from '../../../xml/make-element.ts'
import { childElement, descendant, type XmlElement } from '../../../xml/xml-element.ts'

/** The same element as usual charts name it */
export const renamed = (element: XmlElement, name: string): XmlElement => ({ ...element, name })

/** `c:txPr` of what an element of a newer chart says of its texts */
export function makeTextLook(parent: XmlElement | undefined): XmlElement | undefined {
  const look = findTextLook(parent)
  const run = look && makeElement('a:r', {}, [look])
  return run && makeElement('c:txPr', {}, [makeElement('a:p', {}, [run])])
}

/** Newer charts describe their texts by the end of an empty paragraph, or by words that nobody sees. */
export function findTextLook(parent: XmlElement | undefined): XmlElement | undefined {
  const paragraph = descendant(parent, 'cx:txPr', 'a:p')
  const look = childElement(paragraph, 'a:endParaRPr') ?? descendant(paragraph, 'a:r', 'a:rPr')
  return look && renamed(look, 'a:rPr')
}
