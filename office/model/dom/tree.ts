import { isElementNode, isTextNode } from './node-kinds.ts'

/** The node itself where it is an element, else the one that it stands in. */
export function elementOf(node: Node): Element | null {
  return isElementNode(node) ? node : node.parentElement
}

export function child(node: Node, index: number): Node | null {
  return node.childNodes[index] ?? null
}

export function domIndex(node: Node): number {
  let index = 0
  for (let prev = node.previousSibling; prev; prev = prev.previousSibling) index++
  return index
}

/** Plugins know it by both names. */
export const getIndex = domIndex

/** Of a text node, the length of its text. */
export function domChildCount(node: Node): number {
  return isTextNode(node) ? node.length : node.childNodes.length
}

/** Plugins know it by both names. */
export const domChildLength = domChildCount

/** The node or the ancestor of it that is a child of the container. */
export function domUnder(node: Node, container: Node): Node | null {
  let under: Node | null = node
  while (under && under.parentNode !== container) under = under.parentNode
  return under
}

export function domIndexUnder(node: Node, container: Node): number {
  const under = domUnder(node, container)
  return under ? domIndex(under) : -1
}

/** The child indexes that lead from the ancestor to the node, the node's own first. */
export function findIndexAlong(node: Node, ancestor: Node): number[] | null {
  const indexes: number[] = []
  for (let step: Node | null = node; step; step = step.parentNode) {
    if (step === ancestor) return indexes
    indexes.push(domIndex(step))
  }
  return null
}

/** The node that stands under `otherRoot` where `node` stands under `root`. */
export function findCorrespondingDescendant(root: Node, node: Node, otherRoot: Node): Node | null {
  const indexes = findIndexAlong(node, root)
  return indexes?.reduceRight<Node | null>((at, index) => at && child(at, index), otherRoot) ?? null
}

/** Goes through what is below the root, in the order of the document, until the callback gives true. */
export function forEachNode(
  root: Document | Element,
  callback: (node: Node) => unknown,
  /** Of `NodeFilter`, such as `SHOW_TEXT` */
  kinds: number,
  filter: NodeFilter | null = null,
): void {
  const walker = (root.ownerDocument ?? (root as Document)).createTreeWalker(root, kinds, filter)
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    if (callback(node) === true) return
  }
}

export function firstDescendant(node: Node): Node | null {
  let first = node.firstChild
  while (first?.firstChild) first = first.firstChild
  return first
}

export function firstElementDescendant(element: ParentNode): Element | null {
  let first = element.firstElementChild
  while (first?.firstElementChild) first = first.firstElementChild
  return first
}

/** The first child that matches the selector */
export function matchesChild(element: ParentNode, selector: string): Element | null {
  for (const candidate of element.children) if (candidate.matches(selector)) return candidate
  return null
}

/**
 * Whether the node is the container or in it; of a node that isn't an element, its parent counts.
 */
export function contains(
  container: Node | null | undefined,
  node: Node | null | undefined,
): boolean {
  if (!container || !node) return false
  if (container === node) return true
  if (isTextNode(container)) return false
  const element = isElementNode(node) ? node : node.parentNode
  if (!element) return false
  // Old web views give documents no such test.
  const tester = 'contains' in container ? container : (container as Document).body
  return tester.contains(element)
}
