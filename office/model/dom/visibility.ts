import { isSVGElement, isTextNode } from './node-kinds.ts'
import { elementOf } from './tree.ts'

/** Whether the element, or the one around another node, takes part in the layout. */
export function isDisplayed(node: Node): boolean {
  const element = elementOf(node)
  return element !== null && element.getClientRects().length > 0
}

/**
 * By offset parent, unless client rectangles are asked for. The offset parent is cheaper to ask for, but the body and
 * elements with a fixed position have none either, and count as hidden.
 */
export function isHidden(node: Node, byClientRects = false): boolean {
  const element = isTextNode(node) ? node.parentElement : (node as Element)
  if (!element) return true
  if (byClientRects || isSVGElement(element)) return element.getClientRects().length === 0
  return (element as HTMLElement).offsetParent === null
}

export function isShown(node: Node, byClientRects = false): boolean {
  return !isHidden(node, byClientRects)
}
