import { elements, type XmlElement } from '../xml/xml-element.ts'

/**
 * The same shapes stand in documents, slides, sheets and diagrams, each time with another prefix.
 * These compare what follows it.
 */
export const localName = ({ name }: XmlElement): string => name.slice(name.indexOf(':') + 1)

export function localChild(parent: XmlElement | undefined, name: string): XmlElement | undefined {
  return parent && elements(parent).find(child => localName(child) === name)
}
