import { isElement, type XmlElement } from './xml-element.ts'

/**
 * The element with what `replace` makes of each child element. Texts between them stay. Where no child changes, it is
 * `parent` itself.
 */
export function replaceChildren(
  parent: XmlElement,
  replace: (child: XmlElement) => XmlElement,
): XmlElement {
  let isChanged = false
  const children = parent.children.map(child => {
    const replaced = isElement(child) ? replace(child) : child
    isChanged ||= replaced !== child
    return replaced
  })
  return isChanged ? { ...parent, children } : parent
}
