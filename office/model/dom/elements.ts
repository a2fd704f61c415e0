import { isSVGElement, svgNS, xlinkNS } from './node-kinds.ts'

// Apps get all of these; the engine itself calls only some.

/** A copy of the element under another tag name, attributes included. */
export function cloneWithTag(element: Element, tag: string, deep = false): Element {
  if (element.tagName.toLowerCase() === tag.toLowerCase()) {
    return element.cloneNode(deep) as Element
  }
  const { ownerDocument } = element
  const clone = isSVGElement(element)
    ? ownerDocument.createElementNS(svgNS, tag)
    : ownerDocument.createElement(tag)
  for (const attribute of element.attributes) {
    if (attribute.name === 'xlink:href') {
      clone.setAttributeNS(xlinkNS, attribute.name, attribute.value)
    } else {
      // Copied as a node: parsed markup may have names that `setAttribute` refuses.
      clone.setAttributeNode(attribute.cloneNode() as Attr)
    }
  }
  if (deep) for (const node of element.childNodes) clone.appendChild(node.cloneNode(true))
  return clone
}

export function setAttributes(element: Element, attrs: object): void {
  for (const [name, value] of Object.entries(attrs)) element.setAttribute(name, String(value))
}

export function setDisplay(element: ElementCSSInlineStyle, shown: boolean): void {
  element.style.display = shown ? 'block' : 'none'
}

export function setOpacity(element: ElementCSSInlineStyle, value: number): void {
  element.style.opacity = String(value)
}

export function setTranslate(element: ElementCSSInlineStyle, x: number, y: number): void {
  element.style.transform = `translate(${x}px, ${y}px)`
}

interface FocusOptionsWithForce extends FocusOptions {
  /** focus again what has the focus */
  readonly force?: boolean
}

export function focus(element: Element, options: FocusOptionsWithForce = {}): void {
  if (!('focus' in element) || typeof element.focus !== 'function') return
  if (options.force || element.ownerDocument.activeElement !== element) element.focus(options)
}

/** Width and height in px. */
export function createHTMLImageElement(
  source: string | null | undefined,
  width: number,
  height: number,
): HTMLImageElement {
  const image = document.createElement('img')
  if (source) image.src = source
  image.style.width = `${width}px`
  image.style.height = `${height}px`
  image.setAttribute('width', String(width))
  image.setAttribute('height', String(height))
  return image
}
