import type { OfficePackage } from '../container/office-package.ts'
import { descendant, ownText } from '../xml/xml-element.ts'

/** What the program that wrote the file calls itself, with its version; empty if it doesn't say. */
export function programOf(source: OfficePackage): string {
  const generator = descendant(source.readXml('meta.xml'), 'office:meta', 'meta:generator')
  return generator ? ownText(generator) : ''
}
