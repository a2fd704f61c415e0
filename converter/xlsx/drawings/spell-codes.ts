import { isElement, ownText, type XmlElement } from '../../xml/xml-element.ts'

/** Writes all number formats in a `c:chartSpace` anew, each by `spell`. */
export function spellCodes(element: XmlElement, spell: (code: string) => string): XmlElement {
  const { name, attributes } = element
  // Points are many, and have no formats inside them.
  if (name === 'c:pt') return element
  if (name === 'c:formatCode') return { ...element, children: [spell(ownText(element))] }
  if (name === 'c:numFmt' && attributes.formatCode) {
    return { ...element, attributes: { ...attributes, formatCode: spell(attributes.formatCode) } }
  }
  const children = element.children.map(child =>
    isElement(child) ? spellCodes(child, spell) : child,
  )
  return children.some((child, at) => child !== element.children[at])
    ? { ...element, children }
    : element
}
