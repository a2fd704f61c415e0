import { elements, type XmlElement } from '../xml/xml-element.ts'

/**
 * The same shapes stand in documents, slides, sheets and diagrams, each time with another prefix.
 * These compare what follows it. An unusual prefix is the namespace's address, with colons of its own.
 */
export const localName = ({ name }: XmlElement): string => name.slice(name.lastIndexOf(':') + 1)

export function localChild(parent: XmlElement | undefined, name: string): XmlElement | undefined {
  return parent && elements(parent).find(child => localName(child) === name)
}
