import type { OfficePackage } from '../../container/office-package.ts'
import { descendant, elements, isElement, ownText, type XmlElement } from '../../xml/xml-element.ts'

/** What a file says of itself: "/ns0:coreProperties[1]/ns1:title[1]" */
const path = /^\/\w+:coreProperties(?:\[1\])?\/\w+:(\w+)(?:\[1\])?$/

/**
 * Content controls (`w:sdt`) may be bound to what a file says of itself, such as its title. Programs that write
 * other texts into a template change only that, so what stands in the control is out of date.
 */
export class BoundTexts {
  /** by the name of the property without its prefix */
  readonly #properties = new Map<string, string>()

  constructor(file: OfficePackage) {
    const root = [...file.relationshipsOf('').values()]
    const part = root.find(({ type, external }) => type === 'core-properties' && !external)
    const list = part && file.readXml(part.target)
    for (const property of list ? elements(list) : []) {
      const [prefix, name = ''] = property.name.split(':')
      // Dates would stand there as machines write them.
      if (prefix !== 'dcterms') this.#properties.set(name, ownText(property).trim())
    }
  }

  /** Gives the control with the text that it is bound to, and any other element as it is. */
  fill(element: XmlElement): XmlElement {
    const binding = descendant(element, 'w:sdtPr', 'w:dataBinding')?.attributes['w:xpath']
    const name = binding && path.exec(binding)?.[1]
    const text = name && this.#properties.get(name)
    // A text that is up to date may have several looks.
    return text && textIn(element).trim() !== text ? withText(element, [text]) : element
  }
}

const textIn = (element: XmlElement): string =>
  element.name === 'w:t' ? ownText(element) : elements(element).map(textIn).join('')

/** The first text in the element becomes the one that `texts` holds, and the others go. */
function withText(element: XmlElement, texts: string[]): XmlElement {
  if (element.name === 'w:t') return { ...element, children: texts.splice(0, 1) }
  const children = element.children.map(child =>
    isElement(child) ? withText(child, texts) : child,
  )
  return { ...element, children }
}
