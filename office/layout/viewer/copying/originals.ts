import { domIndex, elementOf } from '#office/model/dom/tree.ts'

/** By their copies, the elements that were drawn for nodes of the document. */
const originals = new WeakMap<Node, Element>()

/** Pages show headers and floating drawings as copies, which are built like their originals. */
export function rememberOriginal(copy: Element, original: Element): void {
  originals.set(copy, original)
}

/** The copy that the place lies in. */
export function findCopy(node: Node): Element | undefined {
  let at = elementOf(node)
  while (at && !originals.has(at)) at = at.parentElement
  return at ?? undefined
}

/** The counterpart in the original of a node in its copy. */
export function findOriginal(node: Node): Node | undefined {
  const original = originals.get(node)
  if (original || !node.parentNode) return original
  return findOriginal(node.parentNode)?.childNodes[domIndex(node)]
}
