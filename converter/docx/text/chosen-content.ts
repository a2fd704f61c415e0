import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'

/** Of several forms of the same thing the first one is the richest. */
export function chosenContent(alternatives: XmlElement): XmlElement {
  const choices = childrenNamed(alternatives, 'mc:Choice')
  const choice = choices.find(({ children }) => children.length > 0)
  return choice ?? childElement(alternatives, 'mc:Fallback') ?? alternatives
}
