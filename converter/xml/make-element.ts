import { newAttributes } from './new-attributes.ts'
import type { XmlElement } from './xml-element.ts'

type Attributes = Readonly<Record<string, string | number | undefined>>

/** An element as the parser would give it. Attributes without a value are left out. */
export function makeElement(
  name: string,
  attributes: Attributes = {},
  children: readonly (XmlElement | string | undefined)[] = [],
): XmlElement {
  const given = newAttributes()
  for (const key in attributes) {
    const text = attributes[key]
    if (text !== undefined) given[key] = String(text)
  }
  return {
    name,
    attributes: given,
    children: children.filter(child => child !== undefined),
  }
}

/** An element that says one thing, such as `c:idx`. */
export const value = (name: string, val: string | number): XmlElement => makeElement(name, { val })
