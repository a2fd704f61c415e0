/**
 * An element of an office file. Names carry the prefix that the standard's own examples use
 * ("w:p", "a:blip", "r:id"), whatever prefix the file chose, so that readers compare plain texts.
 * Attributes without a namespace have no prefix.
 */
export interface XmlElement {
  readonly name: string
  /** Nothing inherited is found in them: names come from files. */
  readonly attributes: Readonly<Record<string, string>>
  /** in document order; white space alone is there only as an element's whole content, and in running text */
  readonly children: readonly (XmlElement | string)[]
}

export function isElement(child: XmlElement | string): child is XmlElement {
  return typeof child !== 'string'
}

export function elements(parent: XmlElement): XmlElement[] {
  return parent.children.filter(isElement)
}

export function childElement(parent: XmlElement | undefined, name: string): XmlElement | undefined {
  if (!parent) return undefined
  for (const child of parent.children) {
    if (isElement(child) && child.name === name) return child
  }
  return undefined
}

/** The element found by going down one name after the other. */
export function descendant(
  parent: XmlElement | undefined,
  ...names: string[]
): XmlElement | undefined {
  return names.reduce<XmlElement | undefined>(childElement, parent)
}

export function childrenNamed(parent: XmlElement | undefined, name: string): XmlElement[] {
  return parent ? elements(parent).filter(child => child.name === name) : []
}

/** The element's own text, without that of its child elements. */
export function ownText(element: XmlElement): string {
  return element.children.filter(child => !isElement(child)).join('')
}

/** The element's text with that of all elements in it. */
export function wholeText({ children }: XmlElement): string {
  return children.map(child => (isElement(child) ? wholeText(child) : child)).join('')
}
