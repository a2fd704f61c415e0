import { childElement, childrenNamed, type XmlElement } from '../xml/xml-element.ts'

/** The attributes of an element that later versions of the format have added to another one. */
export function readExtension(
  element: XmlElement,
  name: string,
): XmlElement['attributes'] | undefined {
  const extensions = childrenNamed(childElement(element, 's:extLst'), 's:ext')
  return extensions.map(one => childElement(one, name)).find(Boolean)?.attributes
}
