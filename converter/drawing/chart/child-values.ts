import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readFlag } from '../read-values.ts'

/** The value of a child such as `c:min`. */
export const childValue = (parent: XmlElement | undefined, name: string): string | undefined =>
  childElement(parent, name)?.attributes.val

/** What newer programs have added to an element: each extension is a `c:ext` with elements of its own. */
export const extensionsOf = (element: XmlElement | undefined): XmlElement[] =>
  childrenNamed(childElement(element, 'c:extLst'), 'c:ext')

export function readNumber(text: string | undefined): number | undefined {
  const value = Number.parseFloat(text ?? '')
  return Number.isFinite(value) ? value : undefined
}

/** What a file switches on by naming it, unless it says otherwise. */
export function isOn(parent: XmlElement | undefined, name: string): boolean {
  const element = childElement(parent, name)
  return element !== undefined && readFlag(element.attributes.val ?? '1')
}
