import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'

/** Elements that are read here: texts, equations and drawings. Those of newer namespaces only add to them. */
const readable = /^(?:w|m|v|pic|wp[cgs]?):/

/** Of several forms of the same thing the first one is the richest, but it may hold what nobody here can read. */
export function chosenContent(alternatives: XmlElement): XmlElement {
  const choices = childrenNamed(alternatives, 'mc:Choice')
  const choice = choices.find(each => elements(each).some(({ name }) => readable.test(name)))
  return choice ?? childElement(alternatives, 'mc:Fallback') ?? alternatives
}
