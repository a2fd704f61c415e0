import { isDocumentFragmentNode } from './node-kinds.ts'

/** Puts the node directly before the reference. */
export function insertForward(reference: Node, node: Node): void {
  if (reference.previousSibling !== node) reference.parentNode?.insertBefore(node, reference)
}

/** Puts the node directly after the reference. */
export function insertBackward(reference: Node, node: Node): void {
  if (reference.nextSibling === node) return
  reference.parentNode?.insertBefore(node, reference.nextSibling)
}

export function remove(node: Node): void {
  node.parentNode?.removeChild(node)
}

export function clearChilds(node: Node): void {
  while (node.lastChild) node.removeChild(node.lastChild)
}

/** A fragment as it is; any other node's children move into a new one. */
export function ensureDocumentFragment(node: Node): DocumentFragment {
  if (isDocumentFragmentNode(node)) return node
  const fragment = node.ownerDocument!.createDocumentFragment()
  while (node.firstChild) fragment.appendChild(node.firstChild)
  return fragment
}

/** Moves the children of the node, not the node itself. */
export function appendAllChilds(parent: Node, node: Node): void {
  parent.appendChild(ensureDocumentFragment(node))
}

/** Like `appendAllChilds`, in front of what the parent has. */
export function prependAllChilds(parent: Node, node: Node): void {
  parent.insertBefore(ensureDocumentFragment(node), parent.firstChild)
}

export function adoptNode<T extends Node>(document: Document, node: T): T {
  try {
    document.adoptNode(node)
  } catch {
    // A document can't be adopted; it stays where it is.
  }
  return node
}
