import { isElement, type XmlElement } from './xml-element.ts'

/** The element with another one for each element in it. Texts between them stay. */
export const replaceChildren = (
  parent: XmlElement,
  replace: (child: XmlElement) => XmlElement,
): XmlElement => ({
  ...parent,
  children: parent.children.map(child => (isElement(child) ? replace(child) : child)),
})
