import { isElement, type XmlElement } from './xml-element.ts'

/** A copy of `parent` in which each child element is what `replace` makes of it. Texts between them stay. */
export const replaceChildren = (
  parent: XmlElement,
  replace: (child: XmlElement) => XmlElement,
): XmlElement => ({
  ...parent,
  children: parent.children.map(child => (isElement(child) ? replace(child) : child)),
})
