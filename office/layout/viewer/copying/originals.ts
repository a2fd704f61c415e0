import { domIndex, elementOf } from '#office/model/dom/tree.ts'

/** By their clones, the elements that were drawn for nodes of the document. */
const originals = new WeakMap<Node, Element>()

/** Pages show headers and floating drawings as clones, which are built like their originals. */
export function rememberOriginal(clone: Element, original: Element): void {
  originals.set(clone, original)
}

/** The clone that the place lies in. */
export function findClone(node: Node): Element | undefined {
  let at = elementOf(node)
  while (at && !originals.has(at)) at = at.parentElement
  return at ?? undefined
}

/** The counterpart in the original of a node in its clone. */
export function findOriginal(node: Node): Node | undefined {
  const original = originals.get(node)
  if (original || !node.parentNode) return original
  return findOriginal(node.parentNode)?.childNodes[domIndex(node)]
}
