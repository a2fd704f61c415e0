import { replaceChildren } from '../../xml/replace-children.ts'
import { ownText, type XmlElement } from '../../xml/xml-element.ts'

/** Writes all number formats in a `c:chartSpace` anew, each by `spell`. */
export function spellCodes(element: XmlElement, spell: (code: string) => string): XmlElement {
  const { name, attributes } = element
  // Points are many, and have no formats inside them.
  if (name === 'c:pt') return element
  if (name === 'c:formatCode') return { ...element, children: [spell(ownText(element))] }
  if (name === 'c:numFmt' && attributes.formatCode) {
    return { ...element, attributes: { ...attributes, formatCode: spell(attributes.formatCode) } }
  }
  return replaceChildren(element, child => spellCodes(child, spell))
}
