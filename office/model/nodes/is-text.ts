import type { Node } from './node.ts'
import type { TextNode } from './text-node.ts'

/** `isText` of a node, in a form that tells its type. */
export function isText(node: Node): node is TextNode {
  return node.isText
}
