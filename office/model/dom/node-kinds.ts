export const svgNS = 'http://www.w3.org/2000/svg'
export const xlinkNS = 'http://www.w3.org/1999/xlink'

/*
 * Tests that look at members, not at classes: nodes come from measuring frames and other windows
 * too, whose classes are different objects.
 */

/** What `Node.ELEMENT_NODE` and its like stand for */
const nodeTypes = { element: 1, text: 3, comment: 8, fragment: 11 } as const

export function isNode(value: object): value is Node {
  return 'nodeType' in value
}

/** `isNode` for any value, also one that isn't an object. */
export function isDom(value: unknown): value is Node {
  return typeof value === 'object' && value !== null && isNode(value) && value.nodeType != null
}

export function isElementNode(value: object): value is Element {
  return (value as Partial<Node>).nodeType === nodeTypes.element
}

export function isTextNode(value: object): value is Text {
  return (value as Partial<Node>).nodeType === nodeTypes.text
}

export function isCommentNode(value: object): value is Comment {
  return (value as Partial<Node>).nodeType === nodeTypes.comment
}

export function isDocumentFragmentNode(value: object): value is DocumentFragment {
  return (value as Partial<Node>).nodeType === nodeTypes.fragment
}

export function isHTMLElement(value: object): value is HTMLElement {
  return isElementNode(value) && 'offsetParent' in value
}

export function isSVGElement(value: object): value is SVGElement {
  return isElementNode(value) && 'ownerSVGElement' in value
}
