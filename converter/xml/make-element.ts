import type { XmlElement } from './xml-element.ts'

type Attributes = Readonly<Record<string, string | number | undefined>>

/** An element as the parser would give it. Attributes without a value are left out. */
export function makeElement(
  name: string,
  attributes: Attributes = {},
  children: readonly (XmlElement | string | undefined)[] = [],
): XmlElement {
  const given = Object.entries(attributes).filter(([, value]) => value !== undefined)
  return {
    name,
    attributes: Object.assign(
      Object.create(null) as Record<string, string>,
      Object.fromEntries(given.map(([key, value]) => [key, String(value)])),
    ),
    children: children.filter(child => child !== undefined),
  }
}
