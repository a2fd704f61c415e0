import { withoutPrefix } from './without-prefix.ts'
import { elements, type XmlElement } from './xml-element.ts'

/**
 * The same shapes stand in documents, slides, sheets and diagrams, each time with another prefix.
 * These compare what follows it.
 */
export const localName = ({ name }: XmlElement): string => withoutPrefix(name)

export function localChild(parent: XmlElement | undefined, name: string): XmlElement | undefined {
  return parent && elements(parent).find(child => localName(child) === name)
}
